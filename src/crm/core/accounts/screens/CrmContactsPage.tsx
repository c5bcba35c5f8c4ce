/*
 * Shows the CRM's contacts in a searchable table, with one dialog for creating and editing. Two
 * lists are read: the contacts fill the rows, and the accounts give the names of the companies
 * they are linked to. Those names serve both the search and the Conta column, so what is seen can
 * also be found. Deletion first counts what goes along, then asks, then deletes.
 */
import { ActionIcon, Button, Group } from '@mantine/core';
import { IconAddressBook, IconBuilding, IconPencil, IconPlus, IconTrash } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { confirmDeletion, withAlong } from '@/kit/dialogs/confirmAction';
import { SearchField } from '@/kit/fields/SearchField';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import type { TableColumn } from '@/kit/lists/tableView';
import { UnreadNote } from '@/kit/lists/UnreadNote';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { textFinder } from '@/shared/text';
import { CrmPage } from '../../components/CrmPage';
import { MailText } from '../../components/MailText';
import { PhoneLink } from '../../components/PhoneLink';
import { WebLink } from '../../components/WebLink';
import { type CrmContact, useCrmAccounts, useCrmContacts } from '../../data/catalogs';
import { realPhone } from '../../rules/fields';
import { contactClassificationLabels, influenceTypeLabels } from '../../rules/vocabulary';
import { CrmContactDialog } from '../components/CrmContactDialog';
import { countGoneWithContact, useDeleteCrmContact } from '../data/contacts';
import { nameOfAccount } from '../rules/names';

const nothing = { icon: IconAddressBook, title: 'Nenhum contato encontrado' };

