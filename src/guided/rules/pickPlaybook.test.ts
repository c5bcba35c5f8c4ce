import { expect, test } from 'vitest';
import { pickPlaybookForMotivo } from './pickPlaybook';

const playbooks = [
  { id: 'off', categoria: 'upsell', ativo: false },
  { id: 'sales', categoria: 'recuperacao_faturamento', ativo: false },
  { id: 'second', categoria: 'segunda_compra', ativo: true },
  { id: 'later', categoria: 'segunda_compra', ativo: true },
];

test.each([
  ['Queda de mix', 'sales'],
  ['Inovação no portfólio', 'second'],
  ['QUEDA de volume', 'sales'],
  // Without its accent the word is none of them: the newest active one serves.
  ['nao compra', 'second'],
  [null, 'second'],
  // Its category has none, and no other takes its place.
  ['60 dias sem pedido', undefined],
])('%s leads to %s', (text, id) => expect(pickPlaybookForMotivo(text, playbooks)?.id).toBe(id));
