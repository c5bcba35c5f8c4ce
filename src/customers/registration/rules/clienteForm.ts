/*
 * Turns a stored customer into form values, describes the inputs of each section as data, and
 * judges what was typed. Loading and changing both end in settled, so the visit frequency and its
 * start phase agree afterwards. The field lists serve twice: exported one by one, and joined in
 * checkedFields for the error check. Errors come back keyed by field name, while documentDoubt
 * only returns a text and adds nothing to them.
 */
import { type ClienteForm, emptyClienteForm } from '@/customers/rules/clienteInput';
import {
  normalizeFrequenciaAtendimento,
  normalizeQuinzenaInicio,
  startPhasesOf,
  visitFrequencies,
} from '@/customers/scheduling/rules/schedule';
import { digitsOf, isValidCpfOrCnpj } from '@/shared/documents';
import { fieldErrors, loadedValues, type RecordField } from '@/shared/recordForm';
import type { Cliente } from '../../portfolio/rules/customer';

/**
 * settled is a const declared further down. That works because the arrow reads it only when
 * called; a call made while the module is still loading, above that declaration, would throw.
 */
export const clienteToForm = (cliente: Cliente) => settled(loadedValues(emptyClienteForm, cliente));

/** A start that belonged to the former frequency goes with it. */
const settled = (form: ClienteForm): ClienteForm => ({
  ...form,
  quinzena_inicio: normalizeQuinzenaInicio(form.frequencia_atendimento, form.quinzena_inicio),
  frequencia_atendimento: normalizeFrequenciaAtendimento(form.frequencia_atendimento),
});

/**
 * The changes are laid over the form before the pair is settled, so changing the frequency alone
 * can clear the start. From '21_dias' with '2', 'mensal' keeps '2', but 'quinzenal' offers only
 * 'primeira' and 'segunda' and leaves null.
 */
export const changeClienteForm = (form: ClienteForm, changes: Partial<ClienteForm>) =>
  settled({ ...form, ...changes });

type Field = RecordField<ClienteForm>;

/** The form, part by part. Choices whose options are read from elsewhere stand with those reads. */
export const identityFields: readonly Field[] = [
  {
    kind: 'text',
    name: 'codigo',
    label: 'Código',
    placeholder: '001',
    maxLength: 20,
    required: true,
    requiredText: 'Código é obrigatório',
    half: true,
  },
  { kind: 'masked', name: 'cnpj_cpf', label: 'CNPJ/CPF', mask: 'cnpj', maxLength: 18, half: true },
  {
    kind: 'text',
    name: 'razao_social',
    label: 'Razão Social',
    placeholder: 'Nome da empresa',
    maxLength: 200,
    required: true,
    requiredText: 'Razão social é obrigatória',
  },
  {
    kind: 'text',
    name: 'nome_fantasia',
    label: 'Nome Fantasia',
    placeholder: 'Nome fantasia',
    maxLength: 200,
  },
];

/**
 * The keys must be the frequencies for which startPhasesOf has options: a key without options
 * would show an empty choice, and a frequency missing here would never ask for its start.
 */
const phaseFields: Record<string, { label: string; placeholder: string }> = {
  quinzenal: { label: 'Quinzena de Início', placeholder: 'Selecione a quinzena' },
  '21_dias': { label: 'Semana de Início', placeholder: 'Selecione a semana de início' },
  mensal: { label: 'Semana da Visita', placeholder: 'Selecione a semana da visita' },
};

/** Some frequencies ask in which week they start. */
export function scheduleFields(frequency: string | null): readonly Field[] {
  // The lookup is exact, so it counts on the trimmed lower-case frequency that settled leaves in
  // the form. Null and the weekly frequencies find no entry, and the second field is then left out
  // altogether.
  const phase = phaseFields[frequency ?? ''];
  return [
    {
      kind: 'choice',
      name: 'frequencia_atendimento',
      label: 'Frequência de Atendimento',
      placeholder: 'Selecione a frequência',
      options: visitFrequencies,
      clearable: true,
      half: true,
    },
    ...(phase
      ? [
          {
            kind: 'choice',
            name: 'quinzena_inicio',
            ...phase,
            options: startPhasesOf(frequency),
            clearable: true,
            half: true,
          } as const,
        ]
      : []),
  ];
}

