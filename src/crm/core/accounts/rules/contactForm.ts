/*
 * Describes the contact form, from its starting values and sections of fields to the columns that
 * are written. The defaults set the type of the form, and the result of contactColumns sets the
 * type that the write hooks accept. Phone numbers pass through normalizeCrmPhone twice, once to
 * judge the field and once to make the stored value.
 */
import type { RecordField } from '@/shared/recordForm';
import { emptiedToNull, normalizeCrmPhone } from '../../rules/fields';
import { contactClassifications, influenceTypes } from '../../rules/vocabulary';

/**
 * Unlike the account form, this one is handed over whole by contactColumns, so each key here must
 * be a column of crm_contacts. A new contact starts as 'lead', not principal and without an
 * account.
 */
export const contactFormDefaults = {
  name: '',
  phone: '',
  email: '',
  classification: 'lead',
  account_id: null as string | null,
  is_principal: false,
  cargo: '',
  departamento: '',
  tipo_influencia: null as string | null,
  company_name: '',
  linkedin: '',
  telefone_secundario: '',
  email_secundario: '',
  data_aniversario: null as string | null,
  notes: '',
};
export type ContactForm = typeof contactFormDefaults;
type Field = RecordField<ContactForm>;

/**
 * Shared by the empty field and by a text that gives no usable phone, so both read the same to the
 * user.
 */
const PHONE_MISSING = 'Telefone é obrigatório';

export const contactFields = {
  basico: [
    { name: 'name', label: 'Nome', kind: 'text' },
    {
      name: 'phone',
      label: 'Telefone',
      kind: 'text',
      placeholder: '(00) 00000-0000',
      required: true,
      requiredText: PHONE_MISSING,
      // Null means no fault. A text that normalizes to nothing is refused here, before
      // contactColumns would send that result as the phone.
      faultOf: (text) => (normalizeCrmPhone(text) ? null : PHONE_MISSING),
      half: true,
    },
    { name: 'email', label: 'Email', kind: 'text', type: 'email', half: true },
    {
      name: 'classification',
      label: 'Classificação',
      kind: 'choice',
      options: contactClassifications,
      half: true,
    },
  ],
  profissional: [
    { name: 'cargo', label: 'Cargo', kind: 'text', placeholder: 'Ex: Diretor Comercial', half: true },
    { name: 'departamento', label: 'Departamento', kind: 'text', placeholder: 'Ex: Comercial', half: true },
    {
      name: 'tipo_influencia',
      label: 'Tipo de Influência',
      kind: 'choice',
      options: influenceTypes,
      placeholder: 'Não definido',
      clearable: true,
      half: true,
    },
    { name: 'company_name', label: 'Empresa (texto livre)', kind: 'text', half: true },
    { name: 'linkedin', label: 'LinkedIn', kind: 'text', placeholder: 'https://www.linkedin.com/in/nome' },
  ],
  adicional: [
    { name: 'telefone_secundario', label: 'Telefone Secundário', kind: 'text', half: true },
    { name: 'email_secundario', label: 'Email Secundário', kind: 'text', type: 'email', half: true },
    { name: 'data_aniversario', label: 'Data de Aniversário', kind: 'date', half: true },
    { name: 'notes', label: 'Observações', kind: 'text', lines: 3 },
  ],
} satisfies Record<string, readonly Field[]>;

/**
 * Empties the whole form to nulls first, then puts three columns back over it. Phone takes its
 * normalized form, while classification and is_principal keep the form's values and types. Moving
 * the spread to the end would undo all three.
 */
export const contactColumns = (form: ContactForm) => ({
  ...emptiedToNull(form),
  phone: normalizeCrmPhone(form.phone),
  classification: form.classification,
  is_principal: form.is_principal,
});
export type ContactColumns = ReturnType<typeof contactColumns>;
