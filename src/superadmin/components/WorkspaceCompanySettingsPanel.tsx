/*
 * Edits one company's master data and its ERP export settings as a single form with a single save
 * button. The stored record is loaded first, blanks are filled with display defaults, and the
 * result becomes the starting point against which changes are tracked. Every input writes through
 * the same change function, including the JSON text area, which converts its text on the way in
 * and out. Saving sends what the change tracker picks out, then marks that as saved.
 */
import { Button, Stack, Textarea } from '@mantine/core';
import parts from '@/kit/look/parts.module.css';
import { Section } from '@/kit/page/Section';
import { FreshStart } from '@/kit/records/FreshStart';
import { RecordFields } from '@/kit/records/RecordFields';
import { useChanges } from '@/kit/records/useChanges';
import { type RecordField, settledValues } from '@/shared/recordForm';
import { useUpdateWorkspaceConfig, useWorkspaceConfig, type WorkspaceConfig } from '../data/workspace';
import { shownErpConfig, typedErpConfig } from '../rules/erpConfig';

/**
 * The names are columns of the workspace record, checked by the type. The state code is limited to
 * two characters.
 */
const company: readonly RecordField<Partial<WorkspaceConfig>>[] = [
  { name: 'razao_social', label: 'Razão Social', kind: 'text', half: true },
  { name: 'nome_fantasia', label: 'Nome Fantasia', kind: 'text', half: true },
  { name: 'email', label: 'Email', kind: 'text', half: true },
  { name: 'telefone', label: 'Telefone', kind: 'text', half: true },
  { name: 'website', label: 'Website', kind: 'text', half: true },
  { name: 'logo_url', label: 'Logo URL', kind: 'text', half: true },
  { name: 'cidade', label: 'Cidade', kind: 'text' },
  { name: 'uf', label: 'UF', kind: 'text', half: true, maxLength: 2 },
  { name: 'cep', label: 'CEP', kind: 'text', half: true },
];

/**
 * The value is what the record holds and the label is only what is read on screen, so a label can
 * be reworded freely, while changing a value would leave stored records without a matching option.
 */
const erpType: readonly RecordField<Partial<WorkspaceConfig>>[] = [
  {
    name: 'erp_integration_type',
    label: 'Tipo de Integração',
    kind: 'choice',
    placeholder: 'Selecione o ERP...',
    options: [
      { value: 'mobilitec', label: 'Mobiletec' },
      { value: 'totvs', label: 'TOTVS' },
      { value: 'sap', label: 'SAP' },
      { value: 'custom', label: 'Customizado' },
    ],
  },
];

/**
 * Kept apart from the other lists because saving runs settledValues over just these fields. The
 * delay has two different fallbacks: 0 is declared for a field that is emptied, 30 is what appears
 * when nothing is stored.
 */
const erpSending: readonly RecordField<Partial<WorkspaceConfig>>[] = [
  {
    name: 'erp_api_url',
    label: 'URL da API do ERP',
    kind: 'text',
    placeholder: 'http://erp.empresa.com.br:8080/api/pedidos',
  },
  {
    name: 'erp_api_token',
    label: 'Token de Autenticação',
    kind: 'text',
    type: 'password',
    placeholder: 'opcional',
  },
  { name: 'erp_status_pos_envio', label: 'Status pós-envio', kind: 'text', half: true },
  { name: 'erp_envio_intervalo_min', label: 'Atraso mínimo (min)', kind: 'whole', half: true, whenEmpty: 0 },
];

/** They name themselves in a question about them. */
const fields = [
  ...company,
  ...erpType,
  ...erpSending,
  { name: 'erp_config', label: 'Configurações do ERP (JSON)' },
];

/** Shown in place of missing values, and written only when somebody chooses them. */
const shownWhenMissing = {
  erp_integration_type: 'mobilitec',
  erp_status_pos_envio: 'sent_to_erp',
  erp_envio_intervalo_min: 30,
};

/**
 * Removes null and empty text so that they cannot cover the defaults spread before them. Zero and
 * false stay: a stored delay of 0 is kept and wins over 30, while a stored null is dropped and 30
 * is shown.
 */
const withoutMissing = (stored: Partial<WorkspaceConfig>) =>
  Object.fromEntries(Object.entries(stored).filter(([, value]) => value !== null && value !== ''));

/**
 * The form is a component of its own so that its change tracking starts from a record that has
 * been handed over, not from a query still loading.
 */
export const WorkspaceCompanySettingsPanel = ({ tenantId }: { tenantId: string }) => (
  <FreshStart query={useWorkspaceConfig(tenantId)}>
    {(stored) => <SettingsForm tenantId={tenantId} stored={stored} />}
  </FreshStart>
);

function SettingsForm({ tenantId, stored }: { tenantId: string; stored: Partial<WorkspaceConfig> }) {
  // The order of the spreads matters: stored values come last and win over the defaults. Reversed,
  // a stored ERP type would be hidden by the default one.
  const { values, changes, changesOf, isChanged, change, markSaved } = useChanges<Partial<WorkspaceConfig>>({
    ...shownWhenMissing,
    ...withoutMissing(stored),
  });
  const save = useUpdateWorkspaceConfig(tenantId);
  // Shared by the three field groups, so they all read and write one set of values and the button
  // below covers both sections.
  const form = { values, onChange: change };

  // The JSON area is a controlled input: what typedErpConfig returns for a keystroke is drawn
  // again at once through shownErpConfig. The two must therefore carry half-typed JSON through
  // unchanged, or typing would be disturbed.
  return (
    <Stack gap="lg">
      <Section title="Dados da Empresa">
        <RecordFields fields={company} {...form} />
      </Section>
      <Section title="Integração ERP (Exportação)">
        <RecordFields fields={erpType} {...form} />
        <Textarea
          label="Configurações do ERP (JSON)"
          description="Parâmetros específicos do ERP em formato JSON (nomes de tabelas, offsets, mapeamentos, etc.)"
          placeholder={'{\n  "offset_numero": 0,\n  "tabela_destino": "pedidos"\n}'}
          styles={{ input: { fontFamily: 'monospace' } }}
          autosize
          minRows={5}
          maxRows={20}
          value={shownErpConfig(form.values.erp_config)}
          onChange={({ currentTarget: { value } }) => change({ erp_config: typedErpConfig(value) })}
        />
        <h3>Envio direto via API HTTP</h3>
        <RecordFields fields={erpSending} {...form} />
        <p className={parts.quiet}>
          O envio automático e os horários são configurados em /exportacao-erp → aba Agendamento.
        </p>
      </Section>
      <Button
        disabled={save.isPending || !isChanged}
        onClick={() =>
          save.mutate(changesOf(settledValues(erpSending, values), { fields }), {
            // Uses the changes as they stood in the render where the button was pressed. Anything
            // typed while the request was under way is not part of them.
            onSuccess: () => markSaved(changes),
          })
        }
      >
        {save.isPending ? 'Salvando...' : 'Salvar Configurações'}
      </Button>
    </Stack>
  );
}
