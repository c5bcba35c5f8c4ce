import { joinFilled } from '@/shared/text';

type Place = Partial<Record<'endereco' | 'numero' | 'bairro' | 'cidade' | 'uf', string | null>>;

/** The address in one line, without what is missing. */
export const addressOf = ({ endereco, numero, bairro, cidade, uf }: Place) =>
  joinFilled([endereco, numero, bairro, cidade, uf], ', ');
