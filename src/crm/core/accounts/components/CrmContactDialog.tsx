/*
 * Creates or edits a contact in a tabbed dialog. The field groups come from the contact rules,
 * except for the link to an account, which is built inside the component because its options
 * depend on a query. `RecordDialog` holds the form and hands it to the tabs and to the note on
 * shared numbers below them.
 */
import { IconBriefcase, IconDots, IconUser } from '@tabler/icons-react';
import { useMemo } from 'react';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { RecordDialog } from '@/kit/records/RecordDialog';
import { SharedNumber } from '../../components/SharedNumber';
import { type FieldTab, TabbedFields } from '../../components/TabbedFields';
import { accountOption, type CrmContact, useCrmAccounts } from '../../data/catalogs';
import { useCreateCrmContact, useUpdateCrmContact } from '../data/contacts';
import { type ContactForm, contactColumns, contactFields, contactFormDefaults } from '../rules/contactForm';

const allFields = Object.values(contactFields).flat();
const writes = { useCreate: useCreateCrmContact, useUpdate: useUpdateCrmContact };

export function CrmContactDialog({ contact, ...state }: DialogState & { contact: CrmContact | null }) {
  const accounts = useCrmAccounts();
  // Rebuilt when the accounts query changes, so the choice fills once the accounts arrive; until
  // then its options are empty.
  const tabs = useMemo((): FieldTab<ContactForm>[] => {
    const ofAccount: FieldTab<ContactForm>['fields'] = [
      {
        name: 'account_id',
        label: 'Conta/Empresa Vinculada',
        kind: 'choice',
        options: accounts.data?.map(accountOption) ?? [],
        query: accounts,
        placeholder: 'Selecione uma conta',
        clearable: true,
        half: true,
      },
      { name: 'is_principal', label: 'Contato Principal da Conta', kind: 'switch' },
    ];
    // The account fields are joined to the basic ones in a new array, which leaves the shared
    // `contactFields` untouched across renders.
    return [
      { id: 'basico', label: 'Básico', icon: IconUser, fields: [...contactFields.basico, ...ofAccount] },
      { id: 'profissional', label: 'Profissional', icon: IconBriefcase, fields: contactFields.profissional },
      { id: 'adicional', label: 'Adicional', icon: IconDots, fields: contactFields.adicional },
    ];
  }, [accounts]);
  // `SharedNumber` gets the phone as it stands in the form, not as stored, and an undefined id
  // when the contact is new.
  return (
    <RecordDialog
      {...state}
      titles={['Novo Contato', 'Editar Contato']}
      fields={[]}
      checkedFields={allFields}
      defaults={contactFormDefaults}
      stored={contact}
      toColumns={contactColumns}
      writes={writes}
      size="lg"
    >
      {(form) => (
        <>
          <TabbedFields tabs={tabs} form={form} />
          <SharedNumber phone={form.values.phone} contactId={contact?.id} />
        </>
      )}
    </RecordDialog>
  );
}
