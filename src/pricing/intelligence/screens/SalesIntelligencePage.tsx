import { Button, Skeleton } from '@mantine/core';
import {
  IconHelp,
  IconLayoutDashboard,
  IconRefresh,
  IconSparkles,
  IconTargetArrow,
  IconUsersGroup,
} from '@tabler/icons-react';
import { AdminHint } from '@/access/components/AdminHint';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { AddressTabs } from '@/kit/page/AddressTabs';
import { formatMonthAndYear } from '@/shared/dates';
import { AppPage } from '@/shell/components/AppPage';
import { IntelligenceActions } from '../components/IntelligenceActions';
import { IntelligenceClusters } from '../components/IntelligenceClusters';
import { IntelligenceDashboard } from '../components/IntelligenceDashboard';
import { SalesIntelligenceDocs } from '../components/SalesIntelligenceDocs';
import { useIntelligenceConfig, useRunIntelligenceEngine } from '../data/intelligence';

const monthOf = (date: Date) => formatMonthAndYear(date);

/** What the analyses found in the company's sales, with something to do about each finding. */
export function SalesIntelligencePage() {
  const config = useIntelligenceConfig();
  const engine = useRunIntelligenceEngine();
  const isOn = config.data?.modulo_ativo;
  return (
    <AppPage
      title="Sales Intelligence"
      subtitle={isOn ? monthOf(new Date()) : undefined}
      back="/"
      actions={
        isOn && (
          <Button
            variant="default"
            leftSection={<IconRefresh size={18} aria-hidden />}
            loading={engine.isPending}
            onClick={() => engine.mutate('snapshot')}
          >
            Atualizar
          </Button>
        )
      }
    >
      <QueryState query={config} loading={<Skeleton height={400} radius="md" />}>
        {() =>
          isOn ? (
            <AddressTabs
              label="Sales Intelligence"
              tabs={[
                {
                  id: 'dashboard',
                  label: 'Dashboard',
                  icon: IconLayoutDashboard,
                  content: <IntelligenceDashboard engine={engine} />,
                },
                {
                  id: 'acoes',
                  label: 'Ações',
                  icon: IconTargetArrow,
                  content: <IntelligenceActions engine={engine} />,
                },
                {
                  id: 'clusters',
                  label: 'Clusters',
                  icon: IconUsersGroup,
                  content: <IntelligenceClusters engine={engine} />,
                },
                { id: 'ajuda', label: 'Ajuda', icon: IconHelp, content: <SalesIntelligenceDocs /> },
              ]}
            />
          ) : (
            <MessageCard
              icon={IconSparkles}
              tone="neutral"
              title="Sales Intelligence"
              text={
                <>
                  O módulo de inteligência comercial não está ativo.{' '}
                  <AdminHint
                    ask="Entre em contato com o administrador para ativar este recurso."
                    deed="Ativar o Sales Intelligence"
                    to="/admin?section=sales-intelligence"
                  />
                </>
              }
            />
          )
        }
      </QueryState>
    </AppPage>
  );
}
