/*
 * Turns joined database rows into the flat header and line shapes that the order code reads. The
 * two column strings name the joins that the row types expect, so a change to one needs the same
 * change in the other. The converters then lift the joined fields to the top level and fill in
 * what is absent.
 */
import type { Row } from '@/backend/types';
import { toNumber } from '@/shared/toNumber';
import type { StoredLine } from '../rules/opening/storedOrder';

export type OrderItemRow = StoredLine;

export const HEAD_COLUMNS = '*, cliente:clientes(codigo, razao_social, nome_fantasia, uf, calcula_st)';
/**
 * The foreign key is named to say which relation to `unidades_medida` the join follows.
 */
export const LINE_COLUMNS =
  '*, produto:produtos(nome, codigo), unidade:unidades_medida!itens_pedido_unidade_id_fkey(codigo)';

type HeadRow = Row<'pedidos'> & {
  cliente: Pick<Row<'clientes'>, 'codigo' | 'razao_social' | 'nome_fantasia' | 'uf' | 'calcula_st'> | null;
};

/** An order's header with what is known of its customer. */
export const toOrderHead = ({ cliente, ...data }: HeadRow) => ({
  ...data,
  cliente_codigo: cliente?.codigo ?? data.cliente_codigo ?? null,
  cliente_nome: cliente ? cliente.nome_fantasia || cliente.razao_social : null,
  cliente_uf: cliente?.uf ?? null,
  cliente_calcula_st: cliente?.calcula_st ?? null,
});

export type OrderHead = ReturnType<typeof toOrderHead>;

/**
 * Only the id and the two joins are required; any other column may be absent, which is why
 * `toOrderItem` gives each a fallback.
 */
type ItemRow = Partial<Row<'itens_pedido'>> & {
  id: string;
  produto: { nome: string; codigo: string | null } | null;
  unidade: { codigo: string } | null;
};

/**
 * The operators differ on purpose of the value: `|| 1` keeps a conversion factor of 0 from
 * reaching a calculation, and `|| null` makes a reference price of 0 count as none. `valor_st` and
 * `valor_ipi` use `??`, so a tax of 0 stays 0 and only a missing one becomes `null`.
 */
export function toOrderItem(row: ItemRow): OrderItemRow {
  return {
    id: row.id,
    produto_id: row.produto_id ?? null,
    unidade_id: row.unidade_id ?? null,
    produto_nome: row.produto?.nome || 'Produto',
    produto_codigo: row.produto?.codigo ?? '',
    quantidade: toNumber(row.quantidade),
    preco_unitario: toNumber(row.preco_unitario),
    percentual_desconto: toNumber(row.percentual_desconto),
    valor_total: toNumber(row.valor_total),
    unidade_codigo: row.unidade?.codigo ?? null,
    fator_conversao: toNumber(row.fator_conversao) || 1,
    preco_referencia: toNumber(row.preco_referencia) || null,
    percentual_flexibilidade: toNumber(row.percentual_flexibilidade) || null,
    combo_id: row.combo_id || null,
    combo_codigo: row.combo_codigo || null,
    combo_nome: row.combo_nome || null,
    combo_quantidade: toNumber(row.combo_quantidade) || null,
    combo_grupo_id: row.combo_grupo_id || null,
    combo_grupo_aplicado: row.combo_grupo_aplicado ?? false,
    is_bonificado: row.is_bonificado ?? false,
    combo_mix_bonus_id: row.combo_mix_bonus_id || null,
    campanha_id: row.campanha_id || null,
    campanha_operacao: row.campanha_operacao || null,
    valor_st: row.valor_st ?? null,
    valor_ipi: row.valor_ipi ?? null,
  };
}
