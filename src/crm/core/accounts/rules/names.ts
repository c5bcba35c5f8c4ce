/** What people call the company. */
export const nameOfAccount = (account: { nome_fantasia: string | null; razao_social: string }) =>
  account.nome_fantasia || account.razao_social;
