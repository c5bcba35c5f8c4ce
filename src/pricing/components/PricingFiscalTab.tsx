/*
 * Lists the tax rules between states and creates, edits or deletes them. `RecordList` drives the
 * tab: it gets the query, the columns, the search and the deletion, and hands the record under
 * edit to `RuleDialog`. The dialog works on `Values`, a form shape of empty strings and nullable
 * numbers, which `toColumns` turns into the stored shape on the way out. A new rule starts from
 * `opening`, and the MVA field comes and goes with the tax substitution switch.
 */
import { Badge, Box } from '@mantine/core';
import { IconReceiptTax } from '@tabler/icons-react';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { RecordDialog } from '@/kit/records/RecordDialog';
import { RecordFields } from '@/kit/records/RecordFields';
import { RecordList } from '@/kit/records/RecordList';
import type { RecordField } from '@/shared/recordForm';
import { matchesSearch } from '@/shared/text';
import { brazilianToday } from '@/shared/validity';
import {
  type RegraFiscal,
  regraFiscalSaves,
  useDeleteRegraFiscal,
  usePricingRegrasFiscais,
} from '../data/reference';
import { BRAZILIAN_UFS, optionsOf, PRICING_REGIMES, spacedWord } from '../rules/vocabulary';

const StateBadge = ({ uf }: { uf: string }) => (
  <Badge variant="outline" color="gray">
    {uf}
  </Badge>
);

/** The taxes of goods on their way from one state to another. */
export function PricingFiscalTab() {
  const rules = usePricingRegrasFiscais();
  const remove = useDeleteRegraFiscal();
  return (
    <RecordList
      title="Regras Fiscais"
      newLabel="Nova Regra Fiscal"
      query={rules}
      nameOf={({ uf_origem, uf_destino }) => `regra ${uf_origem} → ${uf_destino}`}
      search={{
        placeholder: 'Buscar por UF, CFOP, NCM...',
        // The search looks at these four fields and no others, so typing a regime or a percentage
        // finds nothing unless it also occurs in one of them.
        matches: ({ uf_origem, uf_destino, cfop, ncm_prefixo }, text) =>
          matchesSearch([uf_origem, uf_destino, cfop, ncm_prefixo], text),
      }}
      columns={[
        {
          key: 'origem',
          title: 'Origem',
          onPhone: 'title',
          // On a phone the destination column is hidden, so this cell adds the arrow and the
          // second badge below the `sm` breakpoint. From `sm` upwards that part disappears and the
          // two states stand in their own columns. Change both columns together, or the
          // destination shows twice or not at all.
          cell: ({ uf_origem, uf_destino }) => (
            <>
              <StateBadge uf={uf_origem} />
              <Box component="span" hiddenFrom="sm">
                {' → '}
                <StateBadge uf={uf_destino} />
              </Box>
            </>
          ),
        },
        {
          key: 'destino',
          title: 'Destino',
          onPhone: 'hidden',
          cell: ({ uf_destino }) => <StateBadge uf={uf_destino} />,
        },
        { key: 'cfop', title: 'CFOP', cell: ({ cfop }) => cfop ?? '-' },
        { key: 'ncm', title: 'NCM', cell: ({ ncm_prefixo }) => ncm_prefixo ?? '-' },
        { key: 'regime', title: 'Regime', cell: ({ regime }) => spacedWord(regime) },
        { key: 'icms', title: 'ICMS', align: 'right', cell: ({ icms_pct }) => `${icms_pct}%` },
        { key: 'pis', title: 'PIS', align: 'right', cell: ({ pis_pct }) => `${pis_pct}%` },
        { key: 'cofins', title: 'COFINS', align: 'right', cell: ({ cofins_pct }) => `${cofins_pct}%` },
        {
          key: 'st',
          title: 'ST',
          align: 'right',
          // The switch decides, not the number: a rule without substitution shows a dash whatever
          // `mva_pct` holds, while one with it and an MVA of 40 shows "ST 40%".
          cell: ({ st_bool, mva_pct }) => (st_bool ? <Badge variant="light">ST {mva_pct}%</Badge> : '-'),
        },
      ]}
      empty={{ icon: IconReceiptTax, title: 'Nenhuma regra fiscal cadastrada' }}
      deletion={{
        // Names both states in the question, since a rule has no name of its own to tell it from
        // its neighbours.
        title: ({ uf_origem, uf_destino }) => `Excluir a regra ${uf_origem} → ${uf_destino}?`,
        message: 'As próximas simulações deixam de usar esta regra.',
        remove: ({ id }) => remove.mutate(id),
      }}
      dialog={({ editing, ...state }) => <RuleDialog {...state} rule={editing} />}
    />
  );
}

/**
 * What the form holds while it is being filled in. Optional texts are empty strings here and
 * become null in `toColumns`; numbers and dates are null while their field is empty.
 */
type Values = {
  uf_origem: string | null;
  uf_destino: string | null;
  regime: string;
  cfop: string;
  ncm_prefixo: string;
  icms_pct: number | null;
  pis_pct: number | null;
  cofins_pct: number | null;
  ipi_pct: number | null;
  st_bool: boolean;
  mva_pct: number | null;
  vigencia_inicio: string | null;
  vigencia_fim: string | null;
  observacoes: string;
};

