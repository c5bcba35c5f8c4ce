/*
 * Shows approval requests by status and lets the user approve one from its row or open it in a
 * dialog. The chosen view and the search text come from address hooks, whereas the opened request
 * is local state. All requests come from one query: the tiles count them by status, and the table
 * shows those of the current view that match the search. Approving runs a mutation directly;
 * rejecting opens the same dialog as the details.
 */
import { ActionIcon, Badge, Group } from '@mantine/core';
import { IconCheck, IconCircleCheck, IconClock, IconEye, IconX } from '@tabler/icons-react';
import { useState } from 'react';
import { SearchField } from '@/kit/fields/SearchField';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { formatDateTime } from '@/shared/dates';
import { matchesSearch } from '@/shared/text';
import { type PricingAprovacao, useApprovePricingAprovacao, usePricingAprovacoes } from '../data/approvals';
import { AprovacaoDetailsDialog } from './AprovacaoDetailsDialog';
import { requestTone } from './approvalTones';
import styles from './pricing.module.css';

/**
 * The order here is the order of the tiles, and the first entry is also the fallback view. Because
 * of the constant assertion, the ids and statuses keep their literal types. A request with a
 * status not listed here would be counted in no tile and shown in no view.
 */
const views = [
  { id: 'pendentes', label: 'Pendentes', status: 'PENDENTE', title: 'Aprovações Pendentes', icon: IconClock },
  {
    id: 'aprovados',
    label: 'Aprovados',
    status: 'APROVADO',
    title: 'Aprovações Concluídas',
    icon: IconCircleCheck,
  },
  {
    id: 'rejeitados',
    label: 'Rejeitados',
    status: 'REJEITADO',
    title: 'Solicitações Rejeitadas',
    icon: IconX,
  },
] as const;

export function PricingAprovacoesTab() {
  // The view is kept as a plain string because an address can hold any text, not just the ids
  // listed above.
  const [viewId, setViewId] = useAddressParam<string>('situacao', 'pendentes');
  const [text, setText] = useAddressSearch();
  // Holds the request itself and doubles as the dialog's open flag: null means closed. A row
  // click, the details button and the reject button all set it.
  const [open, setOpen] = useState<PricingAprovacao | null>(null);
  const requests = usePricingAprovacoes();
  // One mutation serves all rows, so its pending state is shared: while one approval runs, the
  // approve buttons of the other rows are disabled too.
  const approve = useApprovePricingAprovacao();
  // An id that matches no view falls back to the pending requests, so the page has a title and a
  // filter whatever the address says.
  const view = views.find(({ id }) => id === viewId) ?? views[0];
  // Used both for the test of emptiness and for the rows, so the two can't disagree. An empty view
  // therefore gives the empty message even when other statuses have requests.
  const inView = (all: PricingAprovacao[]) =>
    all.filter(
      ({ status, tipo, referencia_tipo }) =>
        status === view.status && matchesSearch([tipo, referencia_tipo], text),
    );
  // The tiles count the full list and ignore the search: with four pending requests and a search
  // that matches one, the tile says 4 and the table has one row. A count of 0 is shown as 0, since
  // only a missing list falls through to the dash for a failed read or the dots while loading.
  return (
    <div className={styles.stack}>
      <KpiGrid>
        {views.map(({ id, label, status, icon }) => (
          <KpiTile
            key={id}
            title={label}
            icon={icon}
            tone={id === view.id ? 'accent' : undefined}
            value={
              requests.data?.filter((request) => request.status === status).length ??
              (requests.isError ? '—' : '…')
            }
            onClick={() => setViewId(id)}
          />
        ))}
      </KpiGrid>
      <Section plain title={view.title}>
        <SearchField value={text} onChange={setText} placeholder="Buscar aprovações..." />
        <QueryState
          query={requests}
          isEmpty={(all) => inView(all).length === 0}
          empty={{ title: 'Nenhuma aprovação encontrada' }}
        >
          {(all) => (
            <DataTable
              label={view.title}
              rows={inView(all)}
              rowKey={({ id }) => id}
              onRowClick={setOpen}
              columns={[
                {
                  key: 'referencia',
                  title: 'Referência',
                  isMain: true,
                  onPhone: 'title',
                  cell: ({ referencia_tipo }) => referencia_tipo,
                },
                {
                  key: 'tipo',
                  title: 'Tipo',
                  cell: ({ tipo }) => (
                    <Badge variant="outline" color="gray">
                      {tipo}
                    </Badge>
                  ),
                },
                {
                  key: 'solicitado',
                  title: 'Solicitado em',
                  cell: ({ solicitado_em }) => formatDateTime(solicitado_em),
                },
                {
                  key: 'justificativa',
                  title: 'Justificativa',
                  // Only a null or undefined justification becomes a dash; an empty string is
                  // shown as it is.
                  cell: ({ justificativa }) => justificativa ?? '-',
                },
                {
                  key: 'status',
                  title: 'Status',
                  cell: ({ status }) => <StatusPill tone={requestTone(status)} label={status} />,
                },
                {
                  key: 'acoes',
                  title: 'Ações',
                  align: 'right',
                  onPhone: 'corner',
                  // Approving sends just the id, without a further question. Rejecting changes
                  // nothing by itself and leads to the dialog instead. Both buttons exist only for
                  // pending requests, so a decided one offers its details alone.
                  cell: (request) => (
                    <Group gap={0} justify="flex-end" wrap="nowrap">
                      <ActionIcon
                        aria-label={`Detalhes de ${request.referencia_tipo}`}
                        title="Detalhes"
                        onClick={() => setOpen(request)}
                      >
                        <IconEye size={19} aria-hidden />
                      </ActionIcon>
                      {request.status === 'PENDENTE' && (
                        <>
                          <ActionIcon
                            aria-label={`Aprovar ${request.referencia_tipo}`}
                            title="Aprovar"
                            disabled={approve.isPending}
                            onClick={() => approve.mutate({ aprovacao_id: request.id })}
                          >
                            <IconCheck size={19} aria-hidden />
                          </ActionIcon>
                          <ActionIcon
                            aria-label={`Rejeitar ${request.referencia_tipo}`}
                            title="Rejeitar"
                            onClick={() => setOpen(request)}
                          >
                            <IconX size={19} aria-hidden />
                          </ActionIcon>
                        </>
                      )}
                    </Group>
                  ),
                },
              ]}
            />
          )}
        </QueryState>
      </Section>
      <AprovacaoDetailsDialog request={open} onClose={() => setOpen(null)} />
    </div>
  );
}
