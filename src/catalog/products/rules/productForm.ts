/*
 * Describes the product form as data: the draft it edits, the values of a new product, and the
 * fields in groups with their kinds, limits and texts. A draft starts from productDefaults, is
 * edited through the field lists and goes through productColumns before it is stored. Pictures
 * have two checks of their own, one for a chosen file and one for a typed address, and both return
 * null when there is nothing to object to.
 */
import type { RecordField } from '@/shared/recordForm';
import { MOST_STOCK } from '../../stock/rules/stockStatus';
import type { Product } from './product';

/**
 * Left out are the columns this form does not edit and the two joined names, which are no columns
 * of the table and must not be written back.
 */
export type ProductDraft = Omit<
  Product,
  'id' | 'ativo' | 'curva_abc' | 'papel_estrategico' | 'campos_custom' | 'grupo_nome' | 'linha_nome'
>;

/**
 * These values also fill the gaps of a stored product: a null unidade loads as 'UN', while a
 * stored 0 or false stays. A changed default therefore shows up in old products with that column
 * empty, not only in new ones.
 */
export const productDefaults: ProductDraft = {
  codigo: '',
  nome: '',
  descricao: '',
  imagem_url: '',
  unidade: 'UN',
  categoria: '',
  grupo_id: null,
  linha_produto_id: null,
  preco_base: 0,
  custo: 0,
  desconto_maximo: 100,
  margem: null,
  tolerancia_abaixo: 0,
  tolerancia_acima: 0,
  estoque_disponivel: 0,
  estoque_minimo: 0,
  peso_liquido: 0,
  peso_bruto: 0,
  visivel_b2b: true,
  em_promocao: false,
  descricao_promocao: '',
  data_inicio_promocao: null,
  data_fim_promocao: null,
};

type Field = RecordField<ProductDraft>;
/**
 * Shared settings, spread into the fields below. With whenEmpty 0 a cleared field counts as 0
 * instead of null.
 */
const money = { kind: 'money', whenEmpty: 0, half: true } as const;
const percent = { kind: 'percent', whenEmpty: 0, half: true } as const;
const amount = { kind: 'decimal', min: 0, whenEmpty: 0, half: true } as const;
/**
 * Built on amount, so stock keeps its lower bound of 0 and adds the upper one. rangeText spells
 * the limit out by hand and has to change together with MOST_STOCK.
 */
const stock = { ...amount, max: MOST_STOCK, rangeText: 'Informe de 0 a 999.999.999' } as const;

export const identityFields: Field[] = [
  {
    name: 'codigo',
    label: 'Código',
    kind: 'text',
    required: true,
    maxLength: 50,
    placeholder: 'Ex: PROD001',
    half: true,
  },
  {
    name: 'nome',
    label: 'Nome',
    kind: 'text',
    required: true,
    maxLength: 255,
    placeholder: 'Nome do produto',
    half: true,
  },
  {
    name: 'descricao',
    label: 'Descrição',
    kind: 'text',
    lines: 2,
    maxLength: 1000,
    placeholder: 'Descrição do produto',
  },
];

export const classFields: Field[] = [
  { name: 'unidade', label: 'Unidade Base', kind: 'text', maxLength: 10, placeholder: 'UN', half: true },
  {
    name: 'categoria',
    label: 'Categoria',
    kind: 'text',
    maxLength: 100,
    placeholder: 'Ex: Bebidas',
    half: true,
  },
];

/**
 * The shared settings are spread in last, so a key they hold wins over the same key written before
 * them. margem takes no percent spread, since whenEmpty would turn its emptied value into 0.
 */
