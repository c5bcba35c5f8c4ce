/** What the editor needs of a salesperson's customer. */
export type ClienteRoteiro = {
  id: string;
  codigo: string;
  razao_social: string;
  nome_fantasia: string | null;
  endereco: string | null;
  numero: string | null;
  bairro: string | null;
  cidade: string | null;
  uf: string | null;
  status: string;
  latitude: number | null;
  longitude: number | null;
  /**
   * Short codes such as "seg"; they may include days that no plan has, such as "dom".
   */
  dias_atendimento: string[] | null;
  frequencia_atendimento: string | null;
  /**
   * Read together with the frequency: a fortnight such as "primeira", or the number of a week such
   * as "3".
   */
  quinzena_inicio: string | null;
};

const statusLooks: Record<string, { label: string; tone: 'neutral' | 'info' | 'danger' }> = {
  pendente: { label: 'Pendente', tone: 'neutral' },
  aprovado: { label: 'Aprovado', tone: 'info' },
  rejeitado: { label: 'Rejeitado', tone: 'danger' },
};

/**
 * An unknown status is shown under its own raw name.
 */
export const statusLook = (status: string) => statusLooks[status] ?? { label: status, tone: 'neutral' };

export const statusOptions = [
  { value: 'all', label: 'Todos' },
  ...Object.entries(statusLooks).map(([value, { label }]) => ({ value, label })),
];
