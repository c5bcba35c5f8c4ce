/**
 * Without an answer the message is the browser's own, in English and of no help. Of a server's or gateway's failure the
 * client library leaves "{}".
 */
const NO_ANSWER = /failed to fetch|networkerror|load failed|fetch failed|abort|tempo limite|^\{\}$/i;

const KNOWN: readonly [RegExp, string][] = [
  [/invalid login credentials/i, 'Email ou senha incorretos'],
  [/user already registered/i, 'Este email já está cadastrado. Tente fazer login.'],
  [/email not confirmed/i, 'Confirme seu email pelo link que enviamos e entre novamente.'],
  [/rate limit|security purposes/i, 'Muitas tentativas seguidas. Aguarde um minuto e tente novamente.'],
  [/signups? not allowed/i, 'Novos cadastros estão desativados. Fale com o administrador.'],
  [
    /^password (should|is known)/i,
    'Senha curta ou fraca demais. Use uma mais longa, com letras maiúsculas e minúsculas, números e símbolos.',
  ],
  [/email address/i, 'Este email não é aceito. Confira o endereço ou use outro.'],
  [/user is banned/i, 'Este acesso está bloqueado. Fale com o administrador.'],
];

/** What to tell a person whose sign-in or sign-up failed; unknown messages stand as the backend wrote them. */
export function authErrorText(message: string, hasNetwork: boolean): string {
  if (NO_ANSWER.test(message)) {
    return hasNetwork
      ? 'O servidor não respondeu. Tente novamente em instantes.'
      : 'Sem conexão com a internet. Verifique o sinal e tente novamente.';
  }
  return KNOWN.find(([pattern]) => pattern.test(message))?.[1] ?? message;
}
