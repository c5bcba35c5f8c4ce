/*
 * Shows generated leads for choosing and saves the chosen ones to the CRM. The selection is a list
 * of customer ids that lives apart from the search, city and score filters, so filtering changes
 * what is seen and not what is saved. Submitting picks the chosen leads out of the full list,
 * stores them and passes the ids of the saved rows to the parent.
 */
import { useMemo, useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { SearchField } from '@/kit/fields/SearchField';
import { DataTable } from '@/kit/lists/DataTable';
import { TwoLines } from '@/kit/lists/TwoLines';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { SelectField } from '@/kit/pickers/SelectField';
import { formatMoney } from '@/shared/money';
import { joinFilled, textFinder } from '@/shared/text';
import { useSaveGeneratedLeads } from '../data/leads';
import type { GeneratedLead } from '../rules/generation';
import { bandOf, creditTone, scoreBands, withHidden } from '../rules/leads';
import { DaysMark, ReasonText, ScoreMark } from './LeadMarks';
import styles from './leads.module.css';

/**
 * The value "all" is this dialog's own sign for no filter; the other values must match what bandOf
 * returns.
 */
const bandOptions = [{ value: 'all', label: 'Todos os Scores' }, ...scoreBands];

type Props = {
  leads: readonly GeneratedLead[];
  onClose: () => void;
  /**
   * Receives the ids of the stored rows, which are not the customer ids used for selecting.
   */
  onSaveSuccess: (savedIds: string[]) => void;
};

/** What was proposed; only the chosen ones are kept. */
export function LeadsGeradosDialog({ leads, onClose, onSaveSuccess }: Props) {
  // Everything starts selected. The Set keeps one id per customer, and the function runs on the
  // first render only, so a later change of leads does not reset the choice; a new set of leads
  // needs a fresh mount.
  const [selected, setSelected] = useState(() => [...new Set(leads.map(({ cliente_id }) => cliente_id))]);
  const [search, setSearch] = useState('');
  const [city, setCity] = useState('all');
  const [band, setBand] = useState('all');
  const save = useSaveGeneratedLeads();
  // Built once per list of leads, so typing in the search reuses the same finder over name and
  // code.
  const find = useMemo(
    () => textFinder(leads, ({ cliente_nome, cliente_codigo }) => [cliente_nome, cliente_codigo]),
    [leads],
  );
  // Leads without a city add nothing, because flatMap flattens the empty array away. Santos, null,
  // Bauru, Santos gives Bauru, Santos.
  const cities = [...new Set(leads.flatMap(({ cliente_cidade }) => cliente_cidade || []))].sort();
  // The search runs first and the two filters narrow its result; a lead must pass all three. The
  // cities on offer come from the full list, so choosing one does not shrink the options.
  const shown = find(search).filter(
    ({ cliente_cidade, score }) =>
      (city === 'all' || cliente_cidade === city) && (band === 'all' || bandOf(score).value === band),
  );

  // Filters leads and not shown, so a chosen lead that the filters hide is saved as well. The
  // parent is told within the same promise that closing depends on, so a failed save never reaches
  // onSaveSuccess.
  const submit = () =>
    closeWhenDone(
      save
        .mutateAsync(leads.filter(({ cliente_id }) => selected.includes(cliente_id)))
        .then((rows) => onSaveSuccess(rows.map(({ id }) => id))),
      onClose,
    );

  return (
    <FormDialog
      opened
      onClose={onClose}
      title="Leads Gerados"
      size="min(1240px, 94vw)"
      submitLabel={`Salvar ${selected.length} Leads`}
      submitDisabled={selected.length === 0}
      changed={false}
      onSubmit={submit}
    >
      <p className={parts.quiet}>
        Selecione quais leads deseja salvar no CRM. {leads.length} leads encontrados.
      </p>
      <SearchField value={search} onChange={setSearch} placeholder="Buscar cliente..." />
      <div className={styles.pair}>
        <SelectField
          label="Cidade"
          hideLabel
          options={[
            { value: 'all', label: 'Todas as Cidades' },
            ...cities.map((value) => ({ value, label: value })),
          ]}
          value={city}
          onChange={(value) => setCity(value ?? 'all')}
        />
        <SelectField
          label="Score"
          hideLabel
          options={bandOptions}
          value={band}
          onChange={(value) => setBand(value ?? 'all')}
        />
      </div>
      {shown.length === 0 ? (
        <p>Nenhum lead encontrado</p>
      ) : (
        <DataTable
          label="Leads gerados"
          rows={shown}
          rowKey={({ cliente_id }) => cliente_id}
          selection={{
            selected,
            // The table is given only the rows that pass the filters, so its choice has to be
            // joined with the selected ids now out of sight. With A, B and C selected and only A
            // and B shown, unticking B should leave A and C; storing the table's answer alone
            // could drop C.
            onChange: (chosen) =>
              setSelected(
                withHidden(
                  selected,
                  shown.map(({ cliente_id }) => cliente_id),
                  chosen,
                ),
              ),
          }}
          pageSize={50}
          minWidth={1080}
          columns={[
            {
              key: 'customer',
              title: 'Cliente',
              isMain: true,
              cell: ({ cliente_nome, cliente_codigo }) => (
                <TwoLines main={cliente_nome} detail={cliente_codigo} />
              ),
            },
            {
              key: 'city',
              title: 'Cidade',
              // The state is shown only beside a city; without a city the cell is a dash even if
              // the state is known.
              cell: ({ cliente_cidade, cliente_uf }) =>
                cliente_cidade ? joinFilled([cliente_cidade, cliente_uf], '/') : '—',
            },
            { key: 'score', title: 'Score', cell: ({ score }) => <ScoreMark score={score} /> },
            {
              key: 'days',
              title: 'Dias s/ Compra',
              // Worked out from the last purchase date at each draw, not taken from a stored
              // count.
              cell: ({ ultima_compra }) => <DaysMark last={ultima_compra} />,
            },
            {
              key: 'reason',
              title: 'Motivo',
              width: 240,
              onPhone: 'wide',
              // Passes the whole proposal; motivo and tipo are the parts that ReasonText uses.
              cell: (lead) => <ReasonText {...lead} />,
            },
            {
              key: 'credit',
              title: 'Crédito',
              // Credit comes with the proposal itself, so no request is made for each row, unlike
              // the credit card in the lead's own dialog.
              cell: ({ credito }) => (
                <>
                  <StatusPill
                    size="sm"
                    tone={creditTone(credito.status_credito)}
                    label={credito.status_credito}
                  />
                  <div className={parts.quiet}>Disp: {formatMoney(credito.disponivel)}</div>
                </>
              ),
            },
            {
              key: 'value',
              title: 'Valor Sugerido',
              align: 'right',
              // Needs no fallback for null, unlike the table of stored leads, because a proposal's
              // value is typed as always present.
              cell: ({ valor_sugerido }) => formatMoney(valor_sugerido),
            },
          ]}
        />
      )}
      <p className={parts.quiet}>
        {selected.length} de {leads.length} selecionados
        {shown.length < leads.length && ` • ${shown.length} exibidos`}
      </p>
    </FormDialog>
  );
}
