/*
 * Shows one customer with two ways on: recording a new visit or opening the earlier ones. The id
 * from the address feeds both queries and both links. Only the customer's own section waits for
 * its query, so the two cards can be used while the customer is still loading or could not be
 * read.
 */
import { IconClipboardPlus, IconHistory } from '@tabler/icons-react';
import { useParams } from 'react-router';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { ListCard } from '@/kit/lists/ListCard';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { Section } from '@/kit/page/Section';
import { joinFilled } from '@/shared/text';
import { TradeLayout } from '../components/TradeLayout';
import { useTradeCliente } from '../data/pontosDeVenda';
import { useTradeVisitas } from '../data/tradeVisitas';

export function TradeClientePage() {
  const { id = '' } = useParams();
  const cliente = useTradeCliente(id);
  // Read here just for the count in the subtitle, which falls back to a general text as long as
  // there is no data.
  const visits = useTradeVisitas(id);
  return (
    <TradeLayout title={customerNameOf(cliente.data)} back="/trade/clientes">
      <QueryState query={cliente}>
        {({ razao_social, codigo, cidade, uf }) => (
          <Section>
            <strong>{razao_social}</strong>
            <p className={parts.quiet}>{joinFilled([codigo, joinFilled([cidade, uf], '/')], ' · ')}</p>
          </Section>
        )}
      </QueryState>
      <ListCard
        title="Registrar Visita"
        subtitle="Iniciar nova execução"
        leading={<IconClipboardPlus size={24} aria-hidden />}
        to={`/trade/clientes/${id}/visita/nova`}
      />
      <ListCard
        title="Visitas Anteriores"
        subtitle={visits.data ? `${visits.data.length} no histórico` : 'Histórico deste cliente'}
        leading={<IconHistory size={24} aria-hidden />}
        to={`/trade/clientes/${id}/visitas`}
      />
    </TradeLayout>
  );
}
