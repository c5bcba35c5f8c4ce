/*
 * Links users to a sector and sets whether they may approve there. The chosen sector drives both
 * the member table and the list of users that can still be added. Adding a user and flipping a
 * row's switch go through the same write, which updates an existing membership instead of adding a
 * second one. Removal is a separate write on the membership's own id.
 */
import { Button, SimpleGrid, Switch } from '@mantine/core';
import { useState } from 'react';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import { SelectField } from '@/kit/pickers/SelectField';
import { useChamadoSetorMembros, useChamadoUsuarios } from '../data/chamados';
import { useRemoverMembroSetor, useVincularMembroSetor } from '../data/chamadoWrites';
import { nomeDoPerfil } from '../rules/tickets';
import { chamadoSetores, optionsOf } from '../rules/vocabulary';
import { RemoveButton } from './RemoveButton';
import styles from './tickets.module.css';

/** Who works in a sector, and who of them may approve. */
export function ChamadoSetorMembrosTab() {
  // Never null, because the select's handler ignores an emptied choice; the member query and the
  // write can both count on a sector.
  const [setor, setSetor] = useState('financeiro');
  // Null until a user is picked, which keeps the button disabled and makes the `userId!` in its
  // handler hold. Cleared after a successful link, since that user is then a member.
  const [userId, setUserId] = useState<string | null>(null);
  // Applies only to the next user to be linked, not to the rows below. It stays as set after a
  // link, so several approvers can be added in a row.
  const [podeAprovar, setPodeAprovar] = useState(false);
  const membros = useChamadoSetorMembros(setor);
  const everybody = useChamadoUsuarios();
  // Serves both as the choices to add and as the source of names for the table, which has only
  // user ids.
  const usuarios = everybody.data ?? [];
  // Shared by the button and the row switches: while one link is being saved, the button shows it
  // is loading and all the switches are disabled.
  const link = useVincularMembroSetor();
  const remove = useRemoverMembroSetor();
  // Takes a user id, not a membership id. Until the members are loaded it is false for everybody,
  // so the select then offers the full list.
  const isMember = (id: string) => (membros.data ?? []).some(({ user_id }) => user_id === id);

  return (
    <div className={styles.stack}>
      <div className={styles.panel}>
        <SimpleGrid cols={{ base: 1, sm: 2 }} spacing="sm">
          <SelectField
            label="Setor"
            value={setor}
            onChange={(value) => value && setSetor(value)}
            options={optionsOf(chamadoSetores)}
          />
          <SelectField
            label="Adicionar usuário"
            placeholder="Selecionar usuário"
            value={userId}
            onChange={setUserId}
            query={everybody}
            options={usuarios
              .filter(({ id }) => !isMember(id))
              .map(({ id }) => ({ value: id, label: nomeDoPerfil(id, usuarios) }))}
          />
        </SimpleGrid>
        <div className={styles.bar}>
          <Switch
            label="Pode aprovar"
            checked={podeAprovar}
            onChange={(event) => setPodeAprovar(event.currentTarget.checked)}
          />
          <Button
            disabled={userId === null}
            loading={link.isPending}
            onClick={() =>
              link.mutate(
                { user_id: userId!, setor, pode_aprovar: podeAprovar },
                { onSuccess: () => setUserId(null) },
              )
            }
          >
            Vincular
          </Button>
        </div>
      </div>
      <QueryState query={membros} empty={{ title: 'Nenhum membro neste setor' }}>
        {(rows) => (
          <DataTable
            label="Membros do setor"
            rows={rows}
            rowKey={({ id }) => id}
            columns={[
              { key: 'usuario', title: 'Usuário', cell: (row) => nomeDoPerfil(row.user_id, usuarios) },
              {
                key: 'aprovador',
                title: 'Aprovador',
                // The switch shows the stored value and sends the full key of the membership, user
                // and sector, with the new right. The sector comes from the row itself, not from
                // the select above.
                cell: (row) => (
                  <Switch
                    display="inline-block"
                    aria-label={`${nomeDoPerfil(row.user_id, usuarios)} aprova`}
                    checked={row.pode_aprovar}
                    disabled={link.isPending}
                    onChange={(event) =>
                      link.mutate({
                        user_id: row.user_id,
                        setor: row.setor,
                        pode_aprovar: event.currentTarget.checked,
                      })
                    }
                  />
                ),
              },
              {
                key: 'remover',
                title: '',
                onPhone: 'corner',
                // Takes the id of the membership row, so the user's links to other sectors stay.
                cell: (row) => (
                  <RemoveButton
                    label={`Remover ${nomeDoPerfil(row.user_id, usuarios)}`}
                    onClick={() => remove.mutate(row.id)}
                  />
                ),
              },
            ]}
          />
        )}
      </QueryState>
    </div>
  );
}