export const contactFields: readonly Field[] = [
  {
    kind: 'masked',
    name: 'telefone',
    label: 'Telefone',
    placeholder: '(11) 99999-9999',
    mask: 'phone',
    maxLength: 20,
    half: true,
  },
  {
    kind: 'text',
    name: 'email',
    label: 'Email',
    placeholder: 'compras@empresa.com.br',
    type: 'email',
    maxLength: 100,
    half: true,
  },
];

export const addressFields: readonly Field[] = [
  { kind: 'masked', name: 'cep', label: 'CEP', mask: 'cep', maxLength: 10, half: true },
  {
    kind: 'text',
    name: 'endereco',
    label: 'Endereço',
    placeholder: 'Rua, Avenida...',
    maxLength: 200,
    half: true,
  },
  { kind: 'text', name: 'numero', label: 'Número', placeholder: '123', maxLength: 10, half: true },
  { kind: 'text', name: 'bairro', label: 'Bairro', placeholder: 'Bairro', maxLength: 100, half: true },
  { kind: 'text', name: 'cidade', label: 'Cidade', placeholder: 'Cidade', maxLength: 100, half: true },
  {
    kind: 'text',
    name: 'uf',
    label: 'UF',
    placeholder: 'SP',
    maxLength: 2,
    half: true,
    toForm: (text) => text.toUpperCase(),
  },
];

/**
 * Latitude ends at 90 degrees on either side of the equator, longitude at 180 on either side of
 * the prime meridian, hence the two values of `most`.
 */
export const positionFields: readonly Field[] = [
  {
    kind: 'degrees',
    name: 'latitude',
    label: 'Latitude',
    placeholder: 'Digite a latitude',
    most: 90,
    half: true,
  },
  {
    kind: 'degrees',
    name: 'longitude',
    label: 'Longitude',
    placeholder: 'Digite a longitude',
    most: 180,
    half: true,
  },
];

export const creditFields: readonly Field[] = [
  { kind: 'money', name: 'limite_credito', label: 'Limite de Crédito (R$)', placeholder: '0,00', half: true },
];

/**
 * A new section has to be added here as well, or its required and length rules go unchecked. The
 * schedule fields are absent because they depend on the chosen frequency.
 */
const checkedFields = [
  ...identityFields,
  ...contactFields,
  ...addressFields,
  ...positionFields,
  ...creditFields,
];

export type FormErrors = Partial<Record<string, string>>;

/**
 * An empty object means that nothing keeps the form from being saved.
 */
export function clienteFormErrors(form: ClienteForm): FormErrors {
  const errors = fieldErrors(checkedFields, form);
  if (form.email && !/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(form.email)) errors.email = 'Email inválido';
  // No limit at all counts as 0 and passes.
  if ((form.limite_credito ?? 0) < 0) errors.limite_credito = 'O limite não pode ser negativo';
  return errors;
}

/** What is odd about the document, for whoever typed it to look at again: older registers hold such ones, too. */
export function documentDoubt(document: string, owner: string | null): string | null {
  // Digits are counted, not characters: '11.222.333/0001-81' has 18 characters but 14 digits.
  const { length } = digitsOf(document);
  if (length === 0) return null;
  // With 11 or 14 digits the count fits and the check digits must be wrong; '11.222.333/0001' has
  // 12, so the count itself is the trouble.
  if (!isValidCpfOrCnpj(document)) {
    return length === 14 || length === 11
      ? 'Confira: os dígitos não formam um CNPJ ou CPF válido'
      : 'Confira: faltam ou sobram dígitos';
  }
  // Reached only by a valid document, so a mistyped one is reported as such before any owner is
  // named.
  return owner && `Confira: este documento já é do cliente ${owner}`;
}

/** The registry's may be longer than ours, and no field shows it, so nobody could shorten it. */
export const importedComplement = (text: string | undefined) => (text ?? '').slice(0, 100);

/** Null when there is too little to look for: the service would point anywhere. */
export function addressToGeocode(
  form: Pick<ClienteForm, 'endereco' | 'numero' | 'bairro' | 'cidade' | 'uf'>,
): string | null {
  // 'Brasil' is added after the count and never makes up for a missing part: 'Campinas' alone
  // gives null, with 'SP' it gives 'Campinas, SP, Brasil'.
  const parts = [form.endereco, form.numero, form.bairro, form.cidade, form.uf].filter(Boolean);
  return parts.length < 2 ? null : [...parts, 'Brasil'].join(', ');
}