const requiredText = 'Preencha os campos obrigatórios';
const states = optionsOf(BRAZILIAN_UFS);
/**
 * Shared by the percentage fields. An emptied one is meant to count as 0 and not as missing, which
 * `toColumns` repeats for the ICMS, PIS and COFINS rates.
 */
const rate = { kind: 'percent', whenEmpty: 0, half: true } as const;
/**
 * Spread into the fields that may not stay empty. The cast in `toColumns` leans on it: taking it
 * off one of them lets a null through under a type that denies it.
 */
const must = { required: true, requiredText, half: true } as const;

/**
 * The part of the form that is the same for every rule. The switch stands last so that the MVA
 * field, when it applies, opens directly below it.
 */
const head: RecordField<Values>[] = [
  { name: 'uf_origem', label: 'UF Origem', kind: 'choice', options: states, ...must },
  { name: 'uf_destino', label: 'UF Destino', kind: 'choice', options: states, ...must },
  {
    name: 'regime',
    label: 'Regime Tributário',
    kind: 'choice',
    options: optionsOf(PRICING_REGIMES, spacedWord),
  },
  { name: 'cfop', label: 'CFOP (opcional)', kind: 'text', placeholder: 'Ex: 5102', half: true },
  { name: 'ncm_prefixo', label: 'NCM Prefixo (opcional)', kind: 'text', placeholder: 'Ex: 2106', half: true },
  { name: 'icms_pct', label: 'ICMS %', ...rate },
  { name: 'pis_pct', label: 'PIS %', ...rate },
  { name: 'cofins_pct', label: 'COFINS %', ...rate },
  { name: 'ipi_pct', label: 'IPI %', ...rate },
  { name: 'st_bool', label: 'Substituição Tributária', kind: 'switch' },
];
/** May lie above 100: it is added to the value of the goods. */
const mva: RecordField<Values> = { name: 'mva_pct', label: 'MVA %', ...rate, max: 1000, half: false };
/**
 * Kept apart from `head` because the MVA field has to fit between the two. Only the start of
 * validity is required; the end may stay null.
 */
const tail: RecordField<Values>[] = [
  { name: 'vigencia_inicio', label: 'Vigência Início', kind: 'date', ...must },
  { name: 'vigencia_fim', label: 'Vigência Fim', kind: 'date', half: true },
  { name: 'observacoes', label: 'Observações', kind: 'text', lines: 2, placeholder: 'Notas adicionais...' },
];

/**
 * A function and not a constant, so that the start date is worked out at each call. A constant
 * would keep the day on which the module was loaded, which goes stale in a tab left open
 * overnight.
 */
const opening = (): Values => ({
  uf_origem: 'SP',
  uf_destino: 'SP',
  regime: 'LUCRO_REAL',
  cfop: '',
  ncm_prefixo: '',
  icms_pct: 0,
  pis_pct: 1.65,
  cofins_pct: 7.6,
  ipi_pct: 0,
  st_bool: false,
  mva_pct: 0,
  vigencia_inicio: brazilianToday(),
  vigencia_fim: null,
  observacoes: '',
});

/**
 * Turns the form into the columns to write. The four fields picked out need a conversion, and the
 * rest pass through the spread, which must come first so that the lines below it can override its
 * rates. Empty texts become null: a `cfop` of '' is stored as null, '5102' as it is. MVA follows
 * the switch: with it on, 40 stays 40 and an empty field gives 0; with it off the result is null,
 * even if 40 was typed before. The result also carries `ativo` as true, whatever the record held.
 */
const toColumns = ({ mva_pct, cfop, ncm_prefixo, observacoes, ...rule }: Values) => ({
  ...(rule as Values & { uf_origem: string; uf_destino: string; vigencia_inicio: string }),
  icms_pct: rule.icms_pct ?? 0,
  pis_pct: rule.pis_pct ?? 0,
  cofins_pct: rule.cofins_pct ?? 0,
  cfop: cfop || null,
  ncm_prefixo: ncm_prefixo || null,
  observacoes: observacoes || null,
  mva_pct: rule.st_bool ? (mva_pct ?? 0) : null,
  ativo: true,
});

/**
 * `head` is handed over as the fixed fields, and the child function draws the remainder from the
 * live form values, so flipping the switch shows or hides MVA at once. `checkedFields` names MVA
 * regardless of the switch, so a limit added to that field also concerns rules in which it is
 * hidden.
 */
const RuleDialog = ({ rule, ...state }: DialogState & { rule: RegraFiscal | null }) => (
  <RecordDialog
    {...state}
    titles={['Nova Regra Fiscal', 'Editar Regra Fiscal']}
    submitLabels={['Salvar', 'Salvar']}
    fields={head}
    checkedFields={[...head, mva, ...tail]}
    defaults={opening()}
    stored={rule}
    toColumns={toColumns}
    writes={regraFiscalSaves}
  >
    {(form) => <RecordFields fields={form.values.st_bool ? [mva, ...tail] : tail} {...form} />}
  </RecordDialog>
);
