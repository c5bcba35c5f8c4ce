/*
 * Sends one template to a chosen set of contacts or leads. Both sources are turned into the same
 * recipient shape, which then feeds the search, the checklist, the preview and the check for
 * missing data. The form stores ids, not recipients, so people are looked up again whenever the
 * loaded data changes. Sending stays blocked while a chosen person lacks a phone or a value that
 * the template uses. Submitting starts the campaign, then runs onSent.
 */
import { Alert, Button, TextInput } from '@mantine/core';
import { IconAlertTriangle } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { useCrmCompany } from '@/access/data/CrmCompanyProvider';
import { useCrmContacts } from '@/crm/core/data/catalogs';
import { formatCrmPhone } from '@/crm/core/rules/fields';
import { fillTemplateVariables } from '@/crm/messaging/words/rules/templateVariables';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { FactList } from '@/kit/lists/FactList';
import parts from '@/kit/look/parts.module.css';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { SelectField } from '@/kit/pickers/SelectField';
import { CheckList } from '@/kit/records/CheckList';
import { compareTexts, countOf, joinFilled, textFinder } from '@/shared/text';
import { toggled } from '@/shared/toggled';
import { useCrmLeads } from '../../smart/data/leads';
import { type CampaignTemplate, useStartCampaign } from '../data/campaigns';
import { contactRecipient, leadRecipient, missingValues } from '../rules/campaign';
import styles from './campaigns.module.css';

/**
 * The literal types match the two values the type state accepts. The summary looks up its label
 * here with a non-null assertion, so a new type needs an entry too.
 */
const types = [
  { value: 'contacts', label: 'Contatos' },
  { value: 'leads', label: 'Leads' },
] as const;

/**
 * Leads in these states are not offered as recipients.
 */
const CLOSED = ['CONVERTIDO', 'PERDIDO'];
/**
 * Serves as both the first state and the reset on opening, so it must not be mutated. The place is
 * a zero-based index into the chosen recipients; the screen shows it plus one.
 */
const empty = { name: '', template: null as string | null, selected: [] as string[], search: '', place: 0 };

type Props = DialogState & { templates: readonly CampaignTemplate[]; onSent: () => void };

