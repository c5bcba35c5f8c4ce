import { SimpleGrid } from '@mantine/core';
import { IconUsers } from '@tabler/icons-react';
import { SearchField } from '@/kit/fields/SearchField';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { LeadershipLayout } from '@/leadership/frame/components/LeadershipLayout';
import { useLeadershipTeam } from '@/leadership/frame/data/leader';
import { matchesSearch } from '@/shared/text';
import { TeamMemberCard } from '../components/TeamMemberCard';

export function LeadershipTeamPage() {
  const { query, totalSubordinados: size } = useLeadershipTeam();
  const [search, setSearch] = useAddressSearch();
  return (
    <LeadershipLayout
      title="Minha Equipe"
      subtitle={`${size} ${size === 1 ? 'vendedor vinculado' : 'vendedores vinculados'}`}
      help={{
        title: 'Minha Equipe',
        description: 'Lista de todos os vendedores subordinados na estrutura comercial.',
        items: [
          'Visualize vendas e % de meta de cada vendedor',
          'Acompanhe taxas de conversão e positivação',
          'Clique no vendedor para ver detalhes completos',
        ],
        tip: 'Vendedores com seta verde estão acima de 100% da meta.',
      }}
    >
      <SearchField value={search} onChange={setSearch} placeholder="Buscar vendedor..." />
      <QueryState query={query}>
        {({ equipe }) => {
          const found = equipe.filter(({ vendedor }) =>
            matchesSearch([vendedor.nome, vendedor.codigo], search),
          );
          return found.length > 0 ? (
            <SimpleGrid cols={{ base: 1, sm: 2, lg: 3 }}>
              {found.map(({ id, vendedor }) => (
                <TeamMemberCard key={id} vendedor={vendedor} />
              ))}
            </SimpleGrid>
          ) : (
            <MessageCard
              icon={IconUsers}
              title="Nenhum vendedor encontrado"
              text={
                search.trim()
                  ? 'Tente outro termo de busca'
                  : 'Sua equipe é definida pela estrutura comercial'
              }
            />
          );
        }}
      </QueryState>
    </LeadershipLayout>
  );
}
