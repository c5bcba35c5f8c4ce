import { joinFilled } from '@/shared/text';

type Addressed = { endereco: string | null; numero: string | null; cidade: string | null; uf: string | null };

/** What is asked of the map service; null where neither street nor number is known. */
export function geocodeQueryOf({ endereco, numero, cidade, uf }: Addressed): string | null {
  const street = (endereco ?? '').split(',', 1)[0]!.replace(/\s+/g, ' ').trim();
  const number = (numero ?? '').replace(/\D/g, '');
  const isMissing = number !== '' && number !== '0' && !street.includes(number);
  const line = isMissing ? `${street} ${number}` : street;
  return line ? `${joinFilled([line, cidade, uf], ', ')}, Brasil` : null;
}

/** What a person sees in the field, and may correct. */
export const addressText = ({ endereco, numero, cidade, uf }: Addressed) =>
  joinFilled([endereco, numero, cidade, uf], ', ');
