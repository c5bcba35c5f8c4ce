/*
 * Collects the rules for generating leads and hands the result to the caller. The form is combined
 * with the company's settings and, when products are targeted, the product list into one request
 * for useGenerateLeads. A non-empty answer goes to onGenerate; an empty or failed one leaves the
 * caller untouched. Submitting waits for the data the request depends on.
 */
import { Switch, TextInput } from '@mantine/core';
import { useState } from 'react';
import { useAllVendedores } from '@/access/data/vendedores';
import { useProdutos } from '@/catalog/products/data/products';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { FilterChips } from '@/kit/fields/FilterChips';
import { PercentField } from '@/kit/fields/PercentField';
import parts from '@/kit/look/parts.module.css';
import { SelectField } from '@/kit/pickers/SelectField';
import { asVendedorId } from '@/shared/ids';
import { useGenerateLeads } from '../data/generateLeads';
import { useCrmLeadsConfig } from '../data/leads';
import {
  type GeneratedLead,
  generationDefaults,
  generationModes,
  generationRequest,
  hasTargets,
  leadPeriods,
  resultLimits,
} from '../rules/generation';
import styles from './leads.module.css';
import { TargetLists } from './TargetLists';

type Props = DialogState & { onGenerate: (leads: GeneratedLead[]) => void };

/** Asks for leads by rules. What was chosen stays for the next time, as long as the page is open. */
export function GerarLeadsDialog({ open, onOpenChange, onGenerate }: Props) {
  // There is no reset on opening, so the defaults apply once, when the component mounts.
  const [form, setForm] = useState(generationDefaults);
  const change = (changes: Partial<typeof form>) => setForm((before) => ({ ...before, ...changes }));
  // This mode brings in the target lists and makes the products a requirement for submitting.
  const isTargeted = form.modo === 'itens_alvo';
  const sellers = useAllVendedores();
  const config = useCrmLeadsConfig();
  // The flag is true only with the dialog open in the targeted mode. In the other modes the
  // product data may be undefined, which is why the request falls back to an empty list.
  const products = useProdutos(open && isTargeted);
  const generate = useGenerateLeads();

  // A failure is turned into an empty list, so it takes the same path as a search without results
  // and the promise does not reject. The function itself does not close the dialog; it passes the
  // leads on and leaves the rest to the caller.
  async function submit() {
    // Its notice has told a failure.
    const leads = await generate
      .mutateAsync(generationRequest(form, config.data, products.data ?? []))
      .catch(() => []);
    // With nothing found, the caller is not told and the choices remain in place for another try
    // with wider filters.
    if (leads.length > 0) onGenerate(leads);
  }

  // The settings are compared with undefined, so a loaded but empty result does not block the
  // button. In the targeted mode the products must have arrived too: without them the request
  // would be built from an empty list and miss what the groups contain. The chips work with
  // strings, so a period of 90 is passed as '90' and converted back by Number. Clearing the mode
  // keeps the former one, while clearing the seller stores null. The UF is put in capitals as it
  // is typed.
  return (
    <FormDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title="Gerar Leads Inteligentes"
      size="lg"
      submitLabel="Gerar Leads"
      changed={false}
      // The company's own weights count, and all that the chosen groups hold.
      submitDisabled={
        config.data === undefined || (isTargeted && (!products.data || !hasTargets(form.targets)))
      }
      onSubmit={submit}
    >
      <p className={parts.quiet}>Configure os parâmetros para gerar oportunidades de venda</p>
      <SelectField
        label="Modo de Geração"
        options={generationModes}
        value={form.modo}
        onChange={(modo) => change({ modo: modo ?? form.modo })}
      />
      <section className={styles.group}>
        <h3>Período (dias sem compra)</h3>
        <FilterChips
          label="Período (dias sem compra)"
          options={leadPeriods.map((days) => ({ value: String(days), label: `${days} dias` }))}
          value={String(form.periodo)}
          onChange={(days) => change({ periodo: Number(days) })}
        />
      </section>
      {isTargeted && <TargetLists targets={form.targets} onChange={(targets) => change({ targets })} />}
      <section className={styles.group}>
        <h3>Filtros</h3>
        <div className={styles.pair}>
          <SelectField
            label="Vendedor"
            placeholder="Todos"
            query={sellers}
            toOption={({ id, nome }) => ({ value: id, label: nome })}
            value={form.vendedor_id}
            onChange={(id) => change({ vendedor_id: id === null ? null : asVendedorId(id) })}
            clearable
          />
          <TextInput
            label="UF"
            placeholder="Ex: SP"
            maxLength={2}
            value={form.uf}
            onChange={({ currentTarget }) => change({ uf: currentTarget.value.toUpperCase() })}
          />
          <TextInput
            label="Cidade"
            placeholder="Filtrar por cidade..."
            value={form.cidade}
            onChange={({ currentTarget }) => change({ cidade: currentTarget.value })}
          />
        </div>
      </section>
      <section className={styles.group}>
        <h3>Regras de Crédito</h3>
        <Switch
          label="Incluir clientes bloqueados"
          description='Gerar leads do tipo "Regularizar Crédito"'
          checked={form.blocked}
          onChange={({ currentTarget }) => change({ blocked: currentTarget.checked })}
          mb="sm"
        />
        <PercentField
          label="Limite para crédito em ALERTA (%)"
          description="do crédito disponível"
          min={0}
          max={100}
          maxDigits={0}
          value={form.alertPercent}
          onChange={(alertPercent) => change({ alertPercent })}
        />
      </section>
      <section className={styles.group}>
        <h3>Limite de Resultados</h3>
        <p className={parts.quiet}>Quantidade máxima de leads</p>
        <FilterChips
          label="Quantidade máxima de leads"
          options={resultLimits.map((limit) => ({ value: String(limit), label: String(limit) }))}
          value={String(form.limit)}
          onChange={(limit) => change({ limit: Number(limit) })}
        />
        <p className={parts.quiet}>Serão retornados os leads com maior score</p>
      </section>
    </FormDialog>
  );
}
