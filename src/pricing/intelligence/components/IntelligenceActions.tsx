/*
 * Shows the recommended actions under a filter by status and lets each card move its action on to
 * another status. The filter lives in the page address, from where it drives the query, the chips
 * and the text for an empty list. The refresh button starts an 'actions' run on the engine that
 * the parent hands in.
 */
import { ActionIcon } from '@mantine/core';
import { IconRefresh, IconSparkles } from '@tabler/icons-react';
import { RecommendActionCard } from '@/customers/actions/components/RecommendActionCard';
import {
  useUnifiedActions,
  useUpdateRecommendActionStatus,
} from '@/customers/actions/data/recommendedActions';
import { FilterChips } from '@/kit/fields/FilterChips';
import { GrowingList } from '@/kit/lists/GrowingList';
import { QueryState, SkeletonRows } from '@/kit/lists/QueryState';
import { Section } from '@/kit/page/Section';
import { useAddressParam } from '@/kit/page/useAddressParam';
import type { Engine } from './engine';

const options = [
  { value: 'todos', label: 'Todas' },
  { value: 'sugerida', label: 'Sugeridas' },
  { value: 'aceita', label: 'Aceitas' },
  { value: 'em_execucao', label: 'Em Execução' },
  { value: 'concluida', label: 'Concluídas' },
];

export function IntelligenceActions({ engine }: { engine: Engine }) {
  const [status, setStatus] = useAddressParam<string>('status', 'sugerida');
  // The status is also the `key` of the list below, so another filter mounts a new `GrowingList`
  // instead of carrying over how far the last one had grown.
  const actions = useUnifiedActions(status);
  // The address can hold a status that is not among the options. The raw value then stands in for
  // the label in the empty text.
  const label = options.find(({ value }) => value === status)?.label ?? status;
  // One mutation serves all cards, so while one status is being saved each card is told that it is
  // updating.
  const update = useUpdateRecommendActionStatus();
  return (
    <Section
      plain
      title="Ações Inteligentes"
      description="Problemas detectados + ações recomendadas"
      actions={
        <ActionIcon
          aria-label="Atualizar ações"
          title="Atualizar ações"
          loading={engine.isPending}
          onClick={() => {
            // Returns to the default filter before the run starts, so a filter chosen earlier does
            // not hide the suggestions.
            setStatus('sugerida');
            engine.mutate('actions');
          }}
        >
          <IconRefresh size={19} aria-hidden />
        </ActionIcon>
      }
    >
      <FilterChips label="Situação" options={options} value={status} onChange={setStatus} />
      <QueryState
        query={actions}
        loading={<SkeletonRows height={220} />}
        empty={{
          icon: IconSparkles,
          title: status === 'todos' ? 'Nenhuma ação encontrada' : `Nenhuma ação em "${label}"`,
        }}
      >
        {(list) => (
          <GrowingList
            key={status}
            items={list}
            itemKey={({ id }) => id}
            renderItem={(action) => (
              <RecommendActionCard
                action={action}
                isUpdating={update.isPending}
                onUpdateStatus={(actionId, next) => update.mutate({ actionId, status: next })}
              />
            )}
          />
        )}
      </QueryState>
    </Section>
  );
}
