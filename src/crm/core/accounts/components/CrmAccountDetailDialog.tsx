/*
 * Shows one account in a dialog: key figures on top, then tabs with its data, timeline, contacts,
 * deals and documents. The outer component handles opening and the title, and mounts the details
 * only when there is an account. The details load contacts, deals and documents once and use the
 * same results for the figures, the tab counts and the card lists. A generic card list draws the
 * last three tabs, with its loading and empty states left to `QueryState`. Editing is handed back
 * to the caller.
 */
import { Button, Tabs, Text } from '@mantine/core';

import { IconBuilding, IconPencil } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { FactList } from '@/kit/lists/FactList';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { FigureRow } from '@/kit/marks/FigureRow';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { formatDate } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import type { QueryLike } from '@/shared/queryLike';
import { compareTexts, joinFilled } from '@/shared/text';
import { ColorChip } from '../../components/ColorChip';
import { PhoneLink } from '../../components/PhoneLink';
import { WebLink } from '../../components/WebLink';
import { type CrmAccount, type CrmContact, useCrmContacts } from '../../data/catalogs';
import { realPhone, webAddress } from '../../rules/fields';
import { crmAccountStatusTones, influenceTypeLabels } from '../../rules/vocabulary';
import { useCrmAccountDocuments, useCrmAccountOpportunities } from '../data/accounts';
import { nameOfAccount } from '../rules/names';
import styles from './CrmAccountDetailDialog.module.css';
import { UnifiedTimeline } from './UnifiedTimeline';

type Props = {
  /**
   * Not enough alone: without an account the dialog stays closed even when this is true.
   */
  open: boolean;
  /**
   * Called with false when the dialog closes; this component never asks to be opened.
   */
  onOpenChange: (open: boolean) => void;
  account: CrmAccount | null;
  /**
   * Receives the account shown. The dialog does not close itself on edit, so that is up to the
   * caller.
   */
  onEdit: (account: CrmAccount) => void;
};

/** What is known of a company, and all that happened with it. */
export const CrmAccountDetailDialog = ({ open, onOpenChange, account, onEdit }: Props) => (
  <ViewDialog
    opened={open && account !== null}
    onClose={() => onOpenChange(false)}
    size="52rem"
    title={
      account && (
        <span className={parts.line}>
          <IconBuilding size={21} aria-hidden />
          {nameOfAccount(account)}
        </span>
      )
    }
  >
    {account && <Details account={account} onEdit={() => onEdit(account)} />}
  </ViewDialog>
);

/**
 * A component of its own so that its query hooks run with a real account id; in the dialog above
 * the account may still be null.
 */