export function CrmContactsPage() {
  const contacts = useCrmContacts();
  const accounts = useCrmAccounts();
  const remove = useDeleteCrmContact();
  const [search, setSearch] = useAddressSearch();
  const [open, setOpen] = useState(false);
  // Null stands for a new contact; a click on a row or its pencil puts that contact here.
  const [editing, setEditing] = useState<CrmContact | null>(null);
  // Maps account ids to names, so a row needs one lookup instead of a search through the accounts.
  // Before the accounts arrive, the map is empty.
  const accountNames = useMemo(
    () => new Map(accounts.data?.map((account) => [account.id, nameOfAccount(account)])),
    [accounts.data],
  );
  // A linked account wins over the free text: a contact with an account_id is found by that
  // account's name and not by its company_name. The names are a dependency because they may arrive
  // after the contacts, and the finder must then be rebuilt.
  const find = useMemo(
    () =>
      textFinder(contacts.data ?? [], ({ name, phone, email, cargo, account_id, company_name }) => [
        ...[name, phone, email, cargo],
        account_id ? accountNames.get(account_id) : company_name,
      ]),
    [contacts.data, accountNames],
  );
  const found = find(search);

  // Both states are set together, so the dialog opens with the right contact, or with null for a
  // new one.
  function edit(contact: CrmContact | null) {
    setEditing(contact);
    setOpen(true);
  }

  // Unlike an account, a contact takes messages, notes and timeline entries along, so the question
  // carries their count. The counting is handed over as a function, not as a finished text, so the
  // dialog need not wait for it here.
  async function askToDelete({ id }: CrmContact) {
    const isSure = await confirmDeletion({
      title: 'Excluir contato?',
      message: withAlong('Tem certeza que deseja excluir este contato?', () => countGoneWithContact(id)),
    });
    if (isSure) remove.mutate(id);
  }

  // Built inside the component, because the cells use accountNames and the handlers for editing
  // and deleting.
  const columns: TableColumn<CrmContact>[] = [
    {
      key: 'nome',
      title: 'Nome',
      isMain: true,
      onPhone: 'title',
      // Sorts by the stored name, not by the dash that stands in for a missing one.
      sortBy: ({ name }) => name,
      cell: ({ name, is_principal }) => (
        <span className={parts.toolbar}>
          {name || '-'}
          {is_principal && <StatusPill size="sm" tone="info" label="Principal" />}
        </span>
      ),
    },
    {
      key: 'contato',
      title: 'Contato',
      // A phone field may hold text that realPhone does not accept; then no link is made and 'Sem
      // telefone' is shown.
      cell: ({ phone, email, linkedin }) => (
        <>
          <div>{realPhone(phone) ? <PhoneLink phone={phone} /> : 'Sem telefone'}</div>
          {email && (
            <div className={parts.quiet}>
              <MailText email={email} />
            </div>
          )}
          {linkedin && <WebLink address={linkedin} label="LinkedIn" />}
        </>
      ),
    },
    {
      key: 'cargo',
      title: 'Cargo',
      cell: ({ cargo, departamento }) => (
        <>
          <div>{cargo || '-'}</div>
          {departamento && <div className={parts.quiet}>{departamento}</div>}
        </>
      ),
    },
    {
      key: 'conta',
      title: 'Conta',
      // Follows the same rule as the search, with the linked account before the free text. While
      // the accounts are unread, a linked contact shows the icon without a name, and the note
      // above the table covers that case.
      cell: ({ account_id, company_name }) =>
        account_id || company_name ? (
          <Group gap={6} wrap="nowrap" display="inline-flex">
            <IconBuilding size={17} aria-hidden style={{ flex: 'none' }} />
            {account_id ? accountNames.get(account_id) : company_name}
          </Group>
        ) : (
          '-'
        ),
    },
    {
      key: 'influencia',
      title: 'Influência',
      // No influence leaves the cell blank, and a kind without a label shows its raw value.
      cell: ({ tipo_influencia: kind }) =>
        kind && <StatusPill size="sm" tone="neutral" label={influenceTypeLabels[kind] ?? kind} />,
    },
    {
      key: 'classificacao',
      title: 'Classificação',
      // The neutral fallback keeps a classification outside the vocabulary visible instead of
      // spreading undefined into the pill.
      cell: ({ classification }) => (
        <StatusPill
          size="sm"
          {...(contactClassificationLabels[classification] ?? { tone: 'neutral', label: classification })}
        />
      ),
    },
    {
      key: 'acoes',
      title: 'Ações',
      align: 'right',
      onPhone: 'corner',
      // A contact may have no name, so the spoken label falls back to the phone to tell the
      // buttons of different rows apart.
      cell: (contact) => (
        <Group gap={0} justify="flex-end" wrap="nowrap">
          <ActionIcon aria-label={`Editar ${contact.name || contact.phone}`} onClick={() => edit(contact)}>
            <IconPencil size={19} aria-hidden />
          </ActionIcon>
          <ActionIcon
            aria-label={`Excluir ${contact.name || contact.phone}`}
            onClick={() => askToDelete(contact)}
          >
            <IconTrash size={19} aria-hidden />
          </ActionIcon>
        </Group>
      ),
    },
  ];

  // QueryState waits on the contacts alone, so trouble with the accounts does not hide the table;
  // UnreadNote receives that query instead. Here a row click opens the form straight away, as
  // there is no separate detail dialog. A search without matches shows the same empty state as an
  // empty list.
  return (
    <CrmPage
      title="Contatos"
      subtitle="Gerencie seus contatos do CRM"
      actions={
        <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => edit(null)}>
          Novo Contato
        </Button>
      }
      search={<SearchField value={search} onChange={setSearch} placeholder="Buscar contatos..." />}
    >
      <UnreadNote what="Os nomes das empresas" queries={[accounts]} />
      <QueryState query={contacts} isEmpty={() => found.length === 0} empty={nothing}>
        {() => (
          <DataTable
            label="Contatos"
            columns={columns}
            rows={found}
            rowKey={({ id }) => id}
            onRowClick={edit}
          />
        )}
      </QueryState>
      <CrmContactDialog open={open} onOpenChange={setOpen} contact={editing} />
    </CrmPage>
  );
}
