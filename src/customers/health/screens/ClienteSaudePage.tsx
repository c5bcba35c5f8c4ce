/*
 * Draws the page that reports how one customer is doing, taking the customer's id from the
 * address. A single query result decides what stands on the page: placeholders during loading, a
 * message with a way back and a retry when no usable report came, or else the report itself. The
 * message and the report share the same way back.
 */
import { Button, Skeleton } from '@mantine/core';
import { IconAlertTriangle } from '@tabler/icons-react';
import { useNavigate, useParams } from 'react-router';
import { MessageCard } from '@/kit/lists/MessageCard';
import { useTold } from '@/kit/lists/toldFailures';
import { KpiGrid } from '@/kit/marks/KpiTile';
import { AppPage } from '@/shell/components/AppPage';
import { HealthReport } from '../components/HealthReport';
import { useClienteSaude } from '../data/clienteSaude';

/** How a customer is doing: buying, paying, being visited. */
export function ClienteSaudePage() {
  const { id = '' } = useParams();
  const navigate = useNavigate();
  const health = useClienteSaude(id);
  const { data: report, isLoading, isFetching, refetch } = health;
  useTold([health]);
  // Opened from a link, there is no page before this one.
  const goBack = () =>
    window.history.state?.idx > 0 ? navigate(-1) : navigate('/clientes', { replace: true });
  // A report may arrive and still carry an error, so the message and the report test report.error
  // in opposite ways. Change both tests together, or the two could show at once or neither would.
  return (
    <AppPage title="Saúde do Cliente" subtitle="Compras, faturamento, mix e risco">
      {isLoading && <Loading />}
      {!isLoading && (!report || report.error) && (
        <MessageCard
          icon={IconAlertTriangle}
          tone="danger"
          title="Não foi possível carregar a saúde do cliente."
          actions={
            <>
              <Button variant="default" onClick={goBack}>
                Voltar
              </Button>
              <Button variant="default" loading={isFetching} onClick={() => void refetch()}>
                Tentar novamente
              </Button>
            </>
          }
        />
      )}
      {report && !report.error && <HealthReport report={report} clienteId={id} onBack={goBack} />}
    </AppPage>
  );
}

/**
 * Eight tiles hold the place of the figures. Their order never changes, so the index will do as
 * key.
 */
const Loading = () => (
  <>
    <Skeleton height={48} />
    <KpiGrid>
      {Array.from({ length: 8 }, (_, index) => (
        <Skeleton key={index} height={96} radius="md" />
      ))}
    </KpiGrid>
    <Skeleton height={240} radius="md" />
  </>
);
