/*
 * Puts the result of a price simulation into a price table, either an existing draft or one
 * created along with it. The mode decides which half of the form is shown, when submitting is
 * enabled and whether the request carries new_table or tabela_id. Prices and margins pass through
 * unchanged from the simulation, while cost and components are sent under other names. All form
 * state is local and is reset through useOnOpen.
 */
import { TextInput } from '@mantine/core';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { DateField } from '@/kit/fields/DateField';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { SelectField } from '@/kit/pickers/SelectField';
import { formatMoney } from '@/shared/money';
import { brazilianToday } from '@/shared/validity';
import { usePricingTabelas } from '../data/priceTables';
import { useAddSimulationToPricingTabela } from '../data/tableItems';
import type { PriceItemComponents } from '../rules/tableItems';
import { optionsOf, PRICING_CANAIS } from '../rules/vocabulary';

export type SimulationData = {
  produto_id: string;
  produto_nome: string;
  produto_codigo: string;
  preco_min: number;
  preco_alvo: number;
  mc_min_pct: number;
  mc_alvo_pct: number;
  ctu: number;
  componentes: PriceItemComponents;
};

/**
 * `canal` only orders the drafts on offer; a new table starts with its own default channel.
 */
type Props = DialogState & {
  simulationData: SimulationData | null;
  /** Tables of this channel are offered first. */
  canal: string;
};

const canais = optionsOf(PRICING_CANAIS);
const modes = [
  { value: 'existing', label: 'Tabela Existente' },
  { value: 'new', label: 'Nova Tabela' },
] as const;

/**
 * A function, not a constant, so that the start date is read anew at each reset. A page left open
 * past midnight would otherwise keep offering the day on which it was loaded.
 */
const newTable = () => ({ nome: '', canal: 'ATACADO', vigencia_inicio: brazilianToday() });

export function AddSimulationToTabelaDialog({ open, onOpenChange, simulationData, canal }: Props) {
  const [mode, setMode] = useState<'existing' | 'new'>('existing');
  const [tableId, setTableId] = useState<string | null>(null);
  // The function itself is passed, so React calls it for the first render only.
  const [created, setCreated] = useState(newTable);
  const tables = usePricingTabelas();
  const add = useAddSimulationToPricingTabela();
  // Clears what an earlier opening left behind. A table id kept from the previous simulation would
  // leave the form ready to submit without a new choice.
  useOnOpen(open, () => {
    setMode('existing');
    setTableId(null);
    setCreated(newTable());
  });
  // This return has to stay below the hooks, since React needs them called in the same order
  // whether or not there is a simulation.
  if (!simulationData) return null;
  // What remains in `prices` is produto_id, both prices and both margins. It is spread into the
  // request as it stands, so a field added to SimulationData is sent too unless it is taken out
  // here.
  const { produto_codigo, produto_nome, ctu, componentes, ...prices } = simulationData;
  // An existing table needs a selection, a new one a name that isn't just spaces. The cast of
  // tableId to string at submit relies on this check having ruled out null.
  const isReady = mode === 'existing' ? tableId !== null : created.nome.trim() !== '';
  const close = () => onOpenChange(false);
  // Merges into the latest state, so that changing one field keeps the other two.
  const change = (changes: Partial<typeof created>) => setCreated((before) => ({ ...before, ...changes }));

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title="Adicionar à Tabela de Preço"
      submitLabel="Adicionar"
      submitDisabled={!isReady}
      onSubmit={() =>
        closeWhenDone(
          add.mutateAsync({
            ...prices,
            ctu_snapshot: ctu,
            componentes_json: componentes,
            ...(mode === 'new' ? { new_table: created } : { tabela_id: tableId as string }),
          }),
          close,
        )
      }
    >
      <p className={parts.quiet}>Salve o resultado desta simulação em uma tabela de preços</p>
      <div>
        <p className={parts.quiet}>Produto</p>
        <strong>
          {produto_codigo} - {produto_nome}
        </strong>
        <div>
          P.Min: {formatMoney(prices.preco_min)} · P.Alvo: {formatMoney(prices.preco_alvo)}
        </div>
      </div>
      <SegmentedFilter label="Onde adicionar" options={modes} value={mode} onChange={setMode} fullWidth />
      {mode === 'existing' ? (
        <QueryState query={tables}>
          {(all) => {
            // filter returns a new array, so the in-place sort leaves the query's own data
            // untouched. The comparison turns matches into 1 and 0: with b in the channel and a
            // outside it, 1 - 0 is positive and b comes first. Drafts that compare equal keep
            // their order, because the sort is stable.
            const drafts = all
              .filter(({ status }) => status === 'RASCUNHO')
              .sort((a, b) => Number(b.canal === canal) - Number(a.canal === canal));
            return drafts.length === 0 ? (
              <p className={parts.quiet}>Nenhuma tabela em rascunho disponível</p>
            ) : (
              <SelectField
                label="Selecionar Tabela (somente rascunhos)"
                placeholder="Selecione uma tabela"
                options={drafts.map((draft) => ({
                  value: draft.id,
                  label: draft.nome,
                  description: draft.canal ?? undefined,
                }))}
                value={tableId}
                onChange={setTableId}
              />
            );
          }}
        </QueryState>
      ) : (
        <>
          <TextInput
            label="Nome da Nova Tabela"
            required
            placeholder="Ex: Tabela Atacado 2024"
            value={created.nome}
            onChange={(event) => change({ nome: event.currentTarget.value })}
          />
          <SelectField
            label="Canal"
            options={canais}
            value={created.canal}
            onChange={(canal) => change({ canal: canal ?? 'ATACADO' })}
          />
          <DateField
            label="Vigência Início"
            value={created.vigencia_inicio}
            onChange={(day) => change({ vigencia_inicio: day ?? brazilianToday() })}
          />
        </>
      )}
    </FormDialog>
  );
}
