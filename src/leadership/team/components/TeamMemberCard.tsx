import { ListCard } from '@/kit/lists/ListCard';
import { StatusPill } from '@/kit/marks/StatusPill';
import type { TeamPerson } from '@/leadership/frame/rules/team';

export const TeamMemberCard = ({ vendedor }: { vendedor: TeamPerson }) => (
  <ListCard
    title={vendedor.nome}
    subtitle={vendedor.codigo}
    aside={<StatusPill size="sm" tone="success" label="Ativo" />}
    to={`/lideranca/vendedor/${vendedor.id}`}
  />
);
