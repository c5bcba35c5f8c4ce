/*
 * Lists the discount ceilings kept per state and order-value limit, and holds the form that adds
 * or edits one. The rows come from one query, already ordered by state and then by limit, and the
 * state badge relies on that order. The form works on nullable values, which are turned into
 * columns just before they are written. A row with an empty state is shown as applying to every
 * state and gets its own version of the state field.
 */
import { Badge } from '@mantine/core';
import { IconMapPin } from '@tabler/icons-react';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { RecordDialog } from '@/kit/records/RecordDialog';
import { RecordList } from '@/kit/records/RecordList';
import { activeColumn } from '@/kit/records/recordCells';
import { formatMoney } from '@/shared/money';
import { formatPercent } from '@/shared/numbers';
import type { RecordField } from '@/shared/recordForm';
import { matchesSearch } from '@/shared/text';
import { type StateBandRow, stateBandWrites, useDescontoMaximoUfValorAdmin } from '../data/ceilings';

const STATES = 'AC AL AM AP BA CE DF ES GO MA MG MS MT PA PB PE PI PR RJ RN RO RR RS SC SE SP TO'.split(' ');

/**
 * Display text for an empty sg_uf, in the badge, the row's name and the form's placeholder. It is
 * never written to a row.
 */
const EVERY_STATE = 'Todas';

/**
 * One shared array, so renders without data hand on the same reference instead of a new empty
 * list.
 */
const NO_BANDS: StateBandRow[] = [];

export function DescontoMaximoUfValorSection() {
  const bands = useDescontoMaximoUfValorAdmin();
  const remove = stateBandWrites.useDelete();
  const all = bands.data ?? NO_BANDS;
  return (
    <RecordList
      title="Desconto Máximo por UF e Faixa de Valor"
      description="Regra mandatória: define o teto de desconto por estado e faixa de valor líquido do pedido. Sobrepõe todas as outras regras."
      newLabel="Nova Faixa"
      query={bands}
      nameOf={(row) => `faixa de ${row.sg_uf || EVERY_STATE} até ${formatMoney(row.vl_pedido)}`}
      search={{
        placeholder: 'Buscar por UF...',
        // The limit is matched as well as the state, as the stored number and not as the formatted
        // money text.
        matches: (row, text) => matchesSearch([row.sg_uf, row.vl_pedido], text),
      }}
      columns={[
        { key: 'uf', title: 'UF', onPhone: 'title', cell: (row) => <StateBadge row={row} all={all} /> },
        {
          key: 'valor',
          title: 'Valor Pedido (até)',
          align: 'right',
          cell: (row) => formatMoney(row.vl_pedido),
        },
        {
          key: 'maximo',
          title: 'Desc. Máx. (%)',
          align: 'right',
          cell: (row) => <b>{formatPercent(row.vl_desconto)}</b>,
        },
        activeColumn(),
      ]}
      empty={{ icon: IconMapPin, title: 'Nenhuma regra de desconto por UF/Valor cadastrada' }}
      deletion={{
        title: 'Excluir Faixa de Desconto',
        message: 'Tem certeza que deseja excluir esta regra de desconto por UF/Valor?',
        remove: (row) => remove.mutate(row.id),
      }}
      dialog={({ editing, ...state }) => <BandDialog {...state} band={editing} />}
    />
  );
}

/** The state stands out where its bands begin. */
function StateBadge({ row, all }: { row: StateBandRow; all: readonly StateBandRow[] }) {
  // The first band of a state is found in the full list, not in the searched one, so a search that
  // hides it leaves the others muted. With SP 1000, SP 5000 and TO 1000 in query order, SP 1000
  // and TO 1000 stand out. Changing the query's order would move the highlight to another band.
  const isFirst = all.find((band) => band.sg_uf === row.sg_uf)?.id === row.id;
  return (
    <Badge variant={isFirst ? 'light' : 'transparent'} color={isFirst ? undefined : 'gray'}>
      {row.sg_uf || EVERY_STATE}
    </Badge>
  );
}

/**
 * Null stands for an input that is still empty, which keeps it apart from a typed 0.
 */
type Values = { sg_uf: string | null; vl_pedido: number | null; vl_desconto: number | null; ativo: boolean };

const defaults: Values = { sg_uf: null, vl_pedido: null, vl_desconto: null, ativo: true };

/**
 * Shared by the empty case and the out-of-range case, so both show the same message.
 */
const PERCENT_FAULT = 'Percentual de desconto deve ser entre 0 e 100';

const fields: RecordField<Values>[] = [
  {
    name: 'sg_uf',
    label: 'Estado (UF)',
    kind: 'choice',
    fixed: true,
    required: true,
    requiredText: 'Selecione um estado (UF)',
    placeholder: 'Selecione o estado...',
    options: STATES.map((uf) => ({ value: uf, label: uf })),
  },
  {
    name: 'vl_pedido',
    label: 'Valor do Pedido (até)',
    kind: 'money',
    required: true,
    requiredText: 'Valor do pedido (faixa) deve ser um número válido',
    placeholder: 'Ex: 5000,00',
    description: 'Pedidos com valor líquido até este limite se enquadram nesta faixa',
  },
  {
    name: 'vl_desconto',
    label: 'Desconto Máximo (%)',
    kind: 'percent',
    required: true,
    min: 0,
    max: 100,
    requiredText: PERCENT_FAULT,
    rangeText: PERCENT_FAULT,
    placeholder: 'Ex: 12',
  },
  { name: 'ativo', label: 'Ativo', kind: 'switch' },
];

/** Such bands come from the ERP; here only the percentage and the limit can be changed. */
const everyStateFields = fields.map((field) =>
  field.name === 'sg_uf' ? { ...field, placeholder: EVERY_STATE } : field,
);

/**
 * Both numbers are required in the form, so the fallback mainly narrows them from nullable to
 * plain numbers. The state and the active switch pass through unchanged.
 */
const toColumns = ({ vl_pedido, vl_desconto, ...band }: Values) => ({
  ...band,
  vl_pedido: vl_pedido ?? 0,
  vl_desconto: vl_desconto ?? 0,
});

/**
 * A null band means a new one. For a stored band without a state, the field list with the "Todas"
 * placeholder is used and the empty text becomes null, so the choice counts as unset and has no
 * value outside its options.
 */
const BandDialog = ({ band, ...state }: DialogState & { band: StateBandRow | null }) => (
  <RecordDialog
    {...state}
    titles={['Nova Faixa de Desconto por UF', 'Editar Faixa de Desconto por UF']}
    submitLabels={['Salvar', 'Atualizar']}
    fields={band && !band.sg_uf ? everyStateFields : fields}
    defaults={defaults}
    stored={band && { ...band, sg_uf: band.sg_uf || null }}
    toColumns={toColumns}
    writes={stateBandWrites}
  />
);
