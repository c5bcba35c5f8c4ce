/*
 * Turns the two counts of people who wait for approval into entries that name their section.
 * useAdminMenu reads the entries for its badges, and PendingWork shows them as banners that lead
 * to the section.
 */
import { IconUserQuestion, IconUsers, type TablerIcon } from '@tabler/icons-react';
import { usePendingB2BCount } from '@/access/requests/data/solicitacoesB2B';
import { usePendingUsersCount } from '@/access/users/data/pendingUsers';
import { UnreadNote } from '@/kit/lists/UnreadNote';
import type { Tone } from '@/kit/marks/tones';
import { countOf } from '@/shared/text';
import { BannerLink } from '@/shell/components/BannerLink';

type Pending = {
  /**
   * Must equal an id in adminSectionGroups, since both the badge and the banner's address are
   * built on it.
   */
  sectionId: string;
  count: number;
  title: string;
  text: string;
  tone: Tone;
  icon: TablerIcon;
};

/** People who wait for an administrator, each kind with the section that lets them in. */
export function usePendingWork(): Pending[] {
  // A count without data, still loading or failed, becomes 0 and so looks like nobody waiting.
  // Entries with 0 stay in the result; callers leave them out.
  const { data: users = 0 } = usePendingUsersCount();
  const { data: requests = 0 } = usePendingB2BCount();
  return [
    {
      sectionId: 'usuarios',
      count: users,
      title: countOf(users, 'usuário aguardando aprovação', 'usuários aguardando aprovação'),
      text: 'Clique para revisar e aprovar os cadastros pendentes',
      tone: 'warning',
      icon: IconUsers,
    },
    {
      sectionId: 'solicitacoes-b2b',
      count: requests,
      title: countOf(requests, 'solicitação B2B pendente', 'solicitações B2B pendentes'),
      text: 'Clique para revisar as solicitações de acesso ao portal B2B',
      tone: 'info',
      icon: IconUserQuestion,
    },
  ];
}

export function PendingWork({ sectionId }: { sectionId?: string }) {
  // The same two queries again, this time whole, because usePendingWork passes on only the numbers
  // and UnreadNote needs the queries themselves.
  const counts = [usePendingUsersCount(), usePendingB2BCount()];
  // The section on screen gets no banner to itself: with 2 users and 0 requests, 'usuarios' shows
  // none and other pages show one.
  const waiting = usePendingWork().filter((work) => work.count > 0 && work.sectionId !== sectionId);
  return (
    <>
      <UnreadNote what="Os avisos de quem espera aprovação" queries={counts} />
      {waiting.map(({ sectionId: id, title, text, tone, icon }) => (
        <BannerLink key={id} to={`/admin?section=${id}`} title={title} text={text} tone={tone} icon={icon} />
      ))}
    </>
  );
}
