/*
 * Lists the trade visits of one customer, newest first as the query orders them, with a button for
 * a new one. Above the list stands what still waits on this device, taken from the offline queue
 * and not from the listed visits.
 */
import { Button } from '@mantine/core';
import { IconCloudUpload, IconPlus } from '@tabler/icons-react';
import { Link, useParams } from 'react-router';
import { DataList } from '@/kit/lists/DataList';
import { ListCard } from '@/kit/lists/ListCard';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatDate, formatDateTime } from '@/shared/dates';
import { countOf, joinFilled } from '@/shared/text';
import { TradeLayout } from '../components/TradeLayout';
import { useTradeOfflineQueue, useTradePhotoSync } from '../data/tradeQueue';
import { useTradeVisitas } from '../data/tradeVisitas';

export function TradeVisitasPage() {
  const { id = '' } = useParams();
  // The hook takes no customer, so the notice is about the queue as a whole and can count visits
  // that are not in this list.
  const { data: waiting } = useTradeOfflineQueue();
  useTradePhotoSync();
  // The notice tests total > 0 because React would print a bare 0. A count of zero drops out of
  // its text, so two visits without photos read "2 visitas". In the list, the subtitle follows the
  // checkout time and the pill follows enviado, so a visit can be finished and still pending.
  return (
    <TradeLayout title="Visitas" back={`/trade/clientes/${id}`}>
      <Button
        component={Link}
        to={`/trade/clientes/${id}/visita/nova`}
        leftSection={<IconPlus size={18} aria-hidden />}
      >
        Nova Visita
      </Button>
      {waiting && waiting.total > 0 && (
        <p className={`${parts.line} ${parts.quiet}`} role="status">
          <IconCloudUpload size={16} aria-hidden />
          Aguardando envio neste aparelho:{' '}
          {joinFilled(
            [
              waiting.visitasPendentes > 0 && countOf(waiting.visitasPendentes, 'visita', 'visitas'),
              waiting.fotosPendentes > 0 && countOf(waiting.fotosPendentes, 'foto', 'fotos'),
            ],
            ' e ',
          )}
        </p>
      )}
      <DataList
        query={useTradeVisitas(id)}
        itemKey={(visit) => visit.id}
        label="Visitas"
        empty={{ title: 'Sem visitas registradas.' }}
        renderItem={({ id: visitId, checkin_hora, checkout_hora, data_visita, enviado }) => (
          <ListCard
            title={checkin_hora ? formatDateTime(checkin_hora) : formatDate(data_visita)}
            subtitle={checkout_hora ? 'Concluída' : 'Em andamento'}
            aside={
              <StatusPill tone={enviado ? 'neutral' : 'warning'} label={enviado ? 'Enviada' : 'Pendente'} />
            }
            to={`/trade/clientes/${id}/visita/${visitId}`}
          />
        )}
      />
    </TradeLayout>
  );
}
