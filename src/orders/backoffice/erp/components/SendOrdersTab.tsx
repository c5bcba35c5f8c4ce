/*
 * Lets the user choose orders of a period, look at the JSON the ERP would get, and send them.
 * Period, selection and preview live in a draft owned by the parent and are changed in parts
 * through `change`; only the busy state is local. The preview is built here from the order lines,
 * the surcharges and a generator chosen by the company's settings, whereas sending passes on
 * nothing but the selected ids. A separate button exports approved prospects and has no bearing on
 * the selection.
 */
import { Button, Textarea } from '@mantine/core';
import { IconDownload, IconEye, IconSend, IconUserUp } from '@tabler/icons-react';
import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { EmpresaConfig } from '@/access/data/companySettings';
import { useExportProspeccaoErp } from '@/customers/prospects/data/prospeccoes';
import { DateField } from '@/kit/fields/DateField';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { CopyTextButton } from '@/kit/marks/CopyTextButton';
import { Section } from '@/kit/page/Section';
import { addDays, type DayKey, formatTime, todayKey } from '@/shared/dates';
import { explainFailure } from '@/shared/errors';
import { notice } from '@/shared/notices';
import { saveFile } from '@/shared/saveFile';
import { NextStep } from '@/shell/components/NextStep';
import { fetchApprovedProspectIds, fetchErpConfig, useSendErpExport } from '../data/erpSend';
import { loadConditionSurcharges, loadExportLines, useExportableOrders } from '../data/exportableOrders';
import { type ErpGenerator, type ExportableOrder, toErpExportOrder } from '../rules/erpOrder';
import { getErpGenerator } from '../rules/mobiletec';
import { ExportableOrdersTable } from './ExportableOrdersTable';
import styles from './erp.module.css';

/** The page keeps it, so that a look at another tab loses none of it. */
export type SendDraft = { start: DayKey | null; end: DayKey | null; selected: string[]; preview: string };

/**
 * Starts seven days back and ends today: on the 15th it runs from the 8th to the 15th. It is a
 * function so that each new draft reckons from the current day.
 */
export const newSendDraft = (): SendDraft => ({
  start: addDays(todayKey(), -7),
  end: todayKey(),
  selected: [],
  preview: '',
});

type Props = {
  config: EmpresaConfig | null;
  draft: SendDraft;
  change: (changes: Partial<SendDraft>) => void;
};

/**
 * One shared array, so that the orders keep the same identity from render to render while there
 * are none.
 */
const NO_ORDERS: ExportableOrder[] = [];

/** Chooses orders for the ERP, shows what it would be sent, and sends. */
export function SendOrdersTab({ config, draft, change }: Props) {
  const { start, end, selected, preview } = draft;
  const [isBuilding, setIsBuilding] = useState(false);
  const previewBox = useRef<HTMLDivElement>(null);
  const generator = getErpGenerator(config?.erp_integration_type || 'mobilitec');
  const list = useExportableOrders(start, end);
  // With either date cleared no orders count as found, whatever the query may still hold.
  const orders = start && end ? (list.data ?? NO_ORDERS) : NO_ORDERS;
  const send = useSendErpExport();
  // Also true with no orders and none selected, which is why the button's label checks for orders
  // as well.
  const isAll = selected.length === orders.length;

  async function showPreview() {
    setIsBuilding(true);
    try {
      const chosen = orders.filter(({ id }) => selected.includes(id));
      // The settings are fetched anew for each preview, while the generator comes from the
      // `config` passed in.
      const built = await buildPreview(generator, chosen, selected, await fetchErpConfig());
      // The reason has already been shown to the user, and an earlier preview stays as it is.
      if (!built) return;
      // Renders at once, so that the box already has its content and height when the page scrolls
      // to it. An ordinary update could come after the scrolling, which would then aim at an empty
      // box.
      flushSync(() => change({ preview: built }));
      // It stands below the orders, out of sight.
      previewBox.current?.scrollIntoView({ behavior: 'smooth' });
    } catch (error) {
      notice.error('Erro ao gerar payload', { description: explainFailure(error) });
    } finally {
      // Runs after the early return too, so the button never stays in its loading state.
      setIsBuilding(false);
    }
  }

  async function sendSelected() {
    // A failure has been told, and the selection stays for another try.
    const reply = await send.mutateAsync(selected).catch(() => null);
    // A caught failure gives null, so the selection is emptied only after an answer from the
    // server.
    if (reply) change({ selected: [] });
  }

  return (
    <div className={styles.stack}>
      <Section title="Filtros">
        <div className={styles.range}>
          <DateField label="Data Início" value={start} onChange={(day) => change({ start: day })} clearable />
          <DateField label="Data Fim" value={end} onChange={(day) => change({ end: day })} clearable />
          {(list.data || !start || !end) && (
            <span className={parts.quiet}>{orders.length} pedido(s) encontrado(s)</span>
          )}
        </div>
      </Section>
      <Section title="Pedidos">
        <div className={styles.buttons}>
          <Button
            variant="default"
            disabled={orders.length === 0}
            onClick={() => change({ selected: isAll ? [] : orders.map(({ id }) => id) })}
          >
            {isAll && orders.length > 0 ? 'Desmarcar Todos' : 'Selecionar Todos'}
          </Button>
          <Button
            variant="default"
            leftSection={<IconEye size={18} aria-hidden />}
            disabled={selected.length === 0}
            loading={isBuilding}
            onClick={showPreview}
          >
            Pré-visualizar ({selected.length})
          </Button>
          <ExportProspectsButton />
          <Button
            leftSection={<IconSend size={18} aria-hidden />}
            disabled={selected.length === 0}
            loading={send.isPending}
            onClick={sendSelected}
          >
            Enviar ao ERP ({selected.length})
          </Button>
        </div>
        {start && end ? (
          <QueryState
            query={list}
            empty={{ title: 'Nenhum pedido encontrado no período.', text: <NextStep /> }}
          >
            {(rows) => (
              <ExportableOrdersTable
                orders={rows}
                selected={selected}
                onChange={(next) => change({ selected: next })}
              />
            )}
          </QueryState>
        ) : (
          <p className={parts.quiet}>Nenhum pedido encontrado no período.</p>
        )}
      </Section>
      <div ref={previewBox} className={styles.preview}>
        {preview && <Preview text={preview} name={generator.name} />}
      </div>
    </div>
  );
}

