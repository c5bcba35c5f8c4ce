/*
 * Starts the queries for settings, activities, product groups and purchase history and returns
 * nothing: the reading itself fills the query cache, with tradeRulesOf giving the months of
 * history.
 */
import { useGruposProdutosAtivos } from '@/catalog/products/data/productGroups';
import { tradeRulesOf } from '../rules/blocks';
import { useHistoricoDaCarteira } from './pontosDeVenda';
import { useOperacoesPromotor, useTradeConfig } from './tradeConfig';

/** What a promoter's day needs without a signal. */
export function usePreparedDay() {
  const config = useTradeConfig();
  useOperacoesPromotor();
  useGruposProdutosAtivos();
  useHistoricoDaCarteira(tradeRulesOf(config.data).mesesHistorico);
}