function Details({ account, onEdit }: { account: CrmAccount; onEdit: () => void }) {
  // This hook takes no account, so the contacts are narrowed down here, whereas deals and
  // documents are asked for by account id.
  const everybody = useCrmContacts();
  const deals = useCrmAccountOpportunities(account.id);
  const documents = useCrmAccountDocuments(account.id);
  // Stays undefined while the contacts are not there, which `count` turns into a dash. An account
  // without contacts gives an empty list and so 0.
  const contacts = everybody.data && contactsOf(account, everybody.data);
  // The figure on top counts and sums these open deals, while the tab counts all of them: with
  // five deals of which two are open, the figure says 2 and the tab 5.
  const open = deals.data?.filter(({ status }) => status === 'open');
  // What could not be read is no zero.
  const count = (list: readonly unknown[] | undefined) => list?.length ?? '–';
  // A deal without a value adds 0, so 1000, null and 500 give 1500. While the deals are unread the
  // result is undefined, not 0, and is shown as a dash.
  const value = open?.reduce((sum, deal) => sum + (deal.value ?? 0), 0);
  // With `keepMounted={false}` a panel exists only while its tab is chosen, so the timeline makes
  // its query when its tab is opened. The other queries sit above the tabs because their counts
  // show from the start.
  return (
    <div className={styles.details}>
      <FigureRow
        figures={[
          { key: 'contatos', title: 'Contatos', value: count(contacts) },
          { key: 'abertas', title: 'Oportunidades', value: count(open) },
          { key: 'valor', title: 'Valor Aberto', value: value === undefined ? '–' : formatMoney(value) },
          { key: 'documentos', title: 'Documentos', value: count(documents.data) },
        ]}
      />
      <Tabs defaultValue="informacoes" keepMounted={false}>
        <Tabs.List className={styles.tabs}>
          <Tabs.Tab value="informacoes">Informações</Tabs.Tab>
          <Tabs.Tab value="timeline">Timeline</Tabs.Tab>
          <Tabs.Tab value="contatos">Contatos ({count(contacts)})</Tabs.Tab>
          <Tabs.Tab value="oportunidades">Oportunidades ({count(deals.data)})</Tabs.Tab>
          <Tabs.Tab value="documentos">Documentos ({count(documents.data)})</Tabs.Tab>
        </Tabs.List>
        <Tabs.Panel value="informacoes" pt="md">
          <Information account={account} />
        </Tabs.Panel>
        <Tabs.Panel value="timeline" pt="xs">
          <UnifiedTimeline accountId={account.id} maxHeight={460} />
        </Tabs.Panel>
        <Tabs.Panel value="contatos" pt="md">
          <Cards
            query={everybody}
            itemsOf={(all) => contactsOf(account, all)}
            empty="Nenhum contato vinculado a esta conta"
          >
            {(contact) => <ContactCard contact={contact} />}
          </Cards>
        </Tabs.Panel>
        <Tabs.Panel value="oportunidades" pt="md">
          <Cards query={deals} empty="Nenhuma oportunidade vinculada a esta conta">
            {({ title, stage, value: worth, probability }) => (
              <>
                <div>
                  <strong>{title}</strong>
                  {stage && <ColorChip color={stage.color} label={stage.name} />}
                </div>
                <div>
                  <strong data-figures>{formatMoney(worth ?? 0)}</strong>
                  {Boolean(probability) && <small>{probability}% probabilidade</small>}
                </div>
              </>
            )}
          </Cards>
        </Tabs.Panel>
        <Tabs.Panel value="documentos" pt="md">
          <Cards query={documents} empty="Nenhum documento vinculado a esta conta">
            {({ nome, tipo, status, arquivo_url }) => (
              <>
                <div>
                  <strong>{nome}</strong>
                  <small>{joinFilled([tipo, status], ' • ')}</small>
                </div>
                {webAddress(arquivo_url) && <WebLink address={arquivo_url} label="Abrir" />}
              </>
            )}
          </Cards>
        </Tabs.Panel>
      </Tabs>
      <Button variant="default" leftSection={<IconPencil size={18} aria-hidden />} onClick={onEdit}>
        Editar
      </Button>
    </div>
  );
}

/**
 * `filter` makes a new array first, so `sort` does not reorder the list held by the query.
 * Principal contacts come first: with Ana ordinary and Bruno principal, the difference puts Bruno
 * ahead despite the alphabet. Contacts equal in that respect give 0 and fall through to the
 * comparison by name, where a missing name counts as empty text.
 */
const contactsOf = ({ id }: CrmAccount, contacts: readonly CrmContact[]) =>
  contacts
    .filter(({ account_id }) => account_id === id)
    .sort(
      (a, b) => Number(b.is_principal) - Number(a.is_principal) || compareTexts(a.name ?? '', b.name ?? ''),
    );

function ContactCard({ contact }: { contact: CrmContact }) {
  // An empty name is replaced as well as a missing one, an influence type without a label appears
  // as stored, and a phone that `realPhone` rejects reads `Sem telefone`.
  const { name, is_principal, tipo_influencia: kind, cargo, departamento, phone, email } = contact;
  return (
    <>
      <div>
        <strong>{name || 'Sem nome'}</strong>
        <span className={parts.toolbar}>
          {is_principal && <StatusPill size="sm" tone="info" label="Principal" />}
          {kind && <StatusPill size="sm" tone="neutral" label={influenceTypeLabels[kind] ?? kind} />}
        </span>
        <small>{joinFilled([cargo, departamento], ' - ')}</small>
      </div>
      <div>
        <span>{realPhone(phone) ? <PhoneLink phone={phone} /> : 'Sem telefone'}</span>
        {email && <small>{email}</small>}
      </div>
    </>
  );
}

