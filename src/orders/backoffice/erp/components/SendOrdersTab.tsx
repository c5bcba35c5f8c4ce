import { Button, Checkbox, Textarea } from '@mantine/core';
import { IconDownload, IconEye, IconSend, IconUserUp } from '@tabler/icons-react';
import { useState } from 'react';
import type { EmpresaConfig } from '@/access/data/companySettings';
import { useExportProspeccaoErp } from '@/customers/prospects/data/prospeccoes';
import { DateField } from '@/kit/fields/DateField';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import { CopyTextButton } from '@/kit/marks/CopyTextButton';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { addDays, type DayKey, formatDate, formatTime, todayKey } from '@/shared/dates';
import { errorMessageOf } from '@/shared/errors';
import { formatMoney } from '@/shared/money';
import { notice } from '@/shared/notices';
import { saveFile } from '@/shared/saveFile';
import { joinFilled } from '@/shared/text';
import { fetchApprovedProspectIds, useSendErpExport } from '../data/erpSend';
import { loadConditionSurcharges, loadExportLines, useExportableOrders } from '../data/exportableOrders';
import { type ErpGenerator, type ExportableOrder, toErpExportOrder } from '../rules/erpOrder';
import { getErpGenerator } from '../rules/mobiletec';
import { exportStatusLabels } from '../rules/sendSettings';
import styles from './erp.module.css';

const NO_ORDERS: ExportableOrder[] = [];

/** Chooses orders for the ERP, shows what it would be sent, and sends. */
export function SendOrdersTab({ config }: { config: EmpresaConfig | null }) {
  const [start, setStart] = useState<DayKey | null>(() => addDays(todayKey(), -7));
  const [end, setEnd] = useState<DayKey | null>(() => todayKey());
  const [selected, setSelected] = useState<string[]>([]);
  const [preview, setPreview] = useState('');
  const [isBuilding, setIsBuilding] = useState(false);
  const generator = getErpGenerator(config?.erp_integration_type || 'mobilitec');
  const list = useExportableOrders(start, end);
  const orders = start && end ? (list.data ?? NO_ORDERS) : NO_ORDERS;
  const send = useSendErpExport();
  const isAll = selected.length === orders.length;

  async function showPreview() {
    setIsBuilding(true);
    try {
      const chosen = orders.filter(({ id }) => selected.includes(id));
      const built = await buildPreview(generator, chosen, selected, config?.erp_config);
      if (built) setPreview(built);
    } catch (error) {
      notice.error('Erro ao gerar payload', { description: errorMessageOf(error) });
    } finally {
      setIsBuilding(false);
    }
  }

  return (
    <div className={styles.stack}>
      <Section title="Filtros">
        <div className={styles.range}>
          <DateField label="Data Início" value={start} onChange={setStart} clearable />
          <DateField label="Data Fim" value={end} onChange={setEnd} clearable />
          <span className={styles.quiet}>{orders.length} pedido(s) encontrado(s)</span>
        </div>
      </Section>
      <Section title="Pedidos">
        <div className={styles.buttons}>
          <Button
            variant="default"
            disabled={orders.length === 0}
            onClick={() => setSelected(isAll ? [] : orders.map(({ id }) => id))}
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
            onClick={() => send.mutate(selected, { onSuccess: () => setSelected([]) })}
          >
            Enviar ao ERP ({selected.length})
          </Button>
        </div>
        {start && end ? (
          <QueryState query={list} empty={{ title: 'Nenhum pedido encontrado no período.' }}>
            {(rows) => <OrdersTable orders={rows} selected={selected} onChange={setSelected} />}
          </QueryState>
        ) : (
          <p className={styles.quiet}>Nenhum pedido encontrado no período.</p>
        )}
      </Section>
      {preview && <Preview text={preview} name={generator.name} />}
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
  const lines = await loadExportLines(selected);
  const built = orders
    .map((order) => toErpExportOrder(order, lines.get(order.id) ?? []))
    .filter(({ itens }) => itens.length > 0);
  if (built.length === 0) {
    notice.error('Nenhum item nos pedidos selecionados');
    return null;
  }
  const prAcrescimoByPair = await loadConditionSurcharges(
    built.map((order) => ({ condition: order.condicao_pagamento_codigo, table: order.tabela_preco_codigo })),
  );
  if (!generator.buildApiPayloads) {
    notice.error('Gerador atual não suporta API', {
      description: `${generator.name} não tem buildApiPayloads.`,
    });
    return null;
  }
  const options = { ...(config as Record<string, unknown> | null), prAcrescimoByPair };
  const payloads = generator.buildApiPayloads(built, options);
  notice.success(`${payloads.length} payload(s) gerado(s) para ${built.length} pedido(s)`);
  return JSON.stringify(payloads, null, 2);
}

type TableProps = {
  orders: readonly ExportableOrder[];
  selected: readonly string[];
  onChange: (selected: string[]) => void;
};

function OrdersTable({ orders, selected, onChange }: TableProps) {
  const toggle = (id: string) =>
    onChange(selected.includes(id) ? selected.filter((one) => one !== id) : [...selected, id]);
  return (
    <DataTable
      label="Pedidos para exportar"
      rows={orders}
      rowKey={({ id }) => id}
      onRowClick={({ id }) => toggle(id)}
      columns={[
        {
          key: 'escolha',
          title: '',
          width: 48,
          onPhone: 'corner',
          cell: ({ id, numero }) => (
            <Checkbox
              aria-label={`Selecionar pedido ${numero}`}
              checked={selected.includes(id)}
              onChange={() => toggle(id)}
            />
          ),
        },
        { key: 'numero', title: 'Nº', onPhone: 'title', cell: ({ numero }) => numero },
        { key: 'data', title: 'Data', cell: ({ data_pedido }) => formatDate(data_pedido) },
        {
          key: 'cliente',
          title: 'Cliente',
          cell: ({ cliente_codigo, cliente_nome }) => joinFilled([cliente_codigo, cliente_nome], ' '),
        },
        { key: 'uf', title: 'UF', cell: ({ cliente_uf }) => cliente_uf ?? '-' },
        { key: 'operacao', title: 'Operação', cell: ({ operacao_codigo }) => operacao_codigo ?? '-' },
        {
          key: 'total',
          title: 'Total',
          align: 'right',
          cell: ({ valor_total }) => formatMoney(valor_total),
        },
        {
          key: 'status',
          title: 'Status',
          cell: ({ status }) => (
            <StatusPill
              tone={status === 'approved' ? 'success' : 'warning'}
              label={exportStatusLabels[status] ?? status}
            />
          ),
        },
      ]}
    />
  );
}

function ExportProspectsButton() {
  const [isReading, setIsReading] = useState(false);
  const exportProspects = useExportProspeccaoErp();

  async function run() {
    setIsReading(true);
    try {
      const ids = await fetchApprovedProspectIds();
      if (ids.length === 0) notice.info('Nenhuma prospecção aprovada pendente de exportação');
      else exportProspects.mutate(ids);
    } catch (error) {
      notice.error('Erro ao buscar prospecções', { description: errorMessageOf(error) });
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

function fileNameNow(now = new Date()) {
  const day = todayKey(now).replaceAll('-', '');
  const seconds = String(now.getSeconds()).padStart(2, '0');
  return `exportacao_erp_${day}_${formatTime(now).replace(':', '')}${seconds}.json`;
}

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
