/** Fields that most tables of master data begin with. */
export const codeField = (placeholder: string) =>
  ({ name: 'codigo', label: 'Código', kind: 'text', maxLength: 20, required: true, placeholder }) as const;

export const descriptionField = (placeholder: string) =>
  ({
    name: 'descricao',
    label: 'Descrição',
    kind: 'text',
    maxLength: 100,
    required: true,
    placeholder,
  }) as const;
