/*
 * Collects the details of a new price table in a form dialog and starts its generation for the
 * products that have a unit cost. The values sit in one state object that each field patches.
 * Queries for policies and fiscal rules fill the pickers, while costs and settings help decide
 * whether the form may be sent. On submit, the form goes to the generate mutation together with
 * the collection fee read from the settings, and closeWhenDone receives that promise along with
 * the close function. Progress reported by the mutation appears below the fields.
 */
import { Alert, TextInput } from '@mantine/core';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { DateField } from '@/kit/fields/DateField';
import { ProgressList } from '@/kit/lists/ProgressList';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { SelectField } from '@/kit/pickers/SelectField';
import { brazilianToday } from '@/shared/validity';
import { useGeneratePricingTabela } from '../data/priceTables';
import { usePricingPoliticas, usePricingRegrasFiscais, usePricingSettings } from '../data/reference';
import { usePricingCtuSnapshots } from '../data/unitCosts';
import { collectionFeeOf } from '../rules/simulation';
import { optionsOf, PRICING_CANAIS } from '../rules/vocabulary';
import { policyOption, ruleOption } from './options';
import styles from './pricing.module.css';
import { waitFor } from './waitFor';

const canais = optionsOf(PRICING_CANAIS);

/**
 * A function and not a constant, so that today's date is read anew for each blank form; a constant
 * would keep the day on which the module was loaded. The casts widen the types, because a cleared
 * picker or date field puts null in the state.
 */
const opening = () => ({
  nome: '',
  canal: 'ATACADO',
  politica_id: null as string | null,
  regra_fiscal_id: null as string | null,
  vigencia_inicio: brazilianToday() as string | null,
  vigencia_fim: null as string | null,
});

export function GeneratePricingTabelaDialog({ open, onOpenChange }: DialogState) {
  // The function is passed uncalled, so React runs it for the first render only.
  const [form, setForm] = useState(opening);
  const policies = usePricingPoliticas();
  const rules = usePricingRegrasFiscais();
  const costs = usePricingCtuSnapshots();
  const settings = usePricingSettings();
  const generate = useGeneratePricingTabela();
  // The open flag is a prop, so the state can outlive a closing. Starting again from a blank form
  // keeps the last table's name and choices from showing up in the next one.
  useOnOpen(open, () => setForm(opening()));
  // Merges into the latest state and not into the form of this render, so two changes in quick
  // succession both survive.
  const change = (changes: Partial<typeof form>) => setForm((before) => ({ ...before, ...changes }));
  const close = () => onOpenChange(false);
  const { nome, politica_id, regra_fiscal_id, vigencia_inicio } = form;
  // A name of spaces alone trims to an empty string and blocks sending, as does an empty list of
  // costs. Settings are compared with undefined because null is an accepted answer here, while
  // undefined means that nothing has been read. The end date is left out since a table may have
  // none.
  const isReady =
    nome.trim() &&
    politica_id &&
    regra_fiscal_id &&
    vigencia_inicio &&
    costs.data?.length &&
    settings.data !== undefined;

  // The string casts in onSubmit rest on isReady, which disables the submit button while the
  // policy, the fiscal rule or the start date is null. Drop one of those checks and null would
  // reach the mutation unnoticed by the type checker.
  return (
    <FormDialog
      opened={open}
      onClose={close}
      title="Gerar Tabela de Preço"
      submitLabel="Gerar Tabela"
      submitDisabled={!isReady}
      onSubmit={() =>
        closeWhenDone(
          generate.mutateAsync({
            ...form,
            politica_id: politica_id as string,
            regra_fiscal_id: regra_fiscal_id as string,
            vigencia_inicio: vigencia_inicio as string,
            taxa_cobranca_pct: collectionFeeOf(settings.data),
          }),
          close,
        )
      }
    >
      <p className={parts.quiet}>Calcule preços automaticamente para todos os produtos com CTU ativo</p>
      <QueryState query={waitFor(costs, settings)} loading={<p className={parts.quiet}>Carregando…</p>}>
        {() =>
          costs.data?.length ? (
            <p>{costs.data.length} produtos com CTU ativo serão incluídos</p>
          ) : (
            <Alert color="yellow">Nenhum produto com CTU encontrado. Calcule os CTUs primeiro.</Alert>
          )
        }
      </QueryState>
      <TextInput
        label="Nome da Tabela"
        required
        placeholder="Ex: Tabela Atacado Q1 2024"
        value={nome}
        onChange={(event) => change({ nome: event.currentTarget.value })}
      />
      <SelectField
        label="Canal"
        options={canais}
        value={form.canal}
        onChange={(canal) => change({ canal: canal ?? 'ATACADO' })}
      />
      <SelectField
        label="Política Comercial"
        required
        placeholder="Selecione a política"
        query={policies}
        toOption={policyOption}
        value={politica_id}
        onChange={(id) => change({ politica_id: id })}
      />
      <SelectField
        label="Regra Fiscal"
        required
        placeholder="Selecione a regra fiscal"
        query={rules}
        toOption={ruleOption}
        value={regra_fiscal_id}
        onChange={(id) => change({ regra_fiscal_id: id })}
      />
      <div className={styles.pair}>
        <DateField
          label="Vigência Início"
          required
          value={vigencia_inicio}
          onChange={(day) => change({ vigencia_inicio: day })}
        />
        <DateField
          label="Vigência Fim"
          clearable
          value={form.vigencia_fim}
          onChange={(day) => change({ vigencia_fim: day })}
        />
      </div>
      {generate.progress && <ProgressList steps={[{ name: 'Produtos', ...generate.progress }]} />}
    </FormDialog>
  );
}