/** Gives no text when there is nothing to show, and tells why. */
async function buildPreview(
  generator: ErpGenerator,
  orders: readonly ExportableOrder[],
  selected: readonly string[],
  config: unknown,
): Promise<string | null> {
  // Lines are loaded in one call for all selected ids and then looked up by order. An order
  // without lines gets an empty list and drops out below, so one empty order does not stop the
  // others.
  const lines = await loadExportLines(selected);
  const built = orders
    .map((order) => toErpExportOrder(order, lines.get(order.id) ?? []))
    .filter(({ itens }) => itens.length > 0);
  if (built.length === 0) {
    notice.error('Nenhum item nos pedidos selecionados');
    return null;
  }
  // Asks for each pair of payment condition and price table, and only for the orders that are
  // left.
  const prAcrescimoByPair = await loadConditionSurcharges(
    built.map((order) => ({ condition: order.condicao_pagamento_codigo, table: order.tabela_preco_codigo })),
  );
  // The method is optional in a generator, so its presence has to be checked before the call.
  if (!generator.buildApiPayloads) {
    notice.error('Gerador atual não suporta API', {
      description: `${generator.name} não tem buildApiPayloads.`,
    });
    return null;
  }
  // The surcharges come last and win over a setting of the same name. Spreading null adds nothing,
  // so missing settings do no harm.
  const options = { ...(config as Record<string, unknown> | null), prAcrescimoByPair };
  const payloads = generator.buildApiPayloads(built, options);
  // The two counts are told separately, as a generator need not make exactly one payload for each
  // order.
  notice.success(`${payloads.length} payload(s) gerado(s) para ${built.length} pedido(s)`);
  return JSON.stringify(payloads, null, 2);
}

function ExportProspectsButton() {
  // Covers reading the ids; the mutation's own pending state covers the export. The button shows
  // loading for either.
  const [isReading, setIsReading] = useState(false);
  const exportProspects = useExportProspeccaoErp();

  async function run() {
    setIsReading(true);
    try {
      const ids = await fetchApprovedProspectIds();
      // Nothing is sent for an empty list; the user is told that none are waiting.
      if (ids.length === 0) notice.info('Nenhuma prospecção aprovada pendente de exportação');
      else exportProspects.mutate(ids);
    } catch (error) {
      notice.error('Erro ao buscar prospecções', { description: explainFailure(error) });
    } finally {
      setIsReading(false);
    }
  }

  return (
    <Button
      variant="default"
      leftSection={<IconUserUp size={18} aria-hidden />}
      loading={isReading || exportProspects.isPending}
      onClick={run}
    >
      Exportar prospecções aprovadas
    </Button>
  );
}

/**
 * Day, hours, minutes and seconds without separators: at 14:07:09 the name ends in "140709.json".
 * The seconds keep two downloads within one minute apart.
 */
function fileNameNow(now = new Date()) {
  const day = todayKey(now).replaceAll('-', '');
  const seconds = String(now.getSeconds()).padStart(2, '0');
  return `exportacao_erp_${day}_${formatTime(now).replace(':', '')}${seconds}.json`;
}

/**
 * The text shown, copied and downloaded is the same string, and it cannot be edited here.
 */
const Preview = ({ text, name }: { text: string; name: string }) => (
  <Section
    title={`Pré-visualização JSON (${name})`}
    actions={
      <div className={styles.buttons}>
        <CopyTextButton text={text} withText size="sm" success="Conteúdo copiado!" />
        <Button
          variant="default"
          size="sm"
          leftSection={<IconDownload size={18} aria-hidden />}
          onClick={() => void saveFile(new Blob([text], { type: 'application/json' }), fileNameNow())}
        >
          Download .json
        </Button>
      </div>
    }
  >
    <Textarea
      aria-label="Pré-visualização JSON"
      readOnly
      rows={20}
      value={text}
      classNames={{ input: styles.code }}
    />
  </Section>
);