export const figureFields: Field[] = [
  { name: 'preco_base', label: 'Preço Base (R$)', ...money },
  { name: 'custo', label: 'Custo (R$)', ...money },
  { name: 'desconto_maximo', label: 'Desc. Máx. (%)', ...percent },
  {
    name: 'margem',
    label: 'Margem (%)',
    // Emptied it is none of its own, unlike 0: the company's holds.
    kind: 'percent',
    half: true,
    description: 'Desconto sem consumir FLEX; vazio segue o da empresa',
  },
  { name: 'tolerancia_abaixo', label: 'Tol. Abaixo (%)', description: 'Preço mínimo aceito', ...percent },
  { name: 'tolerancia_acima', label: 'Tol. Acima (%)', description: 'Preço máximo aceito', ...percent },
  { name: 'estoque_disponivel', label: 'Estoque Disp.', ...stock },
  { name: 'estoque_minimo', label: 'Estoque Mín.', ...stock },
  { name: 'peso_liquido', label: 'Peso Líquido (kg)', maxDigits: 3, ...amount },
  { name: 'peso_bruto', label: 'Peso Bruto (kg)', maxDigits: 3, ...amount },
  {
    name: 'visivel_b2b',
    label: 'Visível no B2B',
    kind: 'switch',
    description: 'Quando desativado, o produto não aparece na loja B2B',
  },
];

/**
 * Kept apart from promotionFields, so a form can draw the switch by itself and the details
 * separately.
 */
export const promotionSwitch: Field = {
  name: 'em_promocao',
  label: 'Produto em promoção',
  kind: 'switch',
  description: 'Ativar para destacar este produto na loja B2B',
};

/**
 * Both dates may stay empty, as their defaults are null; notBefore ties the end to the value of
 * the start field by its name.
 */
export const promotionFields: Field[] = [
  {
    name: 'descricao_promocao',
    label: 'Descrição da Promoção',
    kind: 'text',
    maxLength: 100,
    placeholder: 'Ex: 20% OFF, Leve 3 Pague 2, Oferta por tempo limitado...',
  },
  {
    name: 'data_inicio_promocao',
    label: 'Data Início',
    kind: 'date',
    description: 'Deixe vazio para iniciar imediatamente',
    half: true,
  },
  {
    name: 'data_fim_promocao',
    label: 'Data Fim',
    kind: 'date',
    notBefore: 'data_inicio_promocao',
    description: 'Deixe vazio para não expirar',
    half: true,
  },
];

/** The product as its table holds it. */
export const productColumns = (draft: ProductDraft): ProductDraft => ({
  ...draft,
  imagem_url: draft.imagem_url || null,
  descricao_promocao: draft.descricao_promocao || null,
});

/** A sale unit that waits for its new product to be saved. */
export type PendingProdutoUnidade = {
  /**
   * Known before anything is saved, so the waiting units can be told apart in a list.
   */
  id: string;
  unidade_id: string;
  /**
   * For display only: SaleUnitFields, which the writes take, has no such field.
   */
  unidade_codigo: string;
  fator_conversao: number;
  preco: number | null;
  unidade_padrao: boolean;
};

/**
 * 5,242,880 bytes; the text below says 5MB and must follow a change here.
 */
const MAX_IMAGE_BYTES = 5 * 1024 * 1024;

/** Why a file cannot become the product's picture; a drawing with code inside would run on a public address. */
export function imageFault({ type, size }: { type: string; size: number }) {
  // The kind is judged before the size, so a PDF is called invalid however large it is. A file
  // with an empty type fails here too.
  if (!type.startsWith('image/') || type === 'image/svg+xml') {
    return { title: 'Arquivo inválido', description: 'Selecione uma imagem.' };
  }
  // A file of exactly the limit passes.
  return size > MAX_IMAGE_BYTES ? { title: 'Arquivo muito grande', description: 'Máximo 5MB.' } : null;
}

/** Only a whole web address; any other scheme could run something where the picture is shown. */
export function imageAddressFault(address: string): string | null {
  // Blank input gets its own message, as new URL would merely throw on it.
  if (!address.trim()) return 'Digite uma URL';
  try {
    return /^https?:$/.test(new URL(address.trim()).protocol) ? null : 'URL inválida';
  } catch {
    // Not an address at all.
    return 'URL inválida';
  }
}
