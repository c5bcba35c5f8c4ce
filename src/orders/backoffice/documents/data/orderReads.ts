/*
 * Reads what an order's document needs: the order with its customer and terms, its lines, the
 * company's data and the product taxes. The first three reads stand alone; the taxes need the
 * customer's state and the codes found in the lines. A failed query throws instead of giving
 * partial data, while a missing company row or an unknown state is an accepted gap.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchInChunks } from '@/shared/chunks';
import { toNumber } from '@/shared/toNumber';
import type { PdfCompany, PdfLine, PdfOrder } from '../rules/orderPdf';
import type { TaxMap } from '../rules/orderTotals';

const ORDER_FAILURE = 'Erro ao carregar dados do pedido';

/**
 * Each embedded table names its foreign key after the exclamation mark, which settles the relation
 * to follow; the word before the colon is the field name in the result.
 */
const ORDER_COLUMNS =
  'id, tenant_id, numero, data_pedido, data_entrega, valor_total, origem, status, observacoes, ordem_compra, cliente:clientes!pedidos_cliente_id_fkey(codigo, razao_social, nome_fantasia, cnpj_cpf, endereco, numero, bairro, cidade, uf, telefone, email, calcula_st), condicao:condicoes_pagamento!pedidos_condicao_pagamento_id_fkey(descricao), forma:formas_pagamento!pedidos_forma_pagamento_id_fkey(descricao), tabela:tabelas_preco!pedidos_tabela_preco_id_fkey(nome, percentual_ajuste)';

export async function readOrder(orderId: string): Promise<PdfOrder & { tenant_id: string | null }> {
  const { data, error } = await supabase
    .from('pedidos')
    .select(ORDER_COLUMNS)
    .eq('id', orderId)
    .maybeSingle();
  // maybeSingle reports an absent row as null data without an error, so both cases are tested and
  // end in the same message.
  if (error || !data) throw new Error(ORDER_FAILURE, { cause: error });
  return data;
}

/**
 * Lines saved together can share created_at; the id as second key keeps their order the same from
 * one print to the next. An order without lines gives an empty list.
 */
export async function readLines(orderId: string): Promise<PdfLine[]> {
  const { data, error } = await supabase
    .from('itens_pedido')
    .select(
      'quantidade, preco_unitario, percentual_desconto, valor_total, valor_st, valor_ipi, is_bonificado, produto:produtos(nome, codigo, preco_base), unidade:unidades_medida!itens_pedido_unidade_id_fkey(codigo)',
    )
    .eq('pedido_id', orderId)
    .order('created_at')
    .order('id');
  if (error) throw new Error('Erro ao carregar itens do pedido', { cause: error });
  return data;
}

export async function readCompany(): Promise<PdfCompany | null> {
  return dataOrThrow(
    await supabase
      .from('empresa_configuracoes')
      .select(
        'logo_url, nome_fantasia, razao_social, cnpj, endereco, numero, bairro, cidade, uf, telefone, email',
      )
      .limit(1)
      .maybeSingle(),
  ) as PdfCompany | null;
}

type TaxedCustomer = { uf: string | null; calcula_st?: string | null };

/** What the customer pays on top of each product, as the order was calculated: not everybody pays ST. */
export async function fetchTaxesOf(
  customer: TaxedCustomer | null,
  codes: readonly number[],
): Promise<TaxMap> {
  // " sp " becomes "SP", since the query compares the state exactly.
  const uf = customer?.uf?.trim().toUpperCase();
  if (!customer || !uf || codes.length === 0) return new Map();
  // Only an explicit "N" exempts; a null or absent flag pays ST.
  const paysSt = customer.calcula_st !== 'N';
  const taxes = await fetchInChunks(codes, async (part) => {
    const { data, error } = await supabase
      .from('impostos_produto')
      .select('produto_codigo, pc_margem_va, pc_aliq_icms_st, pc_ipi, pc_icms_int')
      .eq('uf', uf)
      .in('produto_codigo', part);
    // A document without its taxes would promise the customer a lower price.
    if (error) throw new Error('Erro ao carregar impostos do pedido', { cause: error });
    return data;
  });
  // The number round trip drops leading zeros from the key: "0010" is filed under "10". Should a
  // code come twice, the later row wins.
  return new Map(
    taxes.map((row) => [
      String(Number(row.produto_codigo)),
      {
        produto_codigo: toNumber(row.produto_codigo),
        pc_margem_va: toNumber(row.pc_margem_va),
        pc_aliq_icms_st: paysSt ? toNumber(row.pc_aliq_icms_st) : 0,
        pc_ipi: toNumber(row.pc_ipi),
        pc_icms_int: toNumber(row.pc_icms_int),
      },
    ]),
  );
}
