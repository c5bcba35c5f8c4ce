/*
 * Lists the stored queries as cards with their SQL, each of which can be handed to the parent or
 * deleted. The rows and the deletion come from the same hook, and no copy of the list is kept
 * here, so a card goes when the query's data no longer holds it. A deletion has to be confirmed
 * before it is sent.
 */
import { ActionIcon, Button, Group, Stack, Text } from '@mantine/core';
import { IconBookmark, IconTrash } from '@tabler/icons-react';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { QueryState } from '@/kit/lists/QueryState';
import { StatusPill } from '@/kit/marks/StatusPill';
import { PageFrame } from '@/kit/page/PageFrame';
import { formatAge } from '@/shared/dates';
import { type SavedQuery, useBiSavedQueries } from '../data/useBiSavedQueries';
import styles from './BiSavedQueriesList.module.css';

/**
 * The parent gets the whole stored row and not just its SQL, and decides itself where the query is
 * loaded.
 */
export function BiSavedQueriesList({ onLoadQuery }: { onLoadQuery: (query: SavedQuery) => void }) {
  const { query, remove } = useBiSavedQueries();

  // Takes the id for the deletion and the name for the question, so that the user sees which query
  // is about to go.
  async function askAndRemove({ id, name }: SavedQuery) {
    const isSure = await confirmDeletion({
      title: 'Excluir query?',
      message: `Esta ação não pode ser desfeita. A query "${name}" será removida permanentemente.`,
    });
    // A refusal ends here with nothing sent. The result is not awaited, since the texts for
    // success and failure are set where the hook defines the write.
    if (isSure) remove.mutate(id);
  }

  // Zero both while the data has not arrived and when the list is empty. In either case the
  // subtitle is false, so "0 queries disponíveis" does not appear; with 12 rows it reads "12
  // queries disponíveis".
  const count = query.data?.length ?? 0;
  return (
    <PageFrame title="Queries Salvas" subtitle={count > 0 && `${count} queries disponíveis`}>
      <QueryState
        query={query}
        empty={{
          icon: IconBookmark,
          title: 'Nenhuma query salva',
          text: 'Salve suas queries para reutilizá-las depois',
        }}
      >
        {(saved) => (
          <Stack gap="sm">
            {saved.map((row) => (
              <article key={row.id} className={styles.card} aria-label={row.name}>
                <div className={styles.content}>
                  <Group gap="xs">
                    <Text fw={600}>{row.name}</Text>
                    <StatusPill
                      size="sm"
                      tone={row.is_public ? 'success' : 'neutral'}
                      label={row.is_public ? 'Público' : 'Privado'}
                    />
                  </Group>
                  {row.description && <Text c="dimmed">{row.description}</Text>}
                  <section
                    className={styles.sql}
                    // biome-ignore lint/a11y/noNoninteractiveTabindex: a box that scrolls must be reachable by keyboard
                    tabIndex={0}
                    aria-label={`SQL de ${row.name}`}
                  >
                    <pre>{row.sql}</pre>
                  </section>
                  <Text size="sm" c="dimmed">
                    Atualizado {formatAge(row.updated_at)}
                  </Text>
                </div>
                <div className={styles.deeds}>
                  <Button variant="default" onClick={() => onLoadQuery(row)}>
                    Usar
                  </Button>
                  <ActionIcon
                    color="red"
                    aria-label={`Excluir ${row.name}`}
                    onClick={() => void askAndRemove(row)}
                  >
                    <IconTrash size={19} aria-hidden />
                  </ActionIcon>
                </div>
              </article>
            ))}
          </Stack>
        )}
      </QueryState>
    </PageFrame>
  );
}