/** One template to many people; whoever could not read it as it is meant is named before. */
export function SendCampaignDialog({ open, onOpenChange, templates, onSent }: Props) {
  const { company } = useCrmCompany();
  const isPhone = useIsPhone();
  const [form, setForm] = useState(empty);
  // Kept outside the form, so the reset on opening leaves it alone and the dialog reopens on the
  // type last used.
  const [type, setType] = useState<'contacts' | 'leads'>('contacts');
  // Opening clears the form. The id returned here becomes the campaign's own id, and the start
  // relies on a repeated attempt carrying the same one.
  const id = useOnOpen(open, () => setForm(empty));
  // Merges into the latest state rather than the rendered one, so two changes in the same event do
  // not undo each other.
  const change = (changes: Partial<typeof form>) => setForm((before) => ({ ...before, ...changes }));
  const contacts = useCrmContacts();
  const leads = useCrmLeads();
  const start = useStartCampaign();

  // Contacts are sorted by name, while leads keep the order of their query after the closed ones
  // are dropped. Data still loading counts as an empty list. The memo keeps the array identical
  // between renders, which the search and the id map below depend on to avoid being rebuilt at
  // every keystroke.
  const recipients = useMemo(
    () =>
      type === 'contacts'
        ? (contacts.data ?? [])
            .map((contact) => ({
              ...contactRecipient(contact, company?.name),
              note: joinFilled(
                [formatCrmPhone(contact.phone) ?? 'Sem telefone', contact.company_name],
                ' • ',
              ),
            }))
            .sort((a, b) => compareTexts(a.name, b.name))
        : (leads.data ?? [])
            .filter(({ status }) => !CLOSED.includes(status))
            .map((lead) => ({
              ...leadRecipient(lead, company?.name),
              note: joinFilled(
                [lead.motivo, formatCrmPhone(lead.cliente?.telefone) ?? 'Sem telefone'],
                ' • ',
              ),
            })),
    [type, contacts.data, leads.data, company?.name],
  );
  // The note is searched along with the name, so typing a company, a motivo or part of a formatted
  // phone finds people as well.
  const find = useMemo(() => textFinder(recipients, ({ name, note }) => [name, note]), [recipients]);
  const listed = find(form.search);
  const { selected } = form;
  const byId = useMemo(() => new Map(recipients.map((recipient) => [recipient.id, recipient])), [recipients]);
  // A lead may have become a deal meanwhile: it is no longer listed, and reached all the same.
  const chosen = selected.flatMap((one) => byId.get(one) ?? []);
  // Looked up on each render, so a template that disappears from the list while the dialog is open
  // leaves this undefined, and that disables sending.
  const template = templates.find((one) => one.id === form.template);
  const content = template?.content ?? '';
  const missing = useMemo(() => missingValues(content, chosen), [content, chosen]);
  // The recipient rules have already turned an absent phone into null, so a falsy check is enough
  // here.
  const unreachable = chosen.filter(({ phone }) => !phone);
  // Someone may lack a phone and several values at once and so appear in several lists; the Set of
  // ids counts them once. A size above zero blocks the submit button, and the same ids are what
  // the alert's button takes out of the selection.
  const faulty = new Set([...unreachable, ...[...missing.values()].flat()].map((recipient) => recipient.id));
  const chosenIds = new Set(selected);
  // The length check is needed because every() is true for an empty list, which would label the
  // button 'Limpar' with nothing in sight.
  const isAll = listed.length > 0 && listed.every((recipient) => chosenIds.has(recipient.id));
  // Wraps the stored index when the selection has shrunk. With place 4 and three people left, 4 %
  // 3 gives 1, the second person. The guard avoids % 0, which would be NaN.
  const place = chosen.length > 0 ? form.place % chosen.length : 0;
  // With nobody chosen, the first recipient in the list serves as the preview; it is undefined
  // when there are none.
  const shown = chosen[place] ?? recipients[0];
  const close = () => onOpenChange(false);

  // Acts on the people the search currently shows and leaves the rest of the selection untouched.
  // With a and b selected and b and c listed, the first press gives a, b, c; now all listed are
  // chosen, so the next press leaves a.
  function selectListed() {
    const ids = listed.map((recipient) => recipient.id);
    const inSight = new Set(ids);
    change({
      selected: isAll ? selected.filter((one) => !inSight.has(one)) : [...new Set([...selected, ...ids])],
    });
  }

  // The assertion on template holds because the button is disabled without one. The ids sent are
  // the whole selection, including those no longer listed. onSent is chained to the start, so it
  // does not run when that fails, and closeWhenDone waits for both.
  const submit = () =>
    closeWhenDone(
      start
        .mutateAsync({
          id,
          template_id: template!.id,
          name: form.name.trim(),
          target_type: type,
          target_ids: selected,
        })
        .then(onSent),
      close,
    );

  // Inactive templates are left out of the select. The alert names the people concerned under each
  // missing item and offers to deselect them all, which is the quick way to free the submit
  // button. Anterior and Próximo store the wrapped place plus or minus one, so moving continues
  // from the person on screen even after the selection shrank.
  return (
    <FormDialog
      opened={open}
      onClose={close}
      title="Enviar Campanha"
      size="lg"
      submitLabel={
        isPhone
          ? `Enviar para ${selected.length}`
          : `Enviar para ${countOf(selected.length, 'destinatário', 'destinatários')}`
      }
      submitDisabled={!template || !form.name.trim() || selected.length === 0 || faulty.size > 0}
      onSubmit={submit}
    >
      <TextInput
        label="Nome da Campanha"
        placeholder="Ex: Promoção Janeiro 2024"
        value={form.name}
        onChange={({ currentTarget }) => change({ name: currentTarget.value })}
      />
      <SelectField
        label="Template"
        placeholder="Selecione um template"
        options={templates
          .filter(({ is_active }) => is_active)
          .map(({ id: value, name }) => ({ value, label: name }))}
        value={form.template}
        onChange={(value) => change({ template: value })}
      />
      <SegmentedFilter
        label="Tipo de Destinatário"
        options={types}
        value={type}
        fullWidth
        onChange={(next) => {
          setType(next);
          // The ids belong to one kind of recipient. Kept across the switch, contact ids would be
          // sent with the target type 'leads'. The name and template still apply and stay.
          change({ selected: [], search: '', place: 0 });
        }}
      />
      <div className={parts.line} data-spread>
        <strong>Destinatários</strong>
        <Button variant="subtle" disabled={listed.length === 0} onClick={selectListed}>
          {isAll ? 'Limpar' : 'Selecionar Todos'}
        </Button>
      </div>
      <CheckList
        label="Destinatários"
        placeholder="Buscar..."
        emptyText={type === 'contacts' ? 'Nenhum contato encontrado' : 'Nenhum lead encontrado'}
        query={type === 'contacts' ? contacts : leads}
        items={listed.map(({ id: item, name, note, phone }) => ({
          id: item,
          note,
          label: phone ? (
            name
          ) : (
            <>
              <IconAlertTriangle size={15} aria-label="Sem telefone" /> {name}
            </>
          ),
        }))}
        selected={selected}
        onToggle={(one) => change({ selected: toggled(selected, one) })}
        search={form.search}
        onSearchChange={(search) => change({ search })}
      />
      <p className={parts.quiet}>
        {countOf(selected.length, 'selecionado', 'selecionados')} • Total: {recipients.length}
      </p>
      {faulty.size > 0 && (
        <Alert color="yellow" icon={<IconAlertTriangle size={18} aria-hidden />} title="Faltam dados">
          {unreachable.length > 0 && <div>Telefone: {namesOf(unreachable)}</div>}
          {[...missing].map(([placeholder, people]) => (
            <div key={placeholder}>
              {placeholder}: {namesOf(people)}
            </div>
          ))}
          <Button
            size="compact-sm"
            variant="default"
            mt="xs"
            onClick={() => change({ selected: selected.filter((one) => !faulty.has(one)) })}
          >
            Tirar da seleção
          </Button>
        </Alert>
      )}
      <section>
        <p className={parts.quiet}>Preview da Mensagem</p>
        <div className={styles.preview}>
          {!template
            ? 'Selecione um template para ver o preview'
            : shown
              ? fillTemplateVariables(content, shown.values)
              : 'Selecione destinatários para ver o preview'}
        </div>
        {chosen.length > 1 && (
          <div className={parts.line} data-spread>
            <Button
              variant="subtle"
              px="xs"
              flex="none"
              disabled={place === 0}
              onClick={() => change({ place: place - 1 })}
            >
              Anterior
            </Button>
            <span>
              Visualizando {place + 1} de {chosen.length}
            </span>
            <Button
              variant="subtle"
              px="xs"
              flex="none"
              disabled={place >= chosen.length - 1}
              onClick={() => change({ place: place + 1 })}
            >
              Próximo
            </Button>
          </div>
        )}
      </section>
      <section>
        <strong>Resumo do Envio</strong>
        <FactList
          facts={[
            ['Template', template?.name ?? '-'],
            ['Tipo', types.find(({ value }) => value === type)!.label],
            ['Destinatários', String(selected.length)],
          ]}
        />
      </section>
    </FormDialog>
  );
}

const MOST_NAMES = 3;

/**
 * Names at most three people and counts the others: five people give three names followed by ' e
 * mais 2'. It stands below the component, which works because it is first called during rendering,
 * once the module has been evaluated.
 */
const namesOf = (people: readonly { name: string }[]) =>
  people
    .slice(0, MOST_NAMES)
    .map(({ name }) => name)
    .join(', ') + (people.length > MOST_NAMES ? ` e mais ${people.length - MOST_NAMES}` : '');
