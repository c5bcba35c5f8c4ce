/*
 * Greets the user, shows the counts of the day and leads to the choice of a shop. The page waits
 * for the promoter query and then mounts Hub for a promoter or an administrator; others are told
 * that they are not a promoter. The hooks that count and prepare the day sit in Hub, so they start
 * only after that answer.
 */
import { Button } from '@mantine/core';
import { IconBuildingStore, IconCalendarCheck, IconCloudUpload } from '@tabler/icons-react';
import { Link } from 'react-router';
import { QueryState } from '@/kit/lists/QueryState';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { Section } from '@/kit/page/Section';
import { NotAPromoter } from '../components/NotAPromoter';
import { TradeLayout } from '../components/TradeLayout';
import { useClientesPromotor } from '../data/pontosDeVenda';
import { usePreparedDay } from '../data/preparedDay';
import { type Promotor, useTradeRole } from '../data/promotores';
import { useTradeOfflineQueue, useTradePhotoSync } from '../data/tradeQueue';
import { useVisitasDeHoje } from '../data/tradeVisitas';

/** Where a promoter's day begins; opened with signal, it also reads what the day needs without. */
export function TradeHubPage() {
  const { promotor, isAdmin } = useTradeRole();
  useTradePhotoSync();
  // "Ana Souza" is greeted as "Ana". While the promoter is loading, or when there is none, the
  // title falls back to one chosen by role.
  const name = promotor.data?.nome.split(' ')[0];
  const title = name ? `Olá, ${name}` : isAdmin ? 'Trade Marketing (Admin)' : 'Trade Marketing';
  return (
    <TradeLayout title={title}>
      <QueryState query={promotor}>
        {(found) => (found || isAdmin ? <Hub promotor={found} /> : <NotAPromoter />)}
      </QueryState>
    </TradeLayout>
  );
}

/**
 * Without a promoter the id is undefined, and useVisitasDeHoje then counts the visits of all
 * promoters. Mounted before the answer, Hub would show a promoter that total first. An unknown
 * count appears as a dash, so it can't be taken for a real 0.
 */
function Hub({ promotor }: { promotor: Promotor | null }) {
  usePreparedDay();
  const assigned = useClientesPromotor(promotor?.id);
  const today = useVisitasDeHoje(promotor?.id);
  const waiting = useTradeOfflineQueue();
  return (
    <>
      <KpiGrid>
        <KpiTile
          title={promotor ? 'PDVs atribuídos' : 'Modo administrador'}
          value={promotor ? (assigned.data?.length ?? '–') : 0}
          icon={IconBuildingStore}
        />
        <KpiTile title="Visitas hoje" value={today.data ?? '–'} icon={IconCalendarCheck} />
        <KpiTile
          title="Pendentes de envio"
          value={waiting.data?.total ?? '–'}
          icon={IconCloudUpload}
          tone={waiting.data?.total ? 'warning' : undefined}
        />
      </KpiGrid>
      <Section title="Iniciar execução">
        <Button component={Link} to="/trade/clientes" size="lg" fullWidth>
          {promotor ? 'Selecionar PDV' : 'Selecionar vendedor e PDV'}
        </Button>
      </Section>
    </>
  );
}
