/*
 * Creates or edits a deal in one form, depending on whether a deal is given. useDialogForm holds
 * the values and, for an edit, what was loaded; the catalogues fill the pickers, the chips and the
 * quick replies. The person is either a CRM contact or a sales-force customer, and the chosen type
 * decides which picker is drawn. On submit the contact and the stage are completed from the deal
 * and the stage list before the write starts. A contact can be added on the way in a second
 * dialog, which puts its id into this form.
 */
import { Button, Chip, Group, Input, Text, Textarea } from '@mantine/core';
import { IconUserPlus } from '@tabler/icons-react';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { DateField } from '@/kit/fields/DateField';
import { DecimalField } from '@/kit/fields/DecimalField';
import { MoneyField } from '@/kit/fields/MoneyField';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { useTold } from '@/kit/lists/toldFailures';
import { SelectField } from '@/kit/pickers/SelectField';
import { useDialogForm } from '@/kit/records/useDialogForm';
import { notice } from '@/shared/notices';
import { toggled } from '@/shared/toggled';
import {
  contactOption,
  useCrmContactsByName,
  useCrmQuickReplies,
  useCrmStages,
  useCrmTags,
} from '../../data/catalogs';
import { searchCustomers, useCustomerLabel } from '../data/customerSearch';
import { useCreateDeal, useUpdateDeal } from '../data/dealWrites';
import { type DealForm, dealFormDefaults, opportunityEditForm } from '../rules/dealForm';
import type { Deal } from '../rules/deals';
import styles from './DealFormDialog.module.css';
import { NewContactDialog } from './NewContactDialog';
import { QuickReplyInput } from './QuickReplyInput';

/**
 * The values are those of the form's contact_type; the form draws the contact picker for 'crm' and
 * the customer picker for the other.
 */
const contactTypes = [
  { value: 'crm', label: 'Contato CRM' },
  { value: 'cliente', label: 'Cliente Força de Vendas' },
] as const;

