export type AuthMode = 'login' | 'signup' | 'b2b';

export type AuthValues = {
  nome: string;
  codigoEmpresa: string;
  clienteCodigo: string;
  email: string;
  password: string;
  confirmPassword: string;
};

export type AuthErrors = Partial<Record<keyof AuthValues, string>>;

export const EMPTY_AUTH_VALUES: AuthValues = {
  nome: '',
  codigoEmpresa: '',
  clienteCodigo: '',
  email: '',
  password: '',
  confirmPassword: '',
};

const EMAIL = /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/;
const NO_COMPANY = 'Informe o código da empresa';

/** One message for each field that needs the person's attention. */
export function validateAuth(mode: AuthMode, values: AuthValues, hasInvite: boolean): AuthErrors {
  // Without a company there is nothing to join, so this comes before all other remarks.
  if (mode === 'signup' && !hasInvite && !values.codigoEmpresa.trim()) return { codigoEmpresa: NO_COMPANY };

  const errors: AuthErrors = {};
  if (!EMAIL.test(values.email)) errors.email = 'Email inválido';
  if (values.password.length < 6) errors.password = 'Senha deve ter no mínimo 6 caracteres';
  if (mode === 'login') return errors;

  if (values.nome.length < 2) errors.nome = 'Nome deve ter no mínimo 2 caracteres';
  if (values.confirmPassword !== values.password) errors.confirmPassword = 'As senhas não coincidem';
  if (mode === 'signup') return errors;

  if (!values.clienteCodigo) errors.clienteCodigo = 'Informe o código ou CNPJ do cliente';
  if (!values.codigoEmpresa) errors.codigoEmpresa = NO_COMPANY;
  return errors;
}

/** Only an address of this app: anything else could send a person who has just signed in to a copy of it. */
export function safeReturnUrl(returnUrl: string | null): string {
  if (!returnUrl?.startsWith('/')) return '/';
  try {
    const base = 'http://app.invalid';
    return new URL(returnUrl, base).origin === base ? returnUrl : '/';
  } catch {
    return '/';
  }
}

/** Customer codes may hold digits too ("C0001"); only digits and the mask's own signs are taken for a CNPJ. */
export const isTypedAsCnpj = (text: string) => /^[\d./\-\s]+$/.test(text) && /\d/.test(text);
