/*
 * Lets a company edit its FLEX rules and save them together. The stored rules feed a draft held by
 * useChanges; each control passes a small patch with its own field up through onSettingsChange,
 * and the draft comes back down as settings. Nothing is stored until the save button is pressed.
 * With the module switched off, the other groups of rules are hidden, but their values stay in the
 * draft as they were.
 */
import { Alert, Badge, Button, Checkbox, Group, Slider, Stack, Text } from '@mantine/core';
import { IconDeviceFloppy, IconInfoCircle } from '@tabler/icons-react';
import { useFlexSettings, useSaveFlexSettings } from '@/catalog/flex/data/flex';
import { QueryState } from '@/kit/lists/QueryState';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { Section } from '@/kit/page/Section';
import { useChanges } from '@/kit/records/useChanges';
import { formatPercent } from '@/shared/numbers';
import { flexRulesOf, type RulesProps, whoGivesCredit } from '../rules/settings';
import { FlexDistribuicaoSection } from './FlexDistribuicaoSection';
import { FlexHelpDialog } from './FlexHelpDialog';
import { FlexViradaTransferenciasSection } from './FlexViradaTransferenciasSection';
import { SwitchRow } from './SwitchRow';

/** The company's rules for the discount budget. */
export function FlexSettingsSection() {
  const stored = useFlexSettings({ isEdited: true });
  const { mutateAsync: save, isPending } = useSaveFlexSettings();
  // The hook needs rules to start from even before the query has answered, so a missing result is
  // passed as null. What comes out then is a mere placeholder, which is why it is held back below
  // until the stored data is known.
  const { values, changes, changesOf, change, markSaved } = useChanges(flexRulesOf(stored.data ?? null));

  // Without the stored rules nothing can be saved: it would put the usual ones in their place.
  const settings = stored.data === undefined ? undefined : values;
  // Three cases meet here. While the data is undefined the button is disabled, so this can't run.
  // When it is null the company has no stored rules yet, and the full set is sent. Otherwise the
  // changed rules go alone: if one person moves the margin while another flips the carryover,
  // neither overwrites the other. After success, the changes as they stood at the click are marked
  // as saved, so later edits aren't counted among them. A failure is swallowed at this point and
  // marks nothing, leaving the edits ready for another try.
  const submit = () =>
    // Somebody else may be changing other rules at the same time.
    save(stored.data ? changesOf() : values).then(
      () => markSaved(changes),
      () => {},
    );
  // The query is passed on with its data replaced by the draft, so QueryState still handles
  // loading and errors while the controls show unsaved edits.
  return (
    <>
      <Section
        title={
          <Group gap={4} component="span" wrap="nowrap">
            FLEX – Conta Corrente Comercial <FlexHelpDialog />
          </Group>
        }
        description="Configure as regras de crédito e débito comercial por cliente"
        actions={
          <Button
            leftSection={<IconDeviceFloppy size={18} aria-hidden />}
            disabled={!settings || isPending}
            onClick={submit}
          >
            {isPending ? 'Salvando...' : 'Salvar Configurações'}
          </Button>
        }
      >
        <Alert color="blue" title="Como funciona o FLEX" icon={<IconInfoCircle size={18} aria-hidden />}>
          O FLEX gera crédito quando o cliente paga acima do preço base e permite débito quando ele paga
          abaixo, dentro da margem configurada. Os créditos só passam a valer após o faturamento do pedido.{' '}
          {whoGivesCredit}.
        </Alert>
      </Section>
      <QueryState query={{ ...stored, data: settings }}>
        {(rules) => <Rules settings={rules} onSettingsChange={change} />}
      </QueryState>
    </>
  );
}

/**
 * Each handler names its parameter after the rule, so the shorthand object is already the patch to
 * send, and renaming a parameter would change which rule is set. The summary follows the draft at
 * once: with a margin of 2 the debit text gains " - " and the percentage, and with 0 it stops at
 * the base price.
 */
