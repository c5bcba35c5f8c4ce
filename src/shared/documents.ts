export const digitsOf = (text: string | null | undefined) => (text ?? '').replace(/\D/g, '');

/** Fills a mask such as "000.000.000-00" as far as the digits reach. */
function fillMask(text: string, mask: string): string {
  const digits = digitsOf(text);
  let used = 0;
  let filled = '';
  for (const sign of mask) {
    if (used >= digits.length) break;
    filled += sign === '0' ? digits[used++] : sign;
  }
  return filled;
}

export const formatCpf = (text: string) => fillMask(text, '000.000.000-00');
export const formatCnpj = (text: string) => fillMask(text, '00.000.000/0000-00');
export const formatCep = (text: string) => fillMask(text, '00000-000');
/** Landlines have ten digits, mobiles eleven. */
export const formatPhone = (text: string) =>
  fillMask(text, digitsOf(text).length > 10 ? '(00) 00000-0000' : '(00) 0000-0000');
/** Messengers keep numbers with the country's code in front, which nobody reads here. */
export const formatStoredPhone = (text: string) =>
  formatPhone(digitsOf(text).replace(/^55(?=\d{10,11}$)/, ''));
/** Up to eleven digits a person's number, beyond that a company's. */
export const formatCpfOrCnpj = (text: string) =>
  digitsOf(text).length > 11 ? formatCnpj(text) : formatCpf(text);

/** Weights run 2, 3, … from the right, and begin again after `longest`. */
function checkDigit(digits: string, longest: number): number {
  let sum = 0;
  for (let place = 0; place < digits.length; place++) {
    sum += Number(digits[digits.length - 1 - place]) * (2 + (place % (longest - 1)));
  }
  const rest = sum % 11;
  return rest < 2 ? 0 : 11 - rest;
}

function hasCheckDigits(text: string, length: number, longest: number): boolean {
  const digits = digitsOf(text);
  if (digits.length !== length || /^(\d)\1*$/.test(digits)) return false;
  const body = digits.slice(0, -2);
  const first = checkDigit(body, longest);
  return digits === `${body}${first}${checkDigit(`${body}${first}`, longest)}`;
}

export const isValidCpf = (text: string) => hasCheckDigits(text, 11, 11);
export const isValidCnpj = (text: string) => hasCheckDigits(text, 14, 9);
export const isValidCpfOrCnpj = (text: string) => isValidCpf(text) || isValidCnpj(text);
export const isValidCep = (text: string) => digitsOf(text).length === 8;
export const isValidPhone = (text: string) => [10, 11].includes(digitsOf(text).length);
