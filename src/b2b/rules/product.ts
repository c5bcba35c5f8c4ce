import type { Database } from '@/backend/types';
import type { DayKey } from '@/shared/dates';
import { isAtivoNaData } from '@/shared/validity';
import type { NewB2BCartItem } from './cart';

export type PortalRow = Pick<
  Database['public']['Views']['portal_produtos']['Row'],
  | 'codigo'
  | 'nome'
  | 'preco_base'
  | 'unidade'
  | 'estoque_disponivel'
  | 'grupo_id'
  | 'imagem_url'
  | 'em_promocao'
  | 'descricao_promocao'
  | 'data_inicio_promocao'
  | 'data_fim_promocao'
> & { id: string };

export type PortalProduct = {
  id: string;
  codigo: string;
  nome: string;
  /** Null where the company has given it none: it can't be ordered yet. */
  preco: number | null;
  unidade: string;
  /** Null where it isn't counted. */
  estoque: number | null;
  grupoId: string | null;
  imagemUrl: string | null;
  emPromocao: boolean;
  descricaoPromocao: string | null;
};

/** A price in the customer's table goes before the base price, zero included. */
export const portalProduct = (
  row: PortalRow,
  prices: ReadonlyMap<string, number | null>,
  today: DayKey,
): PortalProduct => ({
  id: row.id,
  codigo: row.codigo ?? '',
  nome: row.nome ?? '',
  preco: prices.get(row.id) ?? row.preco_base,
  unidade: row.unidade || 'UN',
  estoque: row.estoque_disponivel,
  grupoId: row.grupo_id,
  imagemUrl: row.imagem_url,
  emPromocao:
    row.em_promocao === true &&
    isAtivoNaData({ data_inicio: row.data_inicio_promocao, data_fim: row.data_fim_promocao }, today),
  descricaoPromocao: row.descricao_promocao,
});

export const isSoldOut = ({ estoque }: Pick<PortalProduct, 'estoque'>) => estoque !== null && estoque <= 0;

export const cartItemOf = (product: PortalProduct, quantidade: number): NewB2BCartItem => ({
  produtoId: product.id,
  produtoCodigo: product.codigo,
  produtoNome: product.nome,
  precoUnitario: product.preco ?? 0,
  unidade: product.unidade,
  quantidade,
  imagemUrl: product.imagemUrl,
});

/** What a field with a number of units means: never less than one. */
export const typedUnits = (text: string) => Math.max(1, Number.parseInt(text, 10) || 1);