/**
 * `Row` is what the query delivers and `Item` what a card draws. `Item` needs an `id`, as it
 * becomes the key of the list entry.
 */
type CardsProps<Row, Item extends { id: string }> = {
  query: QueryLike<Row[]>;
  itemsOf?: (rows: Row[]) => Item[];
  empty: string;
  children: (item: Item) => ReactNode;
};

/**
 * Without `itemsOf` the rows themselves are the items. The cast hides from the type checker that
 * this fits only when `Item` is `Row`, so a caller with another item type must pass `itemsOf`.
 */
function Cards<Row extends { id: string }, Item extends { id: string } = Row>({
  query,
  itemsOf = (rows) => rows as unknown as Item[],
  empty,
  children,
}: CardsProps<Row, Item>) {
  // Emptiness is judged after `itemsOf`: if contacts exist but none belongs to this account, the
  // empty message appears. `itemsOf` runs for this test and again for drawing, so it should stay
  // cheap and must not alter the rows.
  return (
    <QueryState query={query} isEmpty={(rows) => itemsOf(rows).length === 0} empty={{ title: empty }}>
      {(rows) => (
        <ul className={styles.cards}>
          {itemsOf(rows).map((item) => (
            <li key={item.id}>{children(item)}</li>
          ))}
        </ul>
      )}
    </QueryState>
  );
}

/**
 * Sections without content are left out: contact, address and notes appear when something is
 * stored for them, while company data and additional information are always there.
 */
function Information({ account }: { account: CrmAccount }) {
  const { endereco, numero, complemento, bairro, cidade, uf, cep, setor, porte, status } = account;
  // `Rua A`, `10` and `Sala 2` become `Rua A, 10 - Sala 2`. Without a street the number and
  // complement are not shown either.
  const street = endereco && joinFilled([joinFilled([endereco, numero], ', '), complemento], ' - ');
  // Built like the street and bound to the city: without `cidade`, state and CEP are left out. The
  // inner check on `cep` avoids a bare `CEP:` label when there is no code.
  const city = cidade && joinFilled([cidade, uf, cep && `CEP: ${cep}`], ' - ');
  const hasContact = [
    account.telefone,
    account.email,
    account.website,
    account.linkedin,
    account.instagram,
  ].some(Boolean);
  // The address section opens for a street or a city; `bairro` alone does not open it. Each filled
  // part becomes a line, and its text serves as the key.
  return (
    <div className={styles.sections}>
      <Section title="Dados da Empresa">
        <FactList
          facts={[
            ['Razão Social', account.razao_social],
            ['Nome Fantasia', account.nome_fantasia],
            ['CNPJ', account.cnpj],
          ]}
        />
        <div className={parts.toolbar}>
          <StatusPill {...(crmAccountStatusTones[status] ?? { tone: 'neutral', label: '' })} />
          {setor && <StatusPill tone="neutral" label={setor} />}
          {porte && <StatusPill tone="neutral" label={porte} />}
        </div>
      </Section>
      {hasContact && (
        <Section title="Contato">
          <FactList
            facts={[
              ['Telefone', realPhone(account.telefone) && <PhoneLink phone={account.telefone} />],
              ['E-mail', account.email],
              ['Website', account.website && <WebLink address={account.website} />],
              ['LinkedIn', account.linkedin && <WebLink address={account.linkedin} label="LinkedIn" />],
              ['Instagram', account.instagram],
            ]}
          />
        </Section>
      )}
      {(endereco || cidade) && (
        <Section title="Endereço">
          {[street, bairro, city].filter(Boolean).map((line) => (
            <Text key={line}>{line}</Text>
          ))}
        </Section>
      )}
      <Section title="Informações Adicionais">
        <FactList
          facts={[
            ['Origem', account.origem],
            ['Primeiro contato:', formatDate(account.data_primeiro_contato)],
            ['Valor Total de Negócios', formatMoney(account.valor_total_negocios ?? 0)],
          ]}
        />
      </Section>
      {account.observacoes && (
        <Section title="Observações">
          <Text className={styles.notes}>{account.observacoes}</Text>
        </Section>
      )}
    </div>
  );
}
