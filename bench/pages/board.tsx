/*
 * Draws a deal board with `count` made-up deals in five stages, without a backend. `show` mounts
 * `Board`, which keeps the deals in its own state, so a moved deal really changes its stage and
 * the board is drawn again. The context beside it answers with fixed customers and order counts.
 */
import { useState } from 'react';
import { createRoot } from 'react-dom/client';
import { MemoryRouter } from 'react-router';
import { DealBoard } from '@/crm/core/pipeline/components/DealBoard';
import { type DealDesk, DealDeskContext } from '@/crm/core/pipeline/components/dealContext';
import type { Deal } from '@/crm/core/pipeline/rules/deals';
import { KitProvider } from '@/kit/look/KitProvider';

const stages = ['Novo', 'Qualificação', 'Proposta', 'Negociação', 'Fechamento'].map((name, position) => ({
  id: `s${position}`,
  company_id: 'c',
  name,
  color: '#3b82f6',
  position,
  created_at: '2026-01-01T10:00:00Z',
}));
const tags = ['Bebidas', 'Prioridade', 'Indicação'].map((name) => ({ id: name, name, color: '#8b5cf6' }));

/**
 * Stages and tags follow from the number: deal 7 lies in `s2` (7 % 5) and carries all three tags
 * (7 % 4), deal 8 has none.
 */
const dealOf = (n: number): Deal => ({
  id: `d${n}`,
  company_id: 'c',
  title: `Oportunidade ${n}`,
  value: n * 10,
  probability: 50,
  expected_close_date: '2026-03-01',
  notes: null,
  stage_id: `s${n % stages.length}`,
  contact_id: `p${n}`,
  account_id: null,
  lead_status_id: null,
  status: 'open',
  lost_reason: null,
  assigned_to: null,
  created_at: '2026-01-01T10:00:00Z',
  updated_at: '2026-01-01T10:00:00Z',
  contact: { name: `Pessoa ${n}`, phone: '5519999990000', email: null, cargo: null, company_name: null },
  account: null,
  leadStatus: null,
  tags: tags.slice(0, n % 4),
});

function Board({ count }: { count: number }) {
  const [deals, setDeals] = useState(() => Array.from({ length: count }, (_, n) => dealOf(n)));
  // Made once from the first deals and never set again, so a move doesn't hand a new value to the
  // readers of the context. Deal 10 belongs to `c10`, which has 10 % 9 = 1 order.
  const [desk] = useState(
    (): DealDesk => ({
      customers: new Map(deals.map(({ id }, n) => [id, `c${n}`])),
      orderCounts: new Map(deals.map((_, n) => [`c${n}`, n % 9])),
      activities: new Map(),
      onOpen: () => {},
      onHistory: () => {},
    }),
  );
  // Copies only the moved deal; the others stay the same objects, so a comparison by identity
  // finds just one change.
  const move = (id: string, stage_id: string) =>
    setDeals((before) => before.map((deal) => (deal.id === id ? { ...deal, stage_id } : deal)));
  return (
    <DealDeskContext value={desk}>
      <DealBoard stages={stages} deals={deals} onMove={move} />
    </DealDeskContext>
  );
}

export function show(count: number) {
  createRoot(document.body.appendChild(document.createElement('div'))).render(
    <MemoryRouter>
      <KitProvider>
        <Board count={count} />
      </KitProvider>
    </MemoryRouter>,
  );
}
