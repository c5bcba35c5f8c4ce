/*
 * Fills a `LookAsPicker` with the leaders from the view context, grouped by cargo, and writes the
 * choice back through `setSelectedLeader`. Whoever may not look as others gets nothing drawn. The
 * state of the provider's query supplies the text for an empty list.
 */
import { IconBriefcase, IconCrown, IconEye, IconLogout2, IconUsersGroup } from '@tabler/icons-react';
import { explainFailure } from '@/shared/errors';
import { LookAsPicker } from '@/shell/components/LookAsPicker';
import { useLeadershipView } from '../data/LeadershipViewProvider';
import { LEADER_CARGO_ORDER, leaderCargoLabels } from '../rules/team';

/**
 * Indexed with each cargo of `LEADER_CARGO_ORDER`, so a cargo added to `leaderCargoLabels` needs
 * an icon here too.
 */
const leaderCargoIcons = { diretor: IconCrown, gerente: IconBriefcase, coordenador: IconUsersGroup };

/** An administrator looks at the whole module as one of the company's leaders. */
export function ViewAsLeaderPicker({ isInPage }: { isInPage?: boolean }) {
  // `availableLeaders` is an empty list until there is an answer, so it can be filtered at once;
  // only `leadersQuery.data` tells loading from nobody found.
  const { canViewAs, selectedLeader, setSelectedLeader, availableLeaders, leadersQuery } =
    useLeadershipView();
  if (!canViewAs) return null;
  // An error beside an older list does not count, as that list can still be chosen from. Without
  // data, the error is explained and opening the picker reads again.
  const failure = leadersQuery.isError && leadersQuery.data === undefined;
  return (
    <LookAsPicker
      isInPage={isInPage}
      trigger={
        selectedLeader ? { icon: IconLogout2, text: 'Sair' } : { icon: IconEye, text: 'Visualizar como' }
      }
      isLooking={selectedLeader !== null}
      leaveLabel="Voltar à minha visão"
      onLeave={() => setSelectedLeader(null)}
      groups={LEADER_CARGO_ORDER.map((cargo) => ({
        label: leaderCargoLabels[cargo],
        icon: leaderCargoIcons[cargo],
        people: availableLeaders
          .filter((leader) => leader.cargo === cargo)
          .map(({ id, nome, codigo }) => ({ value: id, name: nome, details: codigo, keywords: [codigo] })),
      }))}
      chosen={selectedLeader?.id}
      onChoose={(id) => setSelectedLeader(availableLeaders.find((leader) => leader.id === id) ?? null)}
      searchPlaceholder="Buscar líder..."
      searchLabel="Buscar líder"
      emptyText={
        failure
          ? explainFailure(leadersQuery.error)
          : leadersQuery.data
            ? 'Nenhum líder encontrado.'
            : 'Carregando…'
      }
      onOpen={() => failure && leadersQuery.refetch()}
    />
  );
}
