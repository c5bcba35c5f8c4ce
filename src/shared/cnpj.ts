/** Puts the CNPJ mask on while it is being typed. */
export function formatCnpjInput(text: string): string {
  const digits = text.replace(/\D/g, '').slice(0, 14);
  const parts = [
    digits.slice(0, 2),
    digits.slice(2, 5),
    digits.slice(5, 8),
    digits.slice(8, 12),
    digits.slice(12),
  ];
  const signs = ['', '.', '.', '/', '-'];
  return parts.map((part, at) => (part ? signs[at] + part : '')).join('');
}
