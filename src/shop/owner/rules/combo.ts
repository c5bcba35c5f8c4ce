/**
 * Turns stored combo lines into the form's draft lines and back into columns, and adds up what the
 * products would cost singly. A draft has one product id plus a type; going back, the type decides
 * which of the two id columns is filled, and the other becomes null.
 */
type StoredLine = {
  id: string;
  ordem: number;
  produto_tipo: string;
  produto_interno_id: string | null;
  produto_externo_id: string | null;
  quantidade: number;
};

export type ComboDraftLine = {
  key: string;
  good: string | null;
  tipo: 'interno' | 'externo';
  quantidade: number;
};

/**
 * The array is copied first because sort works in place and the caller's lines must stay as they
 * are. Any type other than 'externo' is read as 'interno'.
 */
export const draftLines = (lines: readonly StoredLine[]): ComboDraftLine[] =>
  [...lines]
    .sort((one, other) => one.ordem - other.ordem)
    .map((line) => ({
      key: line.id,
      good: line.produto_interno_id ?? line.produto_externo_id,
      tipo: line.produto_tipo === 'externo' ? 'externo' : 'interno',
      quantidade: line.quantidade,
    }));

export const lineColumns = ({ good, tipo, quantidade }: ComboDraftLine) => ({
  produto_tipo: tipo,
  produto_interno_id: tipo === 'interno' ? good : null,
  produto_externo_id: tipo === 'externo' ? good : null,
  quantidade,
});

/** What the products cost one by one; what is no longer on sale counts nothing. */
export const individualSum = (
  lines: readonly Pick<ComboDraftLine, 'good' | 'quantidade'>[],
  sold: readonly { id: string; preco: number }[],
) =>
  lines.reduce(
    (sum, { good, quantidade }) => sum + (sold.find(({ id }) => id === good)?.preco ?? 0) * quantidade,
    0,
  );
