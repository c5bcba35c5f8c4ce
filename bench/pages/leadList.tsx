/*
 * Draws the lead table with `count` made-up leads, none of them selected, without a backend. The
 * rows are made once in `show`, and the actions on them do nothing, so the page shows the cost of
 * the table alone.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { createRoot } from 'react-dom/client';
import { MemoryRouter } from 'react-router';
import { LeadTable } from '@/crm/leads/smart/components/LeadTable';
import type { CrmLead } from '@/crm/leads/smart/data/leads';
import { KitProvider } from '@/kit/look/KitProvider';
import { asVendedorId } from '@/shared/ids';

const states = ['NOVO', 'EM_CONTATO', 'PERDIDO'];

/**
 * The fields repeat at different paces. Lead 18 has score 82, is `NOVO`, has a seller (18 % 3 is
 * 0) and the type `regularizar_credito` (18 % 9 is 0). Scores fall from 100 to 1 and start again
 * at lead 100.
 */
const leadOf = (n: number): CrmLead => ({
  id: `l${n}`,
  company_id: 'c',
  cliente_id: `c${n}`,
  vendedor_id: null,
  modo: 'automatico',
  score: 100 - (n % 100),
  score_explicacao: null,
  motivo: 'Sem compra há 64 dias, antes comprava a cada 12 dias',
  tipo: n % 9 ? 'inativo' : 'regularizar_credito',
  sugestoes_produtos: null,
  valor_sugerido: n * 3.5,
  status: states[n % states.length]!,
  motivo_perda: null,
  observacoes: null,
  parametros_geracao: null,
  created_at: '2026-01-01T10:00:00Z',
  cliente: {
    id: `c${n}`,
    codigo: String(n),
    razao_social: `Machado & Ferreira ${n} Comércio de Alimentos Ltda`,
    nome_fantasia: null,
    cidade: 'Campinas',
    uf: 'SP',
    telefone: null,
  },
  vendedor: n % 3 ? null : { id: asVendedorId('v'), nome: 'Rafael Souza', user_id: null },
});

const nothing = () => {};
/**
 * Made once outside `show`, so the table gets the same object at every drawing.
 */
const deeds = { onOpen: nothing, onAbout: nothing, remove: nothing, convert: nothing, call: nothing };

export function show(count: number) {
  const leads = Array.from({ length: count }, (_, n) => leadOf(n));
  createRoot(document.body.appendChild(document.createElement('div'))).render(
    <MemoryRouter>
      <QueryClientProvider client={new QueryClient()}>
        <KitProvider>
          <h2>Leads</h2>
          <LeadTable listed={leads} selected={[]} onSelect={() => {}} deeds={deeds} />
        </KitProvider>
      </QueryClientProvider>
    </MemoryRouter>,
  );
}
