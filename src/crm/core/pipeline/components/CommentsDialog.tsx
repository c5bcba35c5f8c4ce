/*
 * Shows the comments of a deal in a dialog and lets members edit or delete their own. The dialog
 * fetches the list and leaves loading, failure and emptiness to QueryState. Each item keeps its
 * own draft and its own two writes, so editing one comment leaves the others as they are. After a
 * write the item relies on the list being read again to show the new text, as it draws the content
 * it was given.
 */
import { ActionIcon, Button, Group, Text, Textarea } from '@mantine/core';
import { IconMessageCircle, IconPencil, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { useAuth } from '@/access/data/AuthProvider';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { QueryState } from '@/kit/lists/QueryState';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { formatDayOfMonth, formatTime } from '@/shared/dates';
import {
  type OpportunityComment,
  useDeleteOpportunityComment,
  useOpportunityComments,
  useUpdateOpportunityComment,
} from '../data/comments';
import styles from './CommentsDialog.module.css';

const moment = (value: string) => `${formatDayOfMonth(value)} às ${formatTime(value)}`;

/** What members wrote on a deal, the newest first. */
export function CommentsDialog({ open, onOpenChange, dealId }: DialogState & { dealId: string }) {
  const comments = useOpportunityComments(dealId);
  // Counts as 0 while the comments are loading, so the title shows no number until there is one to
  // show.
  const count = comments.data?.length ?? 0;
  return (
    <ViewDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title={count > 0 ? `Comentários (${count})` : 'Comentários'}
      size="md"
    >
      <QueryState
        query={comments}
        loading={<PageSpinner />}
        empty={{
          icon: IconMessageCircle,
          title: 'Nenhum comentário ainda',
          text: 'Use o campo acima para adicionar o primeiro comentário',
        }}
      >
        {(list) => (
          <ul className={styles.list}>
            {list.map((comment) => (
              <OpportunityCommentItem key={comment.id} comment={comment} />
            ))}
          </ul>
        )}
      </QueryState>
    </ViewDialog>
  );
}

/**
 * The item is in one of two modes, reading or editing, and the draft alone decides which. The
 * buttons to edit and delete are gone while a draft exists, so a comment cannot be deleted in the
 * middle of an edit.
 */
function OpportunityCommentItem({ comment }: { comment: OpportunityComment }) {
  const { id, user, user_id, content, created_at } = comment;
  // Without a signed-in user the left side is undefined, which does not equal a null user_id
  // either, so nobody is taken for the author by accident. This decides which buttons are drawn
  // and nothing more.
  const isOwn = useAuth().user?.id === user_id;
  // Null means that nothing is being edited. An empty string is a draft whose text was all
  // deleted, so the checks compare with null; a test for truthiness would close the editor as soon
  // as the field is empty.
  const [edited, setEdited] = useState<string | null>(null);
  const update = useUpdateOpportunityComment();
  const remove = useDeleteOpportunityComment();

  async function askToDelete() {
    const isSure = await confirmDeletion({
      title: 'Excluir este comentário?',
    });
    // Nothing is sent unless the question was confirmed. The button is disabled while the deletion
    // runs, which keeps a second click from starting another.
    if (isSure) remove.mutate(id);
  }

  // Saving trims the draft: ' ok ' is stored as 'ok', and a draft of blanks disables the button.
  // The draft is set back to null only on success, so after a failure the member can try again
  // with the same text. Cancelling drops the draft, and the next edit starts from the stored
  // content.
  return (
    <li className={styles.comment}>
      <div className={styles.head}>
        <div>
          <strong>{user?.nome || user?.email || 'Usuário'}</strong>
          <small>{moment(created_at)}</small>
        </div>
        {isOwn && edited === null && (
          <Group gap={0} wrap="nowrap">
            <ActionIcon aria-label="Editar comentário" onClick={() => setEdited(content)}>
              <IconPencil size={18} aria-hidden />
            </ActionIcon>
            <ActionIcon aria-label="Excluir comentário" disabled={remove.isPending} onClick={askToDelete}>
              <IconTrash size={18} aria-hidden />
            </ActionIcon>
          </Group>
        )}
      </div>
      {edited === null ? (
        <Text className={styles.text}>{content}</Text>
      ) : (
        <>
          <Textarea
            aria-label="Comentário"
            mt={6}
            autosize
            minRows={2}
            value={edited}
            onChange={({ currentTarget }) => setEdited(currentTarget.value)}
          />
          <Group gap="xs" justify="flex-end" mt="xs">
            <Button size="sm" variant="default" onClick={() => setEdited(null)}>
              Cancelar
            </Button>
            <Button
              size="sm"
              disabled={!edited.trim()}
              loading={update.isPending}
              // What was typed stays until it is stored.
              onClick={() =>
                update.mutate({ commentId: id, content: edited.trim() }, { onSuccess: () => setEdited(null) })
              }
            >
              Salvar
            </Button>
          </Group>
        </>
      )}
    </li>
  );
}
