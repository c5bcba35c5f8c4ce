/*
 * Shows the leader's sellers as searchable cards. The team list and the month's figures come from
 * separate queries: the list decides which cards exist, and the figures are added to them by id
 * once they arrive. A failure of the figures therefore doesn't take the people off the screen.
 */
import { SimpleGrid, Skeleton } from '@mantine/core';
import { IconUsers } from '@tabler/icons-react';
import { AdminHint } from '@/access/components/AdminHint';
import { SearchField } from '@/kit/fields/SearchField';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState, SkeletonRows } from '@/kit/lists/QueryState';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { countOf, matchesSearch } from '@/shared/text';
import { LeadershipLayout } from '../../frame/components/LeadershipLayout';
import { useLeadershipTeam } from '../../frame/data/leader';
import type { Team } from '../../frame/rules/team';
import { TeamMemberCard } from '../components/TeamMemberCard';
import { useTeamMonth } from '../data/performance';

const help = {
  title: 'Minha Equipe',
  description: 'Lista de todos os vendedores subordinados na estrutura comercial.',
  items: [
    'Visualize vendas e % de meta de cada vendedor',
    'Acompanhe taxas de conversão e positivação',
    'Clique no vendedor para ver detalhes completos',
  ],
  tip: 'Vendedores com seta verde estão acima de 100% da meta.',
};

/**
 * The search field and the filter share one value, held by useAddressSearch and handed down to
 * Members. The subtitle counts the whole team as the query reports it, not the cards left after a
 * search.
 */
export function LeadershipTeamPage() {
  const { query } = useLeadershipTeam();
  const [search, setSearch] = useAddressSearch();
  return (
    <LeadershipLayout
      title="Minha Equipe"
      subtitle={
        query.data && countOf(query.data.totalSubordinados, 'vendedor vinculado', 'vendedores vinculados')
      }
      help={help}
    >
      <SearchField value={search} onChange={setSearch} placeholder="Buscar vendedor..." />
      <QueryState query={query} loading={<SkeletonRows count={6} height={120} />}>
        {({ equipe }) => <Members equipe={equipe} search={search} />}
      </QueryState>
    </LeadershipLayout>
  );
}

/**
 * Mounted only with a loaded team, so the month's figures are first asked for here.
 */
function Members({ equipe, search }: Pick<Team, 'equipe'> & { search: string }) {
  const month = useTeamMonth();
  // Either the name or the code can match the search text.
  const found = equipe.filter(({ vendedor }) => matchesSearch([vendedor.nome, vendedor.codigo], search));
  // An empty result has two causes: with a search term the advice is to try another, without one
  // the team itself is empty and the hint points to its setup.
  if (found.length === 0) {
    return (
      <MessageCard
        icon={IconUsers}
        title="Nenhum vendedor encontrado"
        text={
          search ? (
            'Tente outro termo de busca'
          ) : (
            <>
              Sua equipe é definida pela estrutura comercial.{' '}
              <AdminHint
                ask="Quem a configura é o administrador."
                deed="Configurar a estrutura comercial"
                to="/admin?section=estrutura-comercial"
              />
            </>
          )
        }
      />
    );
  }
  // Until the figures load, bySeller is not read and each card gets undefined as its performance.
  // The skeleton is passed during any fetch, including a refetch when figures are already there.
  return (
    <>
      {/* Only tells what is wrong with the figures: the people are known without them. */}
      <QueryState query={month} loading={null}>
        {() => null}
      </QueryState>
      <SimpleGrid cols={{ base: 1, sm: 2, lg: 3 }}>
        {found.map(({ id, vendedor }) => (
          <TeamMemberCard
            key={id}
            vendedor={vendedor}
            performance={month.data?.bySeller[id]}
            waiting={month.isFetching && <Skeleton height={44} />}
          />
        ))}
      </SimpleGrid>
    </>
  );
}
