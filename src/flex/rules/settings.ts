import { toNumber } from '@/shared/toNumber';

export type FlexRules = {
  flex_enabled: boolean;
  flex_margin_percent: number;
  flex_allow_negative_balance: boolean;
  flex_apply_scope: string;
  flex_exclude_items_with_commercial_policy: boolean;
  flex_policy_types_excluded: string[];
  flex_distribution_mode: string;
  flex_month_carryover: boolean;
  flex_allow_transfers: boolean;
  flex_only_managers_transfer: boolean;
  flex_generate_credit_above_base: boolean;
};

/** What a part of the editor shows, and how it hands back a change. */
export type RulesProps = { settings: FlexRules; onSettingsChange: (changes: Partial<FlexRules>) => void };

/** For a company that has none yet; a stored row may lack some of them, too. */
const usual: FlexRules = {
  flex_enabled: false,
  flex_margin_percent: 0,
  flex_allow_negative_balance: false,
  flex_apply_scope: 'ITEM',
  flex_exclude_items_with_commercial_policy: true,
  flex_policy_types_excluded: ['COMBO', 'MIX', 'ESCALONADO'],
  flex_distribution_mode: 'VENDEDOR_100',
  flex_month_carryover: true,
  flex_allow_transfers: true,
  flex_only_managers_transfer: true,
  flex_generate_credit_above_base: true,
};

/** Stands wherever credit for a higher price is explained: who types an order can't ask one. */
export const whoGivesCredit =
  'Como o formulário de pedido não aceita preço acima da tabela, é o administrador que dá saldo ao vendedor, com “Ajustar saldo”, em Sua conta → FLEX Conta Corrente';

type Stored = { [Name in keyof FlexRules]: FlexRules[Name] | null };

export const flexRulesOf = (stored: Stored | null): FlexRules => ({
  ...(Object.fromEntries(
    Object.entries(usual).map(([name, value]) => [name, stored?.[name as keyof FlexRules] ?? value]),
  ) as FlexRules),
  flex_margin_percent: toNumber(stored?.flex_margin_percent),
  flex_distribution_mode: stored?.flex_distribution_mode || usual.flex_distribution_mode,
});