const Rules = ({ settings, onSettingsChange }: RulesProps) => (
  <>
    <Section>
      <SwitchRow
        label="Módulo FLEX"
        description="Ativar conta corrente comercial"
        checked={settings.flex_enabled}
        onChange={(flex_enabled) => onSettingsChange({ flex_enabled })}
      />
    </Section>
    {settings.flex_enabled && (
      <>
        <Margin settings={settings} onSettingsChange={onSettingsChange} />
        <Section
          title="Regras de Saldo"
          description="Configure o comportamento quando o saldo for insuficiente"
        >
          <SwitchRow
            label="Permitir saldo negativo"
            description={
              settings.flex_allow_negative_balance
                ? 'Clientes podem ficar com saldo FLEX negativo'
                : 'Pedidos são bloqueados se não houver saldo suficiente'
            }
            checked={settings.flex_allow_negative_balance}
            onChange={(flex_allow_negative_balance) => onSettingsChange({ flex_allow_negative_balance })}
          />
          {!settings.flex_allow_negative_balance && (
            <Alert color="yellow">
              Com esta opção desativada, o vendedor não poderá finalizar pedidos que consumam mais FLEX do que
              o saldo disponível do cliente.
            </Alert>
          )}
        </Section>
        <Exclusions settings={settings} onSettingsChange={onSettingsChange} />
        <Section title="Resumo das Regras">
          <KpiGrid>
            <KpiTile
              title="Gera FLEX (Crédito)"
              tone="success"
              value=""
              subtitle="Quando o preço praticado for MAIOR que o preço base, após o faturamento do pedido"
            />
            <KpiTile
              title="Consome FLEX (Débito)"
              tone="danger"
              value=""
              subtitle={`Quando o preço praticado for menor que o preço base${
                settings.flex_margin_percent > 0 ? ` - ${formatPercent(settings.flex_margin_percent)}` : ''
              }`}
            />
          </KpiGrid>
        </Section>
        <FlexDistribuicaoSection settings={settings} onSettingsChange={onSettingsChange} />
        <FlexViradaTransferenciasSection settings={settings} onSettingsChange={onSettingsChange} />
      </>
    )}
  </>
);

/**
 * The slider keeps the margin between 0 and 20 in steps of 0.5. A margin of 2.5 on a base price of
 * R$ 100 tolerates sales down to R$ 97.50. Zero gets its own wording, because then there is no
 * tolerated discount to speak of.
 */
const Margin = ({ settings: { flex_margin_percent: margin }, onSettingsChange }: RulesProps) => (
  <Section title="Margem de Tolerância" description="Percentual abaixo do preço base que não consome FLEX">
    <Group justify="space-between">
      <strong>Margem: {margin}%</strong>
      <Badge color="gray">
        {margin === 0 ? 'Qualquer desconto consome FLEX' : `Até ${margin}% de desconto é tolerado`}
      </Badge>
    </Group>
    <Slider
      thumbLabel="Margem de tolerância"
      min={0}
      max={20}
      step={0.5}
      label={null}
      value={margin}
      onChange={(flex_margin_percent) => onSettingsChange({ flex_margin_percent })}
    />
    <Text c="dimmed" fz="sm">
      Exemplo: Se a margem é 2% e o preço base é R$ 100, descontos até R$ 98 não consomem FLEX.
    </Text>
  </Section>
);

/**
 * The ids are what goes into flex_policy_types_excluded, so they must match the values already
 * stored, whereas labels and descriptions are free to change. An id that is also listed in
 * ALWAYS_EXCLUDED gets a ticked checkbox that can't be cleared.
 */
const flexPolicyTypeOptions = [
  { id: 'COMBO', label: 'Combos Fixos', description: 'Combos com preços pré-definidos: sempre fora do FLEX' },
  { id: 'MIX', label: 'Combos Mix', description: 'Combos de grupo/promocionais: sempre fora do FLEX' },
  { id: 'ESCALONADO', label: '% Política de Desconto', description: 'Descontos escalonados por volume' },
];

/** Their prices are the company's own: no salesperson earns or spends by them. */
const ALWAYS_EXCLUDED = ['COMBO', 'MIX'];

/**
 * The fixed types are merged into the shown selection even if the stored list lacks them, and the
 * Set removes doubles: a stored COMBO and ESCALONADO become COMBO, MIX, ESCALONADO. Clearing the
 * last one then sends COMBO and MIX, so the fixed types enter the draft with the first change of a
 * checkbox. Merely looking at the section changes nothing.
 */
const Exclusions = ({ settings, onSettingsChange }: RulesProps) => (
  <Section
    title="Exclusões por Política Comercial"
    description="Itens com políticas comerciais são excluídos do cálculo FLEX"
  >
    <SwitchRow
      label="Excluir itens com política comercial"
      description="Combos, promoções e descontos escalonados não afetam o FLEX"
      checked={settings.flex_exclude_items_with_commercial_policy}
      onChange={(flex_exclude_items_with_commercial_policy) =>
        onSettingsChange({ flex_exclude_items_with_commercial_policy })
      }
    />
    {settings.flex_exclude_items_with_commercial_policy && (
      <Checkbox.Group
        label="Selecione quais tipos de política excluir:"
        value={[...new Set([...ALWAYS_EXCLUDED, ...settings.flex_policy_types_excluded])]}
        onChange={(flex_policy_types_excluded) => onSettingsChange({ flex_policy_types_excluded })}
      >
        <Stack gap="sm" mt="sm">
          {flexPolicyTypeOptions.map(({ id, label, description }) => (
            <Checkbox
              key={id}
              value={id}
              label={label}
              description={description}
              disabled={ALWAYS_EXCLUDED.includes(id)}
            />
          ))}
        </Stack>
      </Checkbox.Group>
    )}
  </Section>
);
