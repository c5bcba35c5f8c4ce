import { newId } from '@/shared/ids';
import type { CreateOrderInput, UpdateOrderInput } from './orderInput';

type Signed = Pick<CreateOrderInput, 'clientId' | 'totalValue'> & {
  items: readonly Pick<
    CreateOrderInput['items'][number],
    'productId' | 'quantity' | 'price' | 'discountPercent'
  >[];
};

/** What makes two attempts the same order: customer, total and lines. */
export const orderContentSignature = ({ clientId, totalValue, items }: Signed) =>
  [
    clientId,
    totalValue,
    items.length,
    items
      .map((line) => [line.productId, line.quantity, line.price, line.discountPercent].join(':'))
      .join(','),
  ].join('|');

/** The identity of an order before it has arrived. Kept through retries, so that it can't arrive twice. */
export type SaveMemory = {
  signature: string;
  key: string;
  localId: string;
  /** Keys of earlier attempts to change the same order, whose answers were lost. */
  earlier?: readonly string[];
};

export function memoryFor(
  memory: SaveMemory | null,
  input: Signed,
  makeId: () => string = newId,
): SaveMemory {
  const signature = orderContentSignature(input);
  return memory?.signature === signature ? memory : { signature, key: makeId(), localId: makeId() };
}

/** Of a stored order the header may be all that changes. */
export function editMemoryFor(
  memory: SaveMemory | null,
  { version: _, ...input }: UpdateOrderInput,
): SaveMemory {
  const signature = JSON.stringify(input);
  if (memory?.signature === signature) return memory;
  const earlier = memory ? [...(memory.earlier ?? []), memory.key] : [];
  return { signature, key: newId(), localId: newId(), earlier };
}
