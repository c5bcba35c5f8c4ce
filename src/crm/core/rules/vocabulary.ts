/** The words that the CRM's tables keep, and what people read for them. */

const alike = (labels: readonly string[]) => labels.map((label) => ({ value: label, label }));
/**
 * The options come out in the order in which the labels are written, so moving a line in a record
 * also moves the choice.
 */
const choices = (labels: Record<string, string>) =>
  Object.entries(labels).map(([value, label]) => ({ value, label }));

/**
 * The word people read is also the value, so rewording an entry changes what is chosen from then
 * on, while values kept earlier stay as they were.
 */
export const crmAccountSectors = alike([
  ...['Tecnologia', 'Varejo', 'Indústria', 'Serviços', 'Saúde', 'Educação', 'Financeiro', 'Agronegócio'],
  ...['Construção', 'Transporte', 'Alimentação', 'Outro'],
]);

/**
 * Value and label are separate here, so a label can be reworded without touching the value.
 */
export const crmAccountSizes = [
  { value: 'MEI', label: 'MEI' },
  { value: 'ME', label: 'Microempresa (ME)' },
  { value: 'EPP', label: 'Empresa de Pequeno Porte (EPP)' },
  { value: 'medio', label: 'Médio Porte' },
  { value: 'grande', label: 'Grande Porte' },
];

export const crmAccountOrigins = alike([
  ...['Indicação', 'Site', 'Evento', 'Cold Call', 'LinkedIn', 'WhatsApp', 'Google Ads', 'Facebook Ads'],
  ...['Instagram', 'Parceiro', 'Outro'],
]);

/**
 * The codes serve as both value and label, and splitting one text at its spaces gives the 27
 * options.
 */
export const brazilianUfs = alike(
  'AC AL AP AM BA CE DF ES GO MA MT MS MG PA PB PR PE PI RJ RN RS RO RR SC SP SE TO'.split(' '),
);

/**
 * The keys are plain strings, so a status not listed here looks up as undefined and a reader of
 * this record has to allow for it.
 */
export const crmAccountStatusTones: Record<string, { tone: string; label: string }> = {
  ativo: { tone: 'success', label: 'Ativo' },
  inativo: { tone: 'neutral', label: 'Inativo' },
  prospecto: { tone: 'info', label: 'Prospecto' },
};
/**
 * The order of the choices is set here, apart from the record above. Each value must be a key of
 * that record, or reading its label throws as soon as the module loads.
 */
export const crmAccountStatuses = ['prospecto', 'ativo', 'inativo'].map((value) => ({
  value,
  label: crmAccountStatusTones[value]!.label,
}));

export const contactClassificationLabels: Record<string, { tone: string; label: string }> = {
  lead: { tone: 'info', label: 'Lead' },
  client: { tone: 'success', label: 'Cliente' },
  vip: { tone: 'purple', label: 'VIP' },
};
/**
 * The choices are derived from the labels, so a new classification is added in one place; the tone
 * is left out.
 */
export const contactClassifications = Object.entries(contactClassificationLabels).map(
  ([value, { label }]) => ({ value, label }),
);

export const influenceTypeLabels: Record<string, string> = {
  decisor: 'Decisor',
  influenciador: 'Influenciador',
  usuario: 'Usuário',
  tecnico: 'Técnico',
  financeiro: 'Financeiro',
};
/**
 * Derived from the labels above, so the choices and the words shown for them cannot drift apart.
 */
export const influenceTypes = choices(influenceTypeLabels);

export const crmActivityTypeLabels: Record<string, string> = {
  call: 'Ligação',
  meeting: 'Reunião',
  visit: 'Visita',
  email: 'Email',
  task: 'Tarefa',
  follow_up: 'Follow-up',
};
export const crmActivityTypes = choices(crmActivityTypeLabels);