/** Creates a deal, or edits the one given. */
export function DealFormDialog({ open, onOpenChange, deal }: DialogState & { deal: Deal | null }) {
  // Worked out on every render from the current deal, so it may change under an open dialog. The
  // user's entries live in form, not here.
  const loaded: DealForm = deal ? opportunityEditForm(deal) : dealFormDefaults;
  // An update sends seen and seenRow along, so the write knows which state the user was looking
  // at; a creation sends newId instead.
  const { form, seen, seenRow, change, newId } = useDialogForm(open, loaded, deal);
  const [isAddingContact, setIsAddingContact] = useState(false);
  const stages = useCrmStages();
  const tags = useCrmTags();
  useTold([tags]);
  const contacts = useCrmContactsByName();
  const replies = useCrmQuickReplies();
  // The form holds just the customer's id, so the name to display is looked up separately. A
  // closed dialog passes null and has nothing to look up.
  const customerLabel = useCustomerLabel(open ? form.cliente_id : null);
  const create = useCreateDeal();
  const update = useUpdateDeal();
  const close = () => onOpenChange(false);
  // A new deal begins in the first stage, also when the stages arrive after the form.
  const stage_id = form.stage_id ?? (deal ? null : (stages.data?.[0]?.id ?? null));

  // The contact is settled here. Say the deal had contact A: if the user picks contact B, B is
  // sent; if he switches to a customer, the form's contact is null and A is sent with the
  // customer; if he clears the contact and picks no customer, null is sent and the deal loses A. A
  // new deal has no earlier contact to fall back on.
  function submit() {
    if (!form.title.trim()) return notice.error('Título é obrigatório');
    // Whoever the deal was with stays, if he turns out to belong to the customer.
    const contact_id = form.contact_id ?? (form.cliente_id ? (deal?.contact_id ?? null) : null);
    // The two computed values come after the spread so that they replace the form's own, which may
    // still be null. Without a choice a new deal gets the first stage by position, whereas an
    // edited deal without a stage keeps null and is not moved unasked.
    const filled = { ...form, contact_id, stage_id };
    // Both writes return a promise, which closeWhenDone gets together with the function that
    // closes the dialog.
    return closeWhenDone(
      deal
        ? update.mutateAsync({ ...filled, id: deal.id, loaded: seen, seenRow })
        : create.mutateAsync({ ...filled, id: newId }),
      close,
    );
  }

  // Switching the type of contact clears the contact, customer and account at once, so no link
  // chosen under one type lingers unseen under the other. The stage picker shows the computed
  // stage_id, so the user sees the default that will be sent. A general label stands in until the
  // customer's name is known. When the tags cannot be read there are no chips to toggle, and
  // form.tag_ids is submitted as loaded. An empty list and a failed one get different texts for
  // that reason.
  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={deal ? 'Editar Oportunidade' : 'Nova Oportunidade'}
      submitLabel={deal ? 'Salvar' : 'Criar'}
      // Without the stages a new deal would stand nowhere on the board.
      submitDisabled={!deal && stages.data === undefined}
      onSubmit={submit}
      size="lg"
    >
      <QuickReplyInput
        label="Título"
        required
        value={form.title}
        onChange={(title) => change({ title })}
        quickReplies={replies.data ?? []}
      />
      <div className={styles.pair}>
        <MoneyField label="Valor (R$)" value={form.value} min={0} onChange={(value) => change({ value })} />
        <DecimalField
          label="Probabilidade (%)"
          value={form.probability}
          min={0}
          max={100}
          maxDigits={0}
          onChange={(probability) => change({ probability })}
        />
      </div>
      <Input.Wrapper label="Tipo de Contato" labelElement="div">
        <SegmentedFilter
          label="Tipo de Contato"
          options={contactTypes}
          value={form.contact_type}
          onChange={(contact_type) =>
            change({ contact_type, contact_id: null, cliente_id: null, account_id: null })
          }
          fullWidth
        />
      </Input.Wrapper>
      {form.contact_type === 'crm' ? (
        <div className={styles.withButton}>
          <SelectField
            label="Contato CRM"
            query={contacts}
            toOption={contactOption}
            value={form.contact_id}
            onChange={(contact_id) => change({ contact_id })}
            placeholder="Pesquisar contato..."
            emptyText="Nenhum contato encontrado."
            clearable
          />
          <Button
            variant="default"
            leftSection={<IconUserPlus size={18} aria-hidden />}
            onClick={() => setIsAddingContact(true)}
          >
            Novo
          </Button>
        </div>
      ) : (
        <SelectField
          label="Cliente"
          search={searchCustomers}
          value={form.cliente_id}
          valueLabel={customerLabel.data ?? 'Cliente selecionado'}
          onChange={(cliente_id) => change({ cliente_id })}
          placeholder="Pesquisar cliente..."
          emptyText="Nenhum cliente encontrado."
          clearable
        />
      )}
      <div className={styles.pair}>
        <DateField
          label="Previsão de Fechamento"
          value={form.expected_close_date}
          onChange={(expected_close_date) => change({ expected_close_date })}
          clearable
        />
        <SelectField
          label="Estágio"
          query={stages}
          toOption={({ id, name }) => ({ value: id, label: name })}
          value={stage_id}
          onChange={(chosen) => change({ stage_id: chosen })}
          placeholder="Selecione um estágio"
        />
      </div>
      <Input.Wrapper label="Tags" labelElement="div">
        <Group gap="xs">
          {tags.data?.map(({ id, name, color }) => (
            <Chip
              key={id}
              size="sm"
              color={color}
              variant="outline"
              checked={form.tag_ids.includes(id)}
              onChange={() => change({ tag_ids: toggled(form.tag_ids, id) })}
            >
              {name}
            </Chip>
          ))}
          {tags.data?.length === 0 && <Text c="dimmed">Nenhuma tag disponível</Text>}
          {tags.isError && !tags.data && (
            <Text c="dimmed">As tags não puderam ser lidas; as atuais continuam.</Text>
          )}
        </Group>
      </Input.Wrapper>
      <Textarea
        label="Observações"
        autosize
        minRows={3}
        value={form.notes}
        onChange={({ currentTarget }) => change({ notes: currentTarget.value })}
      />
      <NewContactDialog
        open={isAddingContact}
        onOpenChange={setIsAddingContact}
        onCreated={(contact_id) => change({ contact_id })}
      />
    </FormDialog>
  );
}
