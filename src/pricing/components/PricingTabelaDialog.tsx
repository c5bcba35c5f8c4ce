/*
 * Creates a price table or edits its head data: name, scope, channel and validity. The scope
 * steers the form, since a channel is asked for and stored only when the table is meant for a
 * channel. `RecordDialog` starts from `opening` or the stored table, and `toColumns` shapes the
 * values before they reach `tabelaSaves`.
 */
import type { DialogState } from '@/kit/dialogs/dialogState';
import { RecordDialog } from '@/kit/records/RecordDialog';
import { RecordFields } from '@/kit/records/RecordFields';
import type { RecordField } from '@/shared/recordForm';
import { brazilianToday } from '@/shared/validity';
import type { PricingTabela } from '../data/priceTables';
import { tabelaSaves } from '../data/reference';
import { optionsOf, PRICING_CANAIS } from '../rules/vocabulary';

/**
 * The channel is a plain string even when the scope makes it meaningless; `toColumns` is what
 * drops it.
 */
type Values = {
  nome: string;
  escopo: string;
  canal: string;
  vigencia_inicio: string | null;
  vigencia_fim: string | null;
};

const MISSING = 'Preencha os campos obrigatórios';

const head: RecordField<Values>[] = [
  {
    name: 'nome',
    label: 'Nome',
    kind: 'text',
    required: true,
    requiredText: MISSING,
    placeholder: 'Ex: Tabela Atacado 2024',
  },
  {
    name: 'escopo',
    label: 'Escopo',
    kind: 'choice',
    options: [
      { value: 'CANAL', label: 'Por Canal' },
      { value: 'CLIENTE', label: 'Por Cliente' },
    ],
  },
];
/**
 * Stands alone because it is drawn only for the scope CANAL. It is not among the `checkedFields`
 * of the dialog either, so a rule added here would also have to be listed there.
 */
const channel: RecordField<Values> = {
  name: 'canal',
  label: 'Canal',
  kind: 'choice',
  options: optionsOf(PRICING_CANAIS),
};
const dates: RecordField<Values>[] = [
  {
    name: 'vigencia_inicio',
    label: 'Vigência Início',
    kind: 'date',
    required: true,
    requiredText: MISSING,
    half: true,
  },
  { name: 'vigencia_fim', label: 'Vigência Fim', kind: 'date', half: true },
];

/**
 * Called on each render of the dialog, so the proposed start is the current day and not the day
 * the module was loaded.
 */
const opening = (): Values => ({
  nome: '',
  escopo: 'CANAL',
  canal: 'ATACADO',
  vigencia_inicio: brazilianToday(),
  vigencia_fim: null,
});

/**
 * A table by customer must not keep a channel: choosing ATACADO and then switching to CLIENTE
 * stores null, while the form still remembers ATACADO if the user switches back. The cast on the
 * start date rests on that field being required in `dates`.
 */
const toColumns = ({ canal, vigencia_inicio, ...table }: Values) => ({
  ...table,
  canal: table.escopo === 'CANAL' ? canal : null,
  vigencia_inicio: vigencia_inicio as string,
});

/** The head of a table; its status stays as it is. */
export const PricingTabelaDialog = ({ table, ...state }: DialogState & { table: PricingTabela | null }) => (
  <RecordDialog
    {...state}
    titles={['Nova Tabela de Preço', 'Editar Tabela']}
    submitLabels={['Salvar', 'Salvar']}
    fields={head}
    checkedFields={[...head, ...dates]}
    defaults={opening()}
    stored={table}
    toColumns={toColumns}
    writes={tabelaSaves}
  >
    {(form) => (
      <RecordFields fields={form.values.escopo === 'CANAL' ? [channel, ...dates] : dates} {...form} />
    )}
  </RecordDialog>
);
