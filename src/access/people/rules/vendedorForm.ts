/**
 * Holds the values of the salesperson form and converts them both ways: a stored record becomes a
 * form, the form is checked, and the form becomes the record to save. The document fields are not
 * taken from the stored record, so they start out empty. Saving therefore needs the set of
 * documents that are known, to tell an emptied field from one that never loaded.
 */
export const ufOptions =
  'AC AL AP AM BA CE DF ES GO MA MT MS MG PA PB PR PE PI RJ RN RS RO RR SC SP SE TO'.split(' ');

/** What only this form reads, and the register keeps apart: nobody's papers or pay are his colleagues' business. */
export const documentFields = ['cpf', 'rg', 'data_nascimento', 'comissao_percentual'] as const;
export type DocumentField = (typeof documentFields)[number];

const textFields = [
  ...(['codigo', 'nome', 'cpf', 'rg', 'telefone', 'celular', 'email'] as const),
  ...(['cep', 'endereco', 'numero', 'complemento', 'bairro', 'cidade', 'uf', 'regiao'] as const),
] as const;
export type VendedorTextField = (typeof textFields)[number];

export type VendedorForm = Record<VendedorTextField, string> & {
  data_nascimento: string | null;
  superior_imediato_id: string | null;
  comissao_percentual: number | null;
  ativo: boolean;
};

/**
 * The blank texts are built from the list of text fields, so a field added there gets its start
 * value here too.
 */
export const emptyVendedorForm: VendedorForm = {
  ...(Object.fromEntries(textFields.map((field) => [field, ''])) as Record<VendedorTextField, string>),
  data_nascimento: null,
  superior_imediato_id: null,
  comissao_percentual: 0,
  ativo: true,
};

type StoredVendedor = { [Field in Exclude<keyof VendedorForm, DocumentField>]: VendedorForm[Field] | null };

export function vendedorFormOf(stored: StoredVendedor): VendedorForm {
  // A copy, since the loop writes into it and the empty form is shared.
  const form = { ...emptyVendedorForm };
  for (const field of textFields) {
    if (field !== 'cpf' && field !== 'rg') form[field] = stored[field] ?? '';
  }
  form.superior_imediato_id = stored.superior_imediato_id;
  form.ativo = stored.ativo === true;
  return form;
}

const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;
export const isEmail = (text: string) => EMAIL.test(text);

export type VendedorFaults = Partial<Record<keyof VendedorForm, string>>;

export function vendedorFormFaults(form: VendedorForm): VendedorFaults {
  // An empty commission is checked as 0 and passes, in step with the 0 that is saved for it.
  const commission = form.comissao_percentual ?? 0;
  return {
    ...(form.codigo ? {} : { codigo: 'Código é obrigatório' }),
    ...(form.nome ? {} : { nome: 'Nome é obrigatório' }),
    ...(form.email && !isEmail(form.email) ? { email: 'Email inválido' } : {}),
    ...(commission < 0 || commission > 100
      ? { comissao_percentual: 'A comissão deve ficar entre 0 e 100' }
      : {}),
  };
}

/**
 * What is saved. Fields kept apart that neither arrived nor were typed stay out: their empty fields would wipe the
 * stored ones.
 */
export function vendedorRecordOf(form: VendedorForm, knownDocuments: ReadonlySet<DocumentField>) {
  // `others` goes out whole, so a field must be named here to be held back. A date that is filled
  // in goes out even when it is not in the set; the other three depend on the set alone.
  const { cpf, rg, data_nascimento, comissao_percentual, ...others } = form;
  return {
    ...others,
    ...(knownDocuments.has('comissao_percentual') ? { comissao_percentual: comissao_percentual ?? 0 } : {}),
    ...(knownDocuments.has('cpf') ? { cpf } : {}),
    ...(knownDocuments.has('rg') ? { rg } : {}),
    ...(data_nascimento || knownDocuments.has('data_nascimento') ? { data_nascimento } : {}),
  };
}
