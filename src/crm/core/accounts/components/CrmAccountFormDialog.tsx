/*
 * Creates or edits an account in a dialog whose fields are spread over tabs. `RecordDialog`
 * receives the defaults, the stored record, the conversion to columns and the write hooks, while
 * the tabs are chosen anew from the form's state at each render.
 */
import { IconAddressBook, IconBuilding, IconDots, IconMapPin, IconWorld } from '@tabler/icons-react';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { RecordDialog } from '@/kit/records/RecordDialog';
import type { RecordForm } from '@/kit/records/RecordFields';
import { type FieldTab, TabbedFields } from '../../components/TabbedFields';
import type { CrmAccount } from '../../data/catalogs';
import { useCreateCrmAccount, useUpdateCrmAccount } from '../data/accounts';
import { type AccountForm, accountColumns, accountFields, accountFormDefaults } from '../rules/accountForm';

const tabs: FieldTab<AccountForm>[] = [
  { id: 'dados', label: 'Dados', icon: IconBuilding, fields: accountFields.dados },
  { id: 'endereco', label: 'Endereço', icon: IconMapPin, fields: accountFields.endereco },
  { id: 'redes', label: 'Redes', icon: IconWorld, fields: accountFields.redes },
  { id: 'contato', label: 'Contato', icon: IconAddressBook, fields: accountFields.contato },
  { id: 'outros', label: 'Outros', icon: IconDots, fields: accountFields.outros },
];
/**
 * A stored account is edited without the contact tab; that tab belongs to creating one.
 */
const tabsOfStored = tabs.filter(({ id }) => id !== 'contato');
/** Its fields appear with the switch that asks for them. */
const tabsWithoutContact = tabs.map((tab) =>
  tab.id === 'contato' ? { ...tab, fields: tab.fields.slice(0, 1) } : tab,
);
/**
 * Covers the fields of all tabs, also those not on view, because the dialog itself gets an empty
 * `fields` list.
 */
const allFields = tabs.flatMap(({ fields }) => fields);
/**
 * The hooks are passed on, not called here.
 */
const writes = { useCreate: useCreateCrmAccount, useUpdate: useUpdateCrmAccount };

/**
 * A stored account gets four tabs. A new one gets five, the contact tab reduced to its first field
 * until `comContato` is on, so that switch must stay first in its group.
 */
const tabsFor = ({ isStored, values }: RecordForm<AccountForm>) =>
  isStored ? tabsOfStored : values.comContato ? tabs : tabsWithoutContact;

export const CrmAccountFormDialog = ({ account, ...state }: DialogState & { account: CrmAccount | null }) => (
  <RecordDialog
    {...state}
    titles={['Nova Conta', 'Editar Conta']}
    fields={[]}
    checkedFields={allFields}
    defaults={accountFormDefaults}
    stored={account}
    toColumns={accountColumns}
    writes={writes}
    size="lg"
  >
    {(form) => <TabbedFields tabs={tabsFor(form)} form={form} />}
  </RecordDialog>
);
