/*
 * Shows one login in a dialog: a summary drawn from the record handed in, and below it two tabs of
 * log entries. The entries are fetched by the login's id in a single query, which isAccessEntry
 * then splits, so an entry lands in exactly one of the tabs. The summary needs no request of its
 * own and can be drawn while the logs are still on their way.
 */
import { Badge, Group, Tabs, Text } from '@mantine/core';
import { IconActivity, IconLogin2 } from '@tabler/icons-react';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { QueryState, SkeletonRows } from '@/kit/lists/QueryState';
import { PersonAvatar } from '@/kit/marks/PersonAvatar';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatDate } from '@/shared/dates';
import { useUserActivityLogs } from '../data/activityLogs';
import type { AdminUsuario } from '../data/usuarios';
import { isAccessEntry } from '../rules/activityWords';
import { UserActivityLogItem } from './UserActivityLogItem';
import styles from './userActivity.module.css';

type Props = { opened: boolean; onClose: () => void; usuario: AdminUsuario | null };

export function UsuarioDetalhesDialog({ opened, onClose, usuario }: Props) {
  // The section that owns this dialog mounts it before anybody has been picked, so null is a
  // normal input. Past this line both children can rely on a record with an id.
  if (!usuario) return null;
  return (
    <ViewDialog opened={opened} onClose={onClose} title="Detalhes do Usuário" size="lg">
      <Summary usuario={usuario} />
      <Activity userId={usuario.id} />
    </ViewDialog>
  );
}

const Summary = ({ usuario }: { usuario: AdminUsuario }) => (
  <div className={styles.summary}>
    <Group wrap="nowrap">
      <PersonAvatar name={usuario.nome} size={52} />
      <div>
        <h2 className={styles.name}>{usuario.nome}</h2>
        <Text c="dimmed">{usuario.email}</Text>
      </div>
    </Group>
    <dl className={styles.facts}>
      <div>
        <dt>Cadastrado em</dt>
        <dd>{formatDate(usuario.created_at)}</dd>
      </div>
      <div>
        <dt>Perfis</dt>
        <dd>
          {usuario.roles.length === 0
            ? 'Vendedor'
            : usuario.roles.map((role) => (
                <Badge key={role} variant="light" tt="none">
                  {role}
                </Badge>
              ))}
        </dd>
      </div>
      <div>
        <dt>Situação</dt>
        <dd>
          <StatusPill
            tone={usuario.ativo ? 'success' : 'neutral'}
            label={usuario.ativo ? 'Ativo' : 'Inativo'}
          />
          <Badge color={usuario.aprovado ? 'gray' : 'red'} variant={usuario.aprovado ? 'light' : 'filled'}>
            {usuario.aprovado ? 'Aprovado' : 'Pendente'}
          </Badge>
        </dd>
      </div>
    </dl>
  </div>
);

function Activity({ userId }: { userId: string }) {
  const logs = useUserActivityLogs(userId);
  // Both lists fall back to empty while there is no data, so the tab labels count 0 until the
  // entries arrive. The counts cover what the query returns, not the whole history: of 100 entries
  // with 30 accesses, the tabs say 70 and 30.
  const accesses = logs.data?.filter(isAccessEntry) ?? [];
  const activities = logs.data?.filter((entry) => !isAccessEntry(entry)) ?? [];
  // The id ties a tab to its panel, and one of the ids must equal the defaultValue below, or no
  // panel is open at first. The icon and the text in none serve the empty state.
  const panels = [
    {
      id: 'atividades',
      label: 'Atividades',
      entries: activities,
      icon: IconActivity,
      none: 'Nenhuma atividade registrada',
    },
    {
      id: 'acessos',
      label: 'Acessos',
      entries: accesses,
      icon: IconLogin2,
      none: 'Nenhum acesso registrado',
    },
  ];
  // Both panels pass the same query for loading and failure, but judge emptiness by their own
  // entries. Somebody with accesses and no activities therefore sees the empty message in the
  // first tab alone.
  return (
    <Tabs defaultValue="atividades">
      <Tabs.List grow>
        {panels.map(({ id, label, entries }) => (
          <Tabs.Tab key={id} value={id}>
            {label} ({entries.length})
          </Tabs.Tab>
        ))}
      </Tabs.List>
      {panels.map(({ id, label, entries, icon, none }) => (
        <Tabs.Panel key={id} value={id}>
          {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it */}
          <section className={styles.entries} tabIndex={0} aria-label={label}>
            <QueryState
              query={logs}
              isEmpty={() => entries.length === 0}
              empty={{ icon, title: none }}
              loading={<SkeletonRows count={5} height={44} />}
            >
              {() => entries.map((entry) => <UserActivityLogItem key={entry.id} entry={entry} />)}
            </QueryState>
          </section>
        </Tabs.Panel>
      ))}
    </Tabs>
  );
}
