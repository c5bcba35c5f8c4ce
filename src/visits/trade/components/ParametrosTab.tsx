import { Button, Stack, Switch } from '@mantine/core';
import { useState } from 'react';
import { DecimalField } from '@/kit/fields/DecimalField';
import { goToRefusedField } from '@/kit/fields/refusedField';
import { QueryState } from '@/kit/lists/QueryState';
import { Section } from '@/kit/page/Section';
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
  const [fields, setFields] = useState<Omit<TradeConfig, 'tenant_id'>>(() => {
    const { tenant_id: _, ...known } = { tenant_id: '', ...usual, ...stored };
    return known;
  });
  const toggle = (name: 'valida_gps_checkin' | 'obriga_2_fotos' | 'obriga_atividade', label: string) => (
    <Switch
      label={label}
      checked={fields[name] ?? usual[name]}
      onChange={({ currentTarget }) => setFields({ ...fields, [name]: currentTarget.checked })}
    />
  );
  const count = (name: 'distancia_gps_max_m' | 'meses_historico_ruptura', label: string, max: number) => (
    <DecimalField
      label={label}
      maxDigits={0}
      min={0}
      max={max}
      value={fields[name]}
      onChange={(value) => setFields({ ...fields, [name]: value ?? 0 })}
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
        onClick={({ currentTarget }) => goToRefusedField(currentTarget) || save.mutate(fields)}
      >
        Salvar
      </Button>
    </Stack>
  );
}
