/*
 * Lists the links between logins and customers, narrowed by a typed search and a status chip, with
 * actions to switch a link on or off, remove it or start a new one. One query delivers the whole
 * list and the filtering happens here in memory, so the chip counts cover every loaded link while
 * the table holds only those that fit. Search text and status come from the address hooks, whereas
 * the open state of the dialog is local to the component. Changes go out through the mutation
 * hooks of the data module.
 */
import { ActionIcon, Button, Group, Text } from '@mantine/core';
import { IconLink, IconPower, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { FilterChips } from '@/kit/fields/FilterChips';
import { SearchField } from '@/kit/fields/SearchField';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import { TwoLines } from '@/kit/lists/TwoLines';
import type { TableColumn } from '@/kit/lists/tableView';
import { Section } from '@/kit/page/Section';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { activeColumn } from '@/kit/records/recordCells';
import { formatDate } from '@/shared/dates';
import { matchesSearch } from '@/shared/text';
import {
  type ClienteUsuario,
  useClientesUsuarios,
  useToggleClienteUsuarioAtivo,
  useUnlinkClienteUsuario,
} from '../data/clientesUsuarios';
import { VincularClienteDialog } from './VincularClienteDialog';

type Situation = 'todos' | 'ativo' | 'inativo';

const fits = (link: ClienteUsuario, situation: Situation, text: string) =>
  (situation === 'todos' || link.ativo === (situation === 'ativo')) &&
  matchesSearch([link.cliente?.razao_social, link.cliente?.codigo, link.usuario_email], text);

/** Which login orders through the portal for which customer. */
export function ClientesB2BSection() {
  const links = useClientesUsuarios();
  const toggle = useToggleClienteUsuarioAtivo();
  const unlink = useUnlinkClienteUsuario();
  const [text, setText] = useAddressSearch();
  const [situation, setSituation] = useAddressParam<Situation>('situacao', 'todos');
  const [isLinking, setIsLinking] = useState(false);
  // The empty list lets the counting and filtering below run before any data is there. Whether the
  // data has arrived must therefore be asked of links.data, not of the length of this list.
  const all = links.data ?? [];
  // Counted before filtering, so the chips keep their numbers while somebody types. With 10 links
  // of which 7 are active they read 10, 7 and 10 - 7 = 3.
  const active = all.filter(({ ativo }) => ativo).length;
  // Links that could not be read are not none.
  const counted = (count: number) => (links.data ? ` (${count})` : '');
  // A search of spaces alone does not count as a filter, so it does not bring up the line with the
  // number shown.
  const isFiltered = situation !== 'todos' || text.trim() !== '';
  const shown = all.filter((link) => fits(link, situation, text));

  const columns: TableColumn<ClienteUsuario>[] = [
    {
      key: 'cliente',
      title: 'Cliente',
      isMain: true,
      cell: ({ cliente }) => <TwoLines main={cliente?.razao_social} detail={cliente?.codigo} />,
    },
    { key: 'usuario', title: 'Usuário', cell: ({ usuario_email }) => usuario_email },
    { key: 'data', title: 'Data Vínculo', cell: ({ created_at }) => formatDate(created_at) },
    activeColumn(),
    {
      key: 'acoes',
      title: 'Ações',
      align: 'right',
      onPhone: 'corner',
      // Each mutation is shared by all rows, so a pending toggle disables every row's power
      // button, and a pending removal every bin. The toggle sends the wanted state rather than a
      // request to flip. Removal also needs user_id, because unlinking looks for other links of
      // the same login.
      cell: ({ id, user_id, ativo, usuario_email }) => (
        <Group gap={0} justify="flex-end" wrap="nowrap">
          <ActionIcon
            title={ativo ? 'Desativar' : 'Ativar'}
            aria-label={`${ativo ? 'Desativar' : 'Ativar'} ${usuario_email}`}
            disabled={toggle.isPending}
            onClick={() => toggle.mutate({ id, ativo: !ativo })}
          >
            <IconPower size={19} aria-hidden />
          </ActionIcon>
          <ActionIcon
            title="Excluir"
            aria-label={`Excluir vínculo de ${usuario_email}`}
            disabled={unlink.isPending}
            onClick={() => unlink.mutate({ id, user_id })}
          >
            <IconTrash size={19} aria-hidden />
          </ActionIcon>
        </Group>
      ),
    },
  ];

  // Emptiness is judged by the filtered rows, but the message by the full list: 0 of 0 invites the
  // user to create a link, 0 of 12 says that the filters match nothing.
  return (
    <Section
      plain
      title="Clientes B2B"
      description="Vincule usuários a clientes para acesso ao portal B2B"
      actions={
        <Button leftSection={<IconLink size={18} aria-hidden />} onClick={() => setIsLinking(true)}>
          Vincular Usuário
        </Button>
      }
    >
      <SearchField value={text} onChange={setText} placeholder="Pesquisar por cliente ou email..." />
      <FilterChips
        label="Status"
        value={situation}
        onChange={setSituation}
        options={[
          { value: 'todos', label: `Todos${counted(all.length)}` },
          { value: 'ativo', label: `Ativos${counted(active)}` },
          { value: 'inativo', label: `Inativos${counted(all.length - active)}` },
        ]}
      />
      {isFiltered && links.data && (
        <Text c="dimmed" size="sm">
          Exibindo {shown.length} de {all.length} vínculos
        </Text>
      )}
      <QueryState
        query={links}
        isEmpty={() => shown.length === 0}
        empty={{
          title:
            all.length === 0
              ? 'Nenhum vínculo cadastrado. Clique em "Vincular Usuário" para começar.'
              : 'Nenhum vínculo encontrado com os filtros aplicados.',
        }}
      >
        {() => (
          <DataTable label="Vínculos" columns={columns} rows={shown} rowKey={({ id }) => id} pageSize={20} />
        )}
      </QueryState>
      <VincularClienteDialog open={isLinking} onOpenChange={setIsLinking} />
    </Section>
  );
}
