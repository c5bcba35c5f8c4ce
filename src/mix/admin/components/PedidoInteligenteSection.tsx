/*
 * Lets an admin tune how order quantities are proposed, either by picking a preset or by editing
 * fields in four tabs. The outer component decides whether the module may be used and loads the
 * stored row; the inner one holds the draft. Presets, the radio group and the tab fields all feed
 * the same change function, so they edit one shared set of values. Nothing is written until
 * "Salvar" is pressed, and "Descartar" drops the draft. After a successful save the saved changes
 * are marked, which is what brings the draft and the stored values back together.
 */
import { Button, Radio, SimpleGrid, Stack } from '@mantine/core';
import { IconBrain, IconBulb, IconHistory, IconPackage, IconSettings } from '@tabler/icons-react';
import { useModulos } from '@/access/data/useModulos';
import { goToRefusedField } from '@/kit/fields/refusedField';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { StatusPill } from '@/kit/marks/StatusPill';
import { toneClass } from '@/kit/marks/tones';
import { AddressTabs } from '@/kit/page/AddressTabs';
import { Section } from '@/kit/page/Section';
import { RecordFields } from '@/kit/records/RecordFields';
import { useChanges } from '@/kit/records/useChanges';
import { notice } from '@/shared/notices';
import { loadedValues, type RecordField, settledValues } from '@/shared/recordForm';
import { useSaveSmartOrderConfig, useSmartOrderConfig } from '../data/smartOrderConfig';
import {
  advancedFields,
  historyFields,
  nboFields,
  type SmartOrderSettings,
  smartOrderPresets,
  stockFields,
  usualSmartOrderSettings,
} from '../rules/smartOrderSettings';
import { HelpMark } from './HelpMark';
import styles from './mixAdmin.module.css';

/** How the smart order works out what to propose. */
export function PedidoInteligenteSection() {
  // Both hooks run before the early return below, because React needs the same hooks in the same
  // order on each render, also when the module's permission changes.
  const { pedidoInteligentePermitido, loading, isUnknown } = useModulos();
  const stored = useSmartOrderConfig();
  // The refusal appears only when the answer is really known to be no. While the modules load, or
  // when their state is unknown, the page goes on to the settings, so a company that has the
  // module is not told otherwise by a slow or failed lookup.
  if (!pedidoInteligentePermitido && !loading && !isUnknown) {
    return (
      <MessageCard
        icon={IconBrain}
        title="Módulo não habilitado"
        text="O módulo Pedido Inteligente não está ativo para sua empresa. Entre em contato com o suporte para ativar."
      />
    );
  }
  // Settings is drawn only with a loaded result, so its draft has values from the first render.
  // loadedValues combines the usual settings with the row before they reach the form.
  return (
    <QueryState query={stored}>
      {(row) => <Settings stored={loadedValues(usualSmartOrderSettings, row)} />}
    </QueryState>
  );
}

/**
 * Takes complete settings, not a nullable row; the draft lives here, above the tabs, so an edit in
 * one tab is still there after switching to another.
 */
