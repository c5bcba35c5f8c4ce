import type { VisitaRoteiro } from './visita';

/** A write to a visit, made on this device. */
export type VisitChange = {
  type: 'insert' | 'update' | 'delete';
  data: { id: string } & Partial<VisitaRoteiro>;
  /** When the backend had it; missing while the device still has to send it. */
  sentAt?: number;
};

const NEW_VISIT: Omit<VisitaRoteiro, 'id' | 'vendedor_id' | 'cliente_id' | 'data_programada'> = {
  hora_programada: null,
  ordem_sequencia: null,
  data_visita: null,
  status: 'programada',
  pedido_id: null,
  motivo_nao_visita: null,
  motivo_sem_venda: null,
  observacoes: null,
  latitude: null,
  longitude: null,
  cliente_nome: 'Cliente',
  cliente_endereco: null,
  cliente_numero: null,
  cliente_bairro: null,
  cliente_cidade: null,
  cliente_uf: null,
  cliente_telefone: null,
  cliente_latitude: null,
  cliente_longitude: null,
};

const LAST = '\uffff';

/** By number, then by hour, as the backend sorts them. */
const inDayOrder = (a: VisitaRoteiro, b: VisitaRoteiro) =>
  (a.ordem_sequencia ?? Number.MAX_VALUE) - (b.ordem_sequencia ?? Number.MAX_VALUE) ||
  ((a.hora_programada ?? LAST) < (b.hora_programada ?? LAST) ? -1 : 1) *
    Number(a.hora_programada !== b.hora_programada);

/**
 * A day as the salesperson has left it: what he did without signal counts at once, or he would visit a customer
 * twice. `visits` may hold those of other days that a change moves here.
 */
export function withWaitingChanges(
  visits: readonly VisitaRoteiro[],
  changes: readonly VisitChange[],
  day: string,
): VisitaRoteiro[] {
  const byId = new Map(visits.map((visit) => [visit.id, { ...visit, aguarda_envio: false }]));
  for (const { type, data, sentAt } of changes) {
    const aguarda_envio = sentAt === undefined;
    const before = byId.get(data.id);
    if (type === 'delete') byId.delete(data.id);
    // What was added here had come from another device before, and may be finished there.
    else if (before) byId.set(data.id, { ...before, ...(type === 'update' && data), aguarda_envio });
    else if (type === 'insert')
      byId.set(data.id, { ...NEW_VISIT, ...(data as VisitaRoteiro), aguarda_envio });
  }
  return [...byId.values()].filter((visit) => visit.data_programada === day).sort(inDayOrder);
}
