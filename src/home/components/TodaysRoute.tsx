/*
 * Lists the visits planned for today, each as a card that opens the route page. Records are turned
 * into plain display values here, with a fallback text for each gap, so that the card needs no
 * knowledge of missing data.
 */
import { Skeleton } from '@mantine/core';
import { useNavigate } from 'react-router';
import { QueryState } from '@/kit/lists/QueryState';
import { Section } from '@/kit/page/Section';
import { joinFilled } from '@/shared/text';
import { useRoteirosDia } from '@/visits/data/roteirosDia';
import { visitStatusKind } from '../rules/visitLook';
import styles from './TodaysRoute.module.css';
import { VisitCard } from './VisitCard';

export function TodaysRoute() {
  const navigate = useNavigate();
  const route = useRoteirosDia();
  // A time of "08:30:00" is cut to "08:30", and a missing or empty one becomes "--:--". A visit
  // without ordem_sequencia takes its place in the list, so the second one shows 2, while a stored
  // 0 is kept. The city is joined in just when there is a street address.
  return (
    <Section
      title={
        <span className={styles.title}>
          Roteiro de Hoje
          {route.data && <small>{route.data.length} visitas programadas</small>}
        </span>
      }
    >
      <QueryState query={route} loading={[0, 1].map((row) => <Skeleton key={row} height={70} mb="xs" />)}>
        {(visits) =>
          visits.length === 0 ? (
            <p className={styles.none} data-no-visits>
              Nenhuma visita programada para hoje
            </p>
          ) : (
            <div>
              {visits.map((visit, index) => (
                <VisitCard
                  key={visit.id}
                  clientName={visit.cliente_nome}
                  address={
                    visit.cliente_endereco
                      ? joinFilled([visit.cliente_endereco, visit.cliente_cidade], ' - ')
                      : 'Endereço não informado'
                  }
                  time={visit.hora_programada?.slice(0, 5) || '--:--'}
                  phone={visit.cliente_telefone || 'Sem telefone'}
                  status={visitStatusKind(visit.status)}
                  sequence={visit.ordem_sequencia ?? index + 1}
                  onClick={() => navigate('/roteiro')}
                />
              ))}
            </div>
          )
        }
      </QueryState>
    </Section>
  );
}