function Settings({ stored }: { stored: SmartOrderSettings }) {
  const save = useSaveSmartOrderConfig();
  // settings is what the form shows, edits included, while changes holds what has been edited.
  // isChanged drives both buttons: without edits "Descartar" is absent and "Salvar" is disabled.
  const { values: settings, changes, changesOf, isChanged, change, discard, markSaved } = useChanges(stored);

  // Receives the clicked button through currentTarget, which gives goToRefusedField a place in the
  // page to start from. It has to be called from a real event, not with made-up arguments.
  function submit({ currentTarget }: { currentTarget: Element }) {
    // A refused field ends the submit before anything is sent, so the steps below run only when
    // none was found.
    if (goToRefusedField(currentTarget)) return;
    // The history tab shows only the fields of the chosen mode, yet both modes are listed here. A
    // number typed under "pedidos" before switching to "dias" is therefore settled as well, though
    // it is no longer on the screen.
    const fields = [...historyFields('pedidos'), ...historyFields('dias'), ...stockFields];
    // Values are settled first and compared afterwards, so the mutation gets the changes of the
    // settled numbers and not of the raw input.
    save.mutate(changesOf(settledValues(fields, settings), { fields }), {
      // This closure keeps the changes from the render in which the button was clicked. An edit
      // made while the request is running is not among them, so it is not passed on as saved. On
      // failure markSaved is not called and the draft stays.
      onSuccess: () => markSaved(changes),
    });
  }

  // Draws a group of fields on the shared draft. Two of the groups depend on the draft itself: the
  // history fields follow modo_historico and the NBO fields follow nbo_habilitado, so changing
  // those values redraws the list at once.
  const tabOf = (fields: readonly RecordField<SmartOrderSettings>[]) => (
    <RecordFields fields={fields} values={settings} onChange={change} />
  );
  // Clicking a preset merges its values and its id in a single change, with the id last so that it
  // wins over a preset key among the values. The card is marked by comparing settings.preset with
  // that id, not by comparing the individual numbers. The save button also stays disabled while a
  // save is pending, which stops a second click from sending the same changes twice.
  return (
    <>
      <Section
        title={
          <span className={styles.line}>
            Pedido Inteligente
            <HelpMark
              title="O que é o Pedido Inteligente?"
              text="Propõe a quantidade ideal de cada produto a partir do histórico de compras do cliente."
              listTitle="Tipos de sugestão:"
              items={[
                ['Recorrente', 'produtos comprados regularmente'],
                ['Ruptura', 'risco de faltar no ponto de venda'],
                ['Mix Ideal', 'produtos recomendados para o perfil'],
                ['NBO', 'oportunidades de cross-sell e upsell'],
              ]}
              close="Escolha um preset (Conservador, Balanceado ou Agressivo) ou ajuste manualmente."
            />
          </span>
        }
        description="Configure o algoritmo de sugestões de reposição"
        actions={
          <>
            {isChanged && (
              <Button
                variant="default"
                onClick={() => {
                  // Only the local draft is dropped; no request is made, so the notice can follow
                  // immediately.
                  discard();
                  notice.info('Alterações descartadas');
                }}
              >
                Descartar
              </Button>
            )}
            <Button disabled={!isChanged || save.isPending} onClick={submit}>
              {save.isPending ? 'Salvando...' : 'Salvar'}
            </Button>
          </>
        }
      >
        {null}
      </Section>
      <Section title="Modo de Operação" description="Escolha um preset ou configure manualmente">
        <SimpleGrid cols={{ base: 1, sm: 3 }} spacing="sm">
          {smartOrderPresets.map(({ id, label, description, tone, values }) => (
            <button
              key={id}
              type="button"
              className={`${styles.preset} ${toneClass(tone)}`}
              aria-pressed={settings.preset === id}
              onClick={() => change({ ...values, preset: id })}
            >
              <span className={styles.line}>
                <i className={styles.dot} />
                <strong>{label}</strong>
                {settings.preset === id && <StatusPill tone="success" label="Ativo" size="sm" />}
              </span>
              <span className={styles.under}>{description}</span>
            </button>
          ))}
        </SimpleGrid>
      </Section>
      <AddressTabs
        label="Configurações do Pedido Inteligente"
        tabs={[
          {
            id: 'historico',
            label: 'Histórico',
            icon: IconHistory,
            content: (
              <Section
                title="Análise de Histórico"
                description="Defina como o sistema analisa o histórico de compras"
              >
                <Radio.Group
                  label="Modo de Análise"
                  value={settings.modo_historico}
                  onChange={(modo_historico) => change({ modo_historico })}
                >
                  <Stack gap="sm" my="sm">
                    <Radio value="pedidos" label="Por número de pedidos" />
                    <Radio value="dias" label="Por período (dias)" />
                  </Stack>
                </Radio.Group>
                {tabOf(historyFields(settings.modo_historico))}
              </Section>
            ),
          },
          {
            id: 'estoque',
            label: 'Estoque',
            icon: IconPackage,
            content: (
              <Section
                title="Configurações de Estoque"
                description="Defina parâmetros de segurança e reposição"
              >
                {tabOf(stockFields)}
              </Section>
            ),
          },
          {
            id: 'nbo',
            label: 'NBO',
            icon: IconBulb,
            content: (
              <Section title="Next Best Offer (NBO)" description="Configure sugestões de venda adicional">
                {tabOf(nboFields(settings.nbo_habilitado))}
              </Section>
            ),
          },
          {
            id: 'avancado',
            label: 'Avançado',
            icon: IconSettings,
            content: (
              <Section title="Configurações Avançadas" description="Opções adicionais do módulo">
                {tabOf(advancedFields)}
              </Section>
            ),
          },
        ]}
      />
    </>
  );
}
