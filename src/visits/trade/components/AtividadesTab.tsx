/*
 * Maintains the list of trade activities: adding, editing in place and deleting. One query in the
 * tab supplies the rows, and its row count also gives a new activity its position. The tab holds
 * the id of the row in edit mode, so no more than one row is a form at a time. Each child calls
 * its own write hook and none keeps a copy of the list, so what is shown comes from the query.
 */
import { ActionIcon, Button, Stack, TextInput } from '@mantine/core';
import { IconCheck, IconPencil, IconTrash, IconX } from '@tabler/icons-react';
import { type FormEvent, useState } from 'react';
import type { Row } from '@/backend/types';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { Section } from '@/kit/page/Section';
import { changedColumns } from '@/shared/changedColumns';
import { newId } from '@/shared/ids';
import { countOf } from '@/shared/text';
import { operacaoWrites, useOperacoesPromotor } from '../data/tradeConfig';
import styles from './trade.module.css';

type Atividade = Row<'operacoes_promotor'>;

export function AtividadesTab() {
  const activities = useOperacoesPromotor();
  // Opening a second row replaces the id, which unmounts the first form and discards what was
  // typed there.
  const [editingId, setEditingId] = useState<string | null>(null);
  const count = activities.data && countOf(activities.data.length, 'atividade', 'atividades');
  return (
    <Stack gap="md">
      <NewActivity listed={activities.data?.length} />
      <Section title="Atividades cadastradas" description={count}>
        <QueryState query={activities}>
          {(rows) => (
            <>
              {rows.length === 0 && <p className={parts.quiet}>Nenhuma atividade cadastrada.</p>}
              {rows.map((row) =>
                row.id === editingId ? (
                  <EditedActivity key={row.id} activity={row} onDone={() => setEditingId(null)} />
                ) : (
                  <ActivityRow key={row.id} activity={row} onEdit={() => setEditingId(row.id)} />
                ),
              )}
            </>
          )}
        </QueryState>
      </Section>
    </Stack>
  );
}

function NewActivity({ listed }: { listed: number | undefined }) {
  const create = operacaoWrites.useCreate();
  // Passing newId itself makes React call it once, on mount. The id then stays the same until a
  // save succeeds, so a second try after a failure sends the same id again.
  const [id, setId] = useState(newId);
  const [codigo, setCodigo] = useState('');
  const [descricao, setDescricao] = useState('');

  function add(event: FormEvent) {
    event.preventDefault();
    // Without the loaded list there is no count to derive the position from, so nothing is sent.
    // The button is disabled in that state too.
    if (listed === undefined) return;
    // The new activity goes to the end: with 4 rows listed it gets ordem 5.
    const row = { id, codigo: codigo.trim(), descricao: descricao.trim(), ordem: listed + 1 };
    create.mutate(row as Parameters<typeof create.mutate>[0], {
      // Runs only after a successful save, so a failed one leaves the typed text in place. The
      // fresh id keeps the next activity from reusing this one.
      onSuccess: () => {
        setId(newId());
        setCodigo('');
        setDescricao('');
      },
    });
  }

  return (
    <Section title="Nova atividade">
      <form className={styles.inputs} onSubmit={add}>
        <TextInput
          label="Código"
          value={codigo}
          onChange={({ currentTarget }) => setCodigo(currentTarget.value)}
        />
        <TextInput
          label="Descrição"
          value={descricao}
          onChange={({ currentTarget }) => setDescricao(currentTarget.value)}
        />
        <Button
          type="submit"
          loading={create.isPending}
          disabled={!codigo.trim() || !descricao.trim() || listed === undefined}
        >
          Adicionar
        </Button>
      </form>
    </Section>
  );
}

function ActivityRow({ activity, onEdit }: { activity: Atividade; onEdit: () => void }) {
  const remove = operacaoWrites.useDelete();
  const { id, codigo, descricao } = activity;

  // Waits for the answer to the dialog and sends the delete only if it was confirmed.
  async function handleDelete() {
    const isSure = await confirmDeletion({
      title: 'Excluir atividade?',
      message: 'Esta ação não pode ser desfeita.',
    });
    if (isSure) remove.mutate(id);
  }

  return (
    <div className={styles.row}>
      <span className={styles.code}>{codigo}</span>
      <span className={styles.rowText}>{descricao}</span>
      <ActionIcon variant="subtle" size={40} aria-label={`Editar ${descricao}`} onClick={onEdit}>
        <IconPencil size={18} aria-hidden />
      </ActionIcon>
      <ActionIcon
        variant="subtle"
        color="red"
        size={40}
        aria-label={`Excluir ${descricao}`}
        loading={remove.isPending}
        onClick={handleDelete}
      >
        <IconTrash size={18} aria-hidden />
      </ActionIcon>
    </div>
  );
}

function EditedActivity({ activity, onDone }: { activity: Atividade; onDone: () => void }) {
  const update = operacaoWrites.useUpdate();
  // A snapshot of the row as it was when editing began; without a setter it never changes. If the
  // query delivers a newer row meanwhile, the comparison on saving is still with what the user
  // started from, so untouched columns don't count as edits.
  const [seen] = useState(activity);
  const [codigo, setCodigo] = useState(activity.codigo);
  const [descricao, setDescricao] = useState(activity.descricao);

  // Needs no check for blank text: the submit button is disabled then, and a browser does not
  // submit on Enter while the form's default button is disabled.
  function confirm(event: FormEvent) {
    event.preventDefault();
    // The id is added last because it is not among the compared columns, yet the update has to
    // name its row. Values are trimmed before the comparison, so "A1 " against a stored "A1" is no
    // difference. The form closes on success only; a failure keeps it open with the text.
    update.mutate(
      { ...changedColumns(seen, { codigo: codigo.trim(), descricao: descricao.trim() }), id: activity.id },
      { onSuccess: onDone },
    );
  }

  return (
    <form className={styles.row} onSubmit={confirm}>
      <TextInput
        aria-label="Código"
        w={80}
        value={codigo}
        onChange={({ currentTarget }) => setCodigo(currentTarget.value)}
      />
      <TextInput
        aria-label="Descrição"
        className={styles.rowText}
        autoFocus
        value={descricao}
        onChange={({ currentTarget }) => setDescricao(currentTarget.value)}
      />
      <ActionIcon
        type="submit"
        size={40}
        aria-label="Confirmar"
        loading={update.isPending}
        disabled={!codigo.trim() || !descricao.trim()}
      >
        <IconCheck size={18} aria-hidden />
      </ActionIcon>
      <ActionIcon variant="subtle" size={40} aria-label="Cancelar" onClick={onDone}>
        <IconX size={18} aria-hidden />
      </ActionIcon>
    </form>
  );
}
