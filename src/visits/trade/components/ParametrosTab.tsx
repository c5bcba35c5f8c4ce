/*
 * Edits the rules that trade visits are held to. The query delivers the stored configuration or
 * null, and the form lays it over the usual values and tracks edits through useChanges. Saving
 * sends everything the first time and only the edits after that.
 */
import { Button, Stack, Switch } from '@mantine/core';
import { DecimalField } from '@/kit/fields/DecimalField';
import { goToRefusedField } from '@/kit/fields/refusedField';
import { QueryState } from '@/kit/lists/QueryState';
import { Section } from '@/kit/page/Section';
import { useChanges } from '@/kit/records/useChanges';
import { useSaveTradeConfig, useTradeConfig } from '../data/tradeConfig';
import type { TradeConfig } from '../rules/blocks';

const usual = {
  valida_gps_checkin: false,
  distancia_gps_max_m: 100,
  obriga_2_fotos: true,
  obriga_atividade: true,
  meses_historico_ruptura: 6,
} satisfies Omit<TradeConfig, 'tenant_id'>;

export function ParametrosTab() {
  const config = useTradeConfig();
  return (
    <Section title="Regras de execução">
      <QueryState query={config}>{(stored) => <RulesForm stored={stored} />}</QueryState>
    </Section>
  );
}

function RulesForm({ stored }: { stored: TradeConfig | null }) {
  const save = useSaveTradeConfig();
  // Spreading null adds nothing, so without a stored configuration the form starts from the usual
  // values alone. Stored values come last and win, even where one is null.
  const {
    values: fields,
    changes,
    changesOf,
    change,
    markSaved,
  } = useChanges<Omit<TradeConfig, 'tenant_id'>>({ ...usual, ...stored });
  // A stored null has replaced the usual value in the spread above, so the fallback is repeated
  // here to give the switch a definite state.
  const toggle = (name: 'valida_gps_checkin' | 'obriga_2_fotos' | 'obriga_atividade', label: string) => (
    <Switch
      label={label}
      checked={fields[name] ?? usual[name]}
      onChange={({ currentTarget }) => change({ [name]: currentTarget.checked })}
    />
  );
  // An emptied field is recorded as 0, not as null.
  const count = (name: 'distancia_gps_max_m' | 'meses_historico_ruptura', label: string, max: number) => (
    <DecimalField
      label={label}
      maxDigits={0}
      min={0}
      max={max}
      value={fields[name]}
      onChange={(value) => change({ [name]: value ?? 0 })}
    />
  );
  return (
    <Stack gap="md">
      {toggle('valida_gps_checkin', 'Validar GPS no check-in')}
      {count('distancia_gps_max_m', 'Distância máxima (metros)', 100_000)}
      {toggle('obriga_2_fotos', 'Obrigar 2 fotos por bloco')}
      {toggle('obriga_atividade', 'Atividade obrigatória')}
      {count('meses_historico_ruptura', 'Meses de histórico (ruptura)', 120)}
      <Button
        loading={save.isPending}
        onClick={({ currentTarget }) => {
          // Stops before saving when a field is refused.
          if (goToRefusedField(currentTarget)) return;
          // The first save sends all fields, so that untouched defaults are stored too. On success
          // markSaved receives the changes as they were at the click; edits made while the request
          // was running are not among them.
          save.mutate(stored ? changesOf() : fields, { onSuccess: () => markSaved(changes) });
        }}
      >
        Salvar
      </Button>
    </Stack>
  );
}
