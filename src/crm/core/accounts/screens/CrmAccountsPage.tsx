/*
 * Shows the company's accounts in a searchable table and opens the dialogs to view, create, edit
 * and delete them. The list comes from useCrmAccounts, is narrowed by the search text and feeds
 * both the table and the detail dialog. Creating and editing share one form dialog, told apart by
 * the account in editing. Deletion asks first and then goes through useDeleteCrmAccount.
 */
import { ActionIcon, Button, Group } from '@mantine/core';
import { IconBuilding, IconPencil, IconPlus, IconTrash } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { SearchField } from '@/kit/fields/SearchField';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import type { TableColumn } from '@/kit/lists/tableView';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { formatMoney } from '@/shared/money';
import { joinFilled, textFinder } from '@/shared/text';
import { CrmPage } from '../../components/CrmPage';
import { MailText } from '../../components/MailText';
import { PhoneLink } from '../../components/PhoneLink';
import { type CrmAccount, useCrmAccounts } from '../../data/catalogs';
import { crmAccountStatusTones } from '../../rules/vocabulary';
import { CrmAccountDetailDialog } from '../components/CrmAccountDetailDialog';
import { CrmAccountFormDialog } from '../components/CrmAccountFormDialog';
import { useDeleteCrmAccount } from '../data/accounts';
import { nameOfAccount } from '../rules/names';

const nothing = { icon: IconBuilding, title: 'Nenhuma conta encontrada' };

/**
 * These columns need nothing from the page's state, so they stand outside the component and are
 * built once. The actions column needs its handlers and is added inside.
 */
const facts: TableColumn<CrmAccount>[] = [
  {
    key: 'nome',
    title: 'Conta',
    isMain: true,
    onPhone: 'title',
    sortBy: nameOfAccount,
    // The razao_social gets a second line only beside a nome_fantasia; without one it is already
    // the main text and would appear twice.
    cell: (account) => (
      <>
        {nameOfAccount(account)}
        {account.nome_fantasia && <div className={parts.quiet}>{account.razao_social}</div>}
      </>
    ),
  },
  {
    key: 'cnpj',
    title: 'CNPJ',
    width: 170,
    cell: ({ cnpj }) => <span style={{ whiteSpace: 'nowrap' }}>{cnpj || '-'}</span>,
  },
  {
    key: 'contato',
    title: 'Contato',
    // The dash appears only when both phone and e-mail are missing. With an e-mail alone, the
    // expression gives false, which React does not draw.
    cell: ({ telefone, email }) => (
      <>
        <div>{telefone ? <PhoneLink phone={telefone} /> : !email && '-'}</div>
        {email && (
          <div className={parts.quiet}>
            <MailText email={email} />
          </div>
        )}
      </>
    ),
  },
  {
    key: 'cidade',
    title: 'Cidade',
    sortBy: ({ cidade }) => cidade,
    cell: ({ cidade, uf }) => (
      <span style={{ whiteSpace: 'nowrap' }}>{joinFilled([cidade, uf], ' - ') || '-'}</span>
    ),
  },
  {
    key: 'status',
    title: 'Status',
    sortBy: ({ status }) => status,
    // A status without an entry in the tones still shows, as a neutral pill with its raw text.
    cell: ({ status }) => (
      <StatusPill size="sm" {...(crmAccountStatusTones[status] ?? { tone: 'neutral', label: status })} />
    ),
  },
  {
    key: 'valor',
    title: 'Negócios',
    align: 'right',
    // Sorts by the raw value, because formatted money would sort as text.
    sortBy: ({ valor_total_negocios }) => valor_total_negocios,
    cell: ({ valor_total_negocios }) => formatMoney(valor_total_negocios),
  },
];

export function CrmAccountsPage() {
  const accounts = useCrmAccounts();
  const remove = useDeleteCrmAccount();
  const [search, setSearch] = useAddressSearch();
  const [isFormOpen, setIsFormOpen] = useState(false);
  // Null makes the form start a new account.
  const [editing, setEditing] = useState<CrmAccount | null>(null);
  // Keeps the id rather than the account, so the detail dialog takes its data from the current
  // list and follows a fresh read.
  const [viewedId, setViewedId] = useState<string | null>(null);
  // The finder is rebuilt when the accounts change and not at each keystroke. While they load it
  // works on an empty list.
  const find = useMemo(
    () =>
      textFinder(accounts.data ?? [], (account) => [
        account.razao_social,
        account.nome_fantasia,
        account.cnpj,
        account.email,
        account.telefone,
        account.cidade,
      ]),
    [accounts.data],
  );
  const found = find(search);

  // Sets the account along with opening the form, so that 'Nova Conta' after an edit does not show
  // the account edited before.
  function edit(account: CrmAccount | null) {
    setEditing(account);
    setIsFormOpen(true);
  }

  async function askToDelete(account: CrmAccount) {
    const isSure = await confirmDeletion({
      title: `Excluir ${nameOfAccount(account)}?`,
      message: 'Os contatos e as oportunidades da conta continuam, sem vínculo com ela.',
    });
    // Closing the question without agreeing leaves the account untouched.
    if (isSure) remove.mutate(account.id);
  }

  const actions: TableColumn<CrmAccount> = {
    key: 'acoes',
    title: 'Ações',
    align: 'right',
    onPhone: 'corner',
    cell: (account) => (
      <Group gap={0} justify="flex-end" wrap="nowrap">
        <ActionIcon aria-label={`Editar ${nameOfAccount(account)}`} onClick={() => edit(account)}>
          <IconPencil size={19} aria-hidden />
        </ActionIcon>
        <ActionIcon aria-label={`Excluir ${nameOfAccount(account)}`} onClick={() => askToDelete(account)}>
          <IconTrash size={19} aria-hidden />
        </ActionIcon>
      </Group>
    ),
  };

  // The empty state depends on found, so it covers a search without matches as well as a company
  // without accounts. If the viewed account is gone from the list, the detail dialog receives
  // null.
  return (
    <CrmPage
      title="Contas"
      subtitle="Empresas com que o CRM trabalha"
      actions={
        <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => edit(null)}>
          Nova Conta
        </Button>
      }
      search={<SearchField value={search} onChange={setSearch} placeholder="Buscar contas..." />}
    >
      <QueryState query={accounts} isEmpty={() => found.length === 0} empty={nothing}>
        {() => (
          <DataTable
            label="Contas"
            columns={[...facts, actions]}
            rows={found}
            rowKey={({ id }) => id}
            onRowClick={({ id }) => setViewedId(id)}
          />
        )}
      </QueryState>
      <CrmAccountDetailDialog
        open={viewedId !== null}
        onOpenChange={() => setViewedId(null)}
        account={accounts.data?.find(({ id }) => id === viewedId) ?? null}
        onEdit={(account) => {
          // Closes the details before the form opens, so the two dialogs do not stack.
          setViewedId(null);
          edit(account);
        }}
      />
      <CrmAccountFormDialog open={isFormOpen} onOpenChange={setIsFormOpen} account={editing} />
    </CrmPage>
  );
}
