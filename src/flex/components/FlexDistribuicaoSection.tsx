/*
 * Lets the office choose who receives the credit of a sale, the seller alone or the seller with
 * the superiors, and in the second case set the percentages. The mode belongs to the settings held
 * by the parent and goes back through onSettingsChange, while the shares have their own query and
 * are saved by their own button. The slider form starts from the stored shares and is built anew
 * when these change.
 */
import { Alert, Badge, Button, Group, Radio, Slider, Stack, Text } from '@mantine/core';
import { useState } from 'react';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { Section } from '@/kit/page/Section';
import { toNumber } from '@/shared/toNumber';
import { useFlexDistribuicaoConfig, useSaveFlexDistribuicao } from '../data/distribution';
import type { RulesProps } from '../rules/settings';
import styles from './flex.module.css';

/**
 * The keys are also the cargo values that are saved and looked for in the stored rows; only labels
 * and descriptions can be reworded freely.
 */
const flexCargoOptions = [
  { key: 'vendedor', label: 'Vendedor', description: 'Quem gerou a venda' },
  { key: 'coordenador', label: 'Coordenador', description: 'Superior direto' },
  { key: 'gerente', label: 'Gerente', description: 'Nível gerencial' },
  { key: 'diretor', label: 'Diretor', description: 'Nível direção' },
] as const;

type Shares = Record<(typeof flexCargoOptions)[number]['key'], number>;
/**
 * Serves as the default for missing roles, as the list of known roles and as the starting point
 * after a return from VENDEDOR_100.
 */
const ALL_TO_SELLER: Shares = { vendedor: 100, coordenador: 0, gerente: 0, diretor: 0 };

const modes = [
  {
    value: 'VENDEDOR_100',
    label: '100% para o Vendedor',
    text: 'Todo o crédito FLEX gerado fica disponível apenas para o vendedor que realizou a venda',
    effect:
      'O vendedor pode usar todo o saldo FLEX que gerar em vendas futuras. Os gestores não recebem parte do crédito.',
  },
  {
    value: 'HIERARQUICA',
    label: 'Divisão Hierárquica',
    text: 'O crédito é dividido entre o vendedor e seus superiores conforme percentuais definidos',
    effect:
      'Quando um pedido gera crédito FLEX, o valor é dividido automaticamente entre o vendedor e seus superiores hierárquicos, conforme os percentuais configurados. Cada um recebe a sua parte em conta individual.',
  },
];

export function FlexDistribuicaoSection({ settings, onSettingsChange }: RulesProps) {
  const stored = useFlexDistribuicaoConfig();
  const mode = settings.flex_distribution_mode;
  /** The stored shares, as they were when all was given to the seller again. */
  const [givenUp, setGivenUp] = useState<string>();
  // Rows with a cargo outside the four roles are dropped. Kept, they would enter the sum without
  // having a slider to change them.
  const known = stored.data?.filter(({ cargo }) => Object.hasOwn(ALL_TO_SELLER, cargo)) ?? [];
  // Stored rows overwrite the defaults one by one. With no rows the result is 100, 0, 0, 0; with
  // only vendedor 70 stored it is 70, 0, 0, 0, which has to be completed before it can be saved.
  const shares: Shares = {
    ...ALL_TO_SELLER,
    ...Object.fromEntries(known.map(({ cargo, percentual }) => [cargo, toNumber(percentual)])),
  };
  // The shares as text, always in the same role order because the defaults are spread first. It
  // can therefore be compared with givenUp and used as the React key.
  const key = JSON.stringify(shares);
  return (
    <Section
      title="Distribuição do Saldo FLEX"
      description="Configure como o crédito FLEX gerado pelo vendedor será distribuído na estrutura comercial"
    >
      <Radio.Group
        label="Modelo de Distribuição"
        value={mode}
        onChange={(flex_distribution_mode) => {
          // Remembers which shares were given up. On a return to HIERARQUICA with the same shares
          // still stored, the sliders start at 100% for the seller; once other shares are stored,
          // the texts differ and those are shown.
          if (flex_distribution_mode === 'VENDEDOR_100') setGivenUp(key);
          onSettingsChange({ flex_distribution_mode });
        }}
      >
        <Stack gap="sm" mt="sm">
          {modes.map(({ value, label, text }) => (
            <Radio key={value} value={value} label={label} description={text} />
          ))}
        </Stack>
      </Radio.Group>
      {mode === 'HIERARQUICA' && (
        <QueryState query={stored}>
          {() => <ShareFields key={key} stored={givenUp === key ? ALL_TO_SELLER : shares} />}
        </QueryState>
      )}
      <Alert color="blue">{modes.find(({ value }) => value === mode)?.effect}</Alert>
    </Section>
  );
}

/**
 * Holds the sliders' unsaved positions. The stored prop is read only on mounting, so the parent
 * has to change the key to bring in new values.
 */
function ShareFields({ stored }: { stored: Shares }) {
  const [shares, setShares] = useState(stored);
  const { mutate: save, isPending } = useSaveFlexDistribuicao();
  const sum = Object.values(shares).reduce((total, share) => total + share, 0);
  // Exact comparison, so 95 and 105 both block saving. The sliders move independently, and raising
  // one means lowering another: 100, 0, 0, 0 becomes 80, 20, 0, 0 in two moves.
  const isWhole = sum === 100;
  return (
    <div>
      <Group justify="space-between">
        <strong>Percentuais por Cargo</strong>
        <Badge color={isWhole ? 'gray' : 'red'}>Total: {sum}%</Badge>
      </Group>
      {!isWhole && (
        <Text c="red" role="alert">
          A soma dos percentuais deve ser exatamente 100%
        </Text>
      )}
      {flexCargoOptions.map(({ key, label, description }) => (
        <div key={key} className={styles.share}>
          <Group justify="space-between">
            <span>{label}</span>
            <strong>{shares[key]}%</strong>
          </Group>
          <Slider
            thumbLabel={label}
            label={null}
            step={5}
            value={shares[key]}
            onChange={(share) => setShares((current) => ({ ...current, [key]: share }))}
          />
          <span className={parts.quiet}>{description}</span>
        </div>
      ))}
      <Button
        variant="default"
        disabled={!isWhole || isPending}
        onClick={() => save(flexCargoOptions.map(({ key }) => ({ cargo: key, percentual: shares[key] })))}
      >
        Salvar Percentuais
      </Button>
    </div>
  );
}
