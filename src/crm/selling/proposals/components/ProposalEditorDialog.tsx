/*
 * Edits a new or stored proposal as a form in local state, and nothing is written until it is
 * submitted. The form as it stood at opening is kept apart, to tell whether anything changed and
 * to work out the columns of an update. Item rows hold no state: each edit goes up as a whole new
 * item, which replaces the one with the same id. The total at the foot is derived from the items
 * on each render.
 */
import { ActionIcon, Button, Textarea, TextInput } from '@mantine/core';
import { IconPlus, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import {
  accountOption,
  type CrmContact,
  useCrmAccounts,
  useCrmContactsByName,
} from '@/crm/core/data/catalogs';
import { realPhone } from '@/crm/core/rules/fields';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { DateField } from '@/kit/fields/DateField';
import { DecimalField } from '@/kit/fields/DecimalField';
import { PercentField } from '@/kit/fields/PercentField';
import { Section } from '@/kit/page/Section';
import { SelectField } from '@/kit/pickers/SelectField';
import { newId } from '@/shared/ids';
import { formatMoney } from '@/shared/money';
import { notice } from '@/shared/notices';
import { joinFilled } from '@/shared/text';
import {
  type Proposal,
  useCreateCrmProposal,
  useProposalProducts,
  useUpdateCrmProposal,
} from '../data/proposals';
import {
  editedProposalColumns,
  emptyProposal,
  formOf,
  lineTotal,
  newProposalColumns,
  type ProposalForm,
  type ProposalItem,
  proposalTotal,
} from '../rules/proposal';
import styles from './ProposalEditorDialog.module.css';

/**
 * A contact without a name is listed by its phone. The phone becomes a keyword only where
 * realPhone returns one, and null turns into undefined because these fields are optional.
 */
const contactWithEmail = ({ id, name, phone, email }: CrmContact) => ({
  value: id,
  label: name || phone,
  description: email ?? undefined,
  keywords: realPhone(phone) ?? undefined,
});

/**
 * A null proposal means a new one. That decides the starting form, the wording of the dialog and
 * which write submit calls.
 */
type Props = { proposal: Proposal | null; onClose: () => void };

/** Mounted anew for each proposal, and for an edit only once it was read. */
export function ProposalEditorDialog({ proposal, onClose }: Props) {
  // State without a setter, so it stays as it was at mount even if the proposal prop is read anew
  // while the dialog is open. Following the prop would compare the user's form with values the
  // user never started from.
  const [stored] = useState(() => (proposal ? formOf(proposal) : emptyProposal));
  // The total as it was at opening, frozen for the same reason and handed to editedProposalColumns
  // together with the form of that moment.
  const [storedTotal] = useState(proposal?.total_value ?? 0);
  const [form, setForm] = useState(stored);
  // The id is made once per mount, not per submit. A second try after a failed one asks for the
  // same row, so it cannot add the proposal twice under two ids.
  const [id] = useState(newId);
  const contacts = useCrmContactsByName();
  const accounts = useCrmAccounts();
  const products = useProposalProducts();
  const create = useCreateCrmProposal();
  const update = useUpdateCrmProposal();
  // Builds on the state before it and not on the form of this render, so two changes that land
  // before the next render are both kept.
  const change = (changes: Partial<ProposalForm>) => setForm((before) => ({ ...before, ...changes }));
  const changeItems = (next: (items: ProposalItem[]) => ProposalItem[]) =>
    setForm((before) => ({ ...before, items: next(before.items) }));

  // A title of blanks only, such as "  ", is trimmed to nothing and refused before any write, and
  // the dialog stays open. Otherwise the promise of the write goes to closeWhenDone along with
  // onClose.
  function submit() {
    if (!form.title.trim()) return notice.error('Título é obrigatório');
    return closeWhenDone(
      proposal
        ? update.mutateAsync({
            id: proposal.id,
            ...editedProposalColumns(form, stored, storedTotal),
          })
        : create.mutateAsync({ id, ...newProposalColumns(form) }),
      onClose,
    );
  }

  // Whether the form changed is judged by its serialised content, not by object identity: typing a
  // letter and deleting it again counts as unchanged. The order of the items counts too.
  return (
    <FormDialog
      opened
      onClose={onClose}
      title={proposal ? 'Editar Proposta' : 'Nova Proposta'}
      submitLabel={proposal ? 'Salvar Alterações' : 'Criar Proposta'}
      size="xl"
      changed={JSON.stringify(form) !== JSON.stringify(stored)}
      onSubmit={submit}
    >
      <TextInput
        label="Título da Proposta"
        required
        placeholder="Ex: Proposta Comercial - Empresa XYZ"
        value={form.title}
        onChange={({ currentTarget }) => change({ title: currentTarget.value })}
      />
      <div className={styles.parties}>
        <SelectField
          label="Contato"
          placeholder="Buscar contato..."
          emptyText="Nenhum contato encontrado."
          query={contacts}
          toOption={contactWithEmail}
          value={form.contact_id}
          valueLabel={proposal?.contact?.name ?? undefined}
          onChange={(contact_id) => change({ contact_id })}
          clearable
        />
        <SelectField
          label="Empresa"
          placeholder="Buscar empresa..."
          emptyText="Nenhuma empresa encontrada."
          query={accounts}
          toOption={accountOption}
          value={form.account_id}
          valueLabel={proposal?.account?.razao_social}
          onChange={(account_id) => change({ account_id })}
          clearable
        />
        <DateField
          label="Validade"
          value={form.valid_until}
          onChange={(valid_until) => change({ valid_until })}
          clearable
        />
      </div>
      <Section
        title="Itens da Proposta"
        actions={
          <Button
            variant="default"
            leftSection={<IconPlus size={18} aria-hidden />}
            onClick={() => changeItems((items) => [...items, newItem()])}
          >
            Adicionar Item
          </Button>
        }
      >
        {form.items.length === 0 && (
          <p className={styles.none}>Nenhum item adicionado. Clique em "Adicionar Item" para começar.</p>
        )}
        {form.items.map((item, index) => (
          <ItemFields
            key={item.id}
            item={item}
            place={index + 1}
            products={products}
            onChange={(next) => changeItems((items) => items.map((one) => (one.id === item.id ? next : one)))}
            onRemove={() => changeItems((items) => items.filter((one) => one.id !== item.id))}
          />
        ))}
        <strong className={styles.total}>Total: {formatMoney(proposalTotal(form.items))}</strong>
      </Section>
      <Textarea
        label="Observações"
        placeholder="Termos, condições ou observações adicionais..."
        autosize
        minRows={4}
        value={form.notes}
        onChange={({ currentTarget }) => change({ notes: currentTarget.value })}
      />
    </FormDialog>
  );
}

const newItem = (): ProposalItem => ({
  id: newId(),
  description: '',
  quantity: 1,
  unit_price: 0,
  discount_percent: 0,
  total_price: 0,
});

type ItemProps = {
  item: ProposalItem;
  /**
   * Counted from 1 and used for the labels read aloud. It shifts when an earlier line is removed,
   * so it must not serve to find an item.
   */
  place: number;
  /**
   * The query is made once in the dialog and shared by the rows, which show its loading state and
   * search its data.
   */
  products: ReturnType<typeof useProposalProducts>;
  onChange: (item: ProposalItem) => void;
  onRemove: () => void;
};

function ItemFields({ item, place, products, onChange, onRemove }: ItemProps) {
  // Merges first and computes the line total from the merged item. When the quantity goes from 2
  // to 3, lineTotal must be given the 3; worked out from the old item, the total would lag one
  // edit behind.
  const change = (changes: Partial<ProposalItem>) => {
    const next = { ...item, ...changes };
    onChange({ ...next, total_price: lineTotal(next) });
  };

  function pick(id: string | null) {
    // Finds nothing when the choice was cleared, when the products are not loaded yet, or when the
    // id is not among them. All three cases lead to the free text branch below.
    const product = products.data?.find((one) => one.id === id);
    if (product) {
      const { codigo, nome, preco_base } = product;
      // Name and price are copied into the line, where they can still be edited, and replace what
      // was typed before. Code "A1" and name "Mix" give "A1 - Mix". A product without a base price
      // starts at 0, while quantity and discount stay.
      return change({
        produto_id: product.id,
        description: joinFilled([codigo, nome], ' - '),
        unit_price: preco_base ?? 0,
      });
    }
    // Takes the key out altogether, which the merge in change cannot do. Description, quantity,
    // price and discount stay as they are, so the line total still holds and onChange is called
    // directly.
    const { produto_id: _, ...freeText } = item;
    onChange(freeText);
  }

  // Emptied number fields count as 0, so the line total is worked out from numbers even while a
  // field stands blank.
  return (
    <fieldset className={styles.item} aria-label={`Item ${place}`}>
      <div className={styles.product}>
        <SelectField
          label="Produto"
          placeholder="Texto livre"
          emptyText="Nenhum produto encontrado."
          query={products}
          toOption={({ id, codigo, nome, preco_base }) => ({
            value: id,
            label: nome,
            description: `${codigo} · ${formatMoney(preco_base ?? 0)}`,
          })}
          value={item.produto_id ?? null}
          valueLabel={item.description}
          onChange={pick}
          clearable
        />
      </div>
      <div className={styles.description}>
        <TextInput
          label="Descrição"
          placeholder="Descrição do item"
          value={item.description}
          onChange={({ currentTarget }) => change({ description: currentTarget.value })}
        />
      </div>
      <DecimalField
        label="Qtd"
        min={0}
        maxDigits={3}
        value={item.quantity}
        onChange={(quantity) => change({ quantity: quantity ?? 0 })}
      />
      <DecimalField
        label="Preço Unit."
        leftSection="R$"
        min={0}
        maxDigits={4}
        minDigits={2}
        value={item.unit_price}
        onChange={(price) => change({ unit_price: price ?? 0 })}
      />
      <PercentField
        label="Desc. %"
        value={item.discount_percent}
        onChange={(discount) => change({ discount_percent: discount ?? 0 })}
      />
      <div className={styles.sum}>
        <span>Total</span>
        <b>{formatMoney(item.total_price)}</b>
      </div>
      <ActionIcon
        color="red"
        size="lg"
        className={styles.remove}
        aria-label={`Remover item ${place}`}
        onClick={onRemove}
      >
        <IconTrash size={19} aria-hidden />
      </ActionIcon>
    </fieldset>
  );
}
