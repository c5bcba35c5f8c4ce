import type { Row } from '@/backend/types';
import type { TradeVisitItem } from '@/offline/rules/storedRecords';

export type TradeConfig = Row<'trade_config'>;
export type TradeRules = {
  validaGps: boolean;
  distanciaMax: number;
  fotosPorBloco: 1 | 2;
  obrigaAtividade: boolean;
  mesesHistorico: number;
};

/** A company without settings works by the strict rules, and a stored 0 is none. */
export const tradeRulesOf = (config: Partial<TradeConfig> | null | undefined): TradeRules => ({
  validaGps: config?.valida_gps_checkin === true,
  distanciaMax: config?.distancia_gps_max_m || 100,
  fotosPorBloco: config?.obriga_2_fotos === false ? 1 : 2,
  obrigaAtividade: config?.obriga_atividade !== false,
  mesesHistorico: config?.meses_historico_ruptura || 6,
});

/** Every edited block has its id from the start, so that a visit saved twice keeps the same rows. */
export type Block = TradeVisitItem & { id: string; grupo_id: string; sequencia: number };

/** Notes what was changed in a row that the backend has: another device may have changed the rest. */
export const withChanges = <Row extends { alterados?: string[] }>(row: Row, fields: Partial<Row>): Row => ({
  ...row,
  ...fields,
  alterados: row.alterados && [...new Set([...row.alterados, ...Object.keys(fields)])],
});

/** Blocks that two devices have made at one place stand one after the other. */
export function withOwnPlaces(blocks: readonly TradeVisitItem[]): TradeVisitItem[] {
  const placed: TradeVisitItem[] = [];
  for (const block of blocks) {
    const group = [...placed, ...blocks].filter(({ grupo_id }) => grupo_id === block.grupo_id);
    const isTaken = placed.some((one) => group.includes(one) && one.sequencia === block.sequencia);
    const last = Math.max(...group.map(({ sequencia }) => sequencia ?? 1));
    placed.push(isTaken ? withChanges(block, { sequencia: last + 1 }) : block);
  }
  return placed;
}

export const photoCountOf = (block: TradeVisitItem | undefined) =>
  Number(Boolean(block?.foto1_url)) + Number(Boolean(block?.foto2_url));

export const isComplete = (block: TradeVisitItem | undefined, rules: TradeRules) =>
  photoCountOf(block) >= rules.fotosPorBloco && (!rules.obrigaAtividade || Boolean(block?.operacao_id));

/** Something was noted, but a visit keeps only blocks with a photo. */
export const isLostWithoutPhoto = (block: TradeVisitItem) =>
  photoCountOf(block) === 0 && Boolean(block.operacao_id || block.qt_devolucao || block.observacao?.trim());

export const blockOf = (blocks: readonly Block[], grupoId: string, sequencia: number) =>
  blocks.find((block) => block.grupo_id === grupoId && block.sequencia === sequencia);

/** The numbers of a group's blocks; the first one is always there. */
export function sequencesOf(blocks: readonly Block[], grupoId: string): number[] {
  const own = blocks.filter((block) => block.grupo_id === grupoId).map(({ sequencia }) => sequencia);
  return [...new Set([1, ...own])].sort((a, b) => a - b);
}

/** Blocks of groups that the company has given up since still count into the total. */
export function executionOf(blocks: readonly Block[], activeGroups: readonly string[], rules: TradeRules) {
  const groups = new Set([...activeGroups, ...blocks.map(({ grupo_id }) => grupo_id)]);
  const total = [...groups].reduce((sum, group) => sum + sequencesOf(blocks, group).length, 0);
  const complete = blocks.filter(
    (block) => activeGroups.includes(block.grupo_id) && isComplete(block, rules),
  ).length;
  return { complete, total };
}
