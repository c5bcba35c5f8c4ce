import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { callFunction } from '@/backend/callFunction';
import { dataOrThrow, supabase } from '@/backend/client';
import { insertRow, updateRow } from '@/backend/rowWrites';
import { openTestBackend } from '@/backend/testBackend';
import { newId } from '@/shared/ids';
import { repeatableIds } from '@/shared/repeatableIds';
import type { GeneratedLead } from '../rules/generation';
import { dealFromLead } from './leadDeeds';

// The client wants one to exist as soon as it is loaded; nothing here listens to changes.
vi.hoisted(() => vi.stubGlobal('WebSocket', class {}));

let backend: Awaited<ReturnType<typeof openTestBackend>>;
let companyId: string;

/** Each order is so many days old and worth 100 reais. */
async function addCustomer(codigo: string, orderDays: number[], columns = {}) {
  const id = newId();
  const row = { id, tenant_id: backend.tenantId, codigo, razao_social: `Loja ${codigo}`, ...columns };
  await insertRow('clientes', row);
  for (const days of orderDays) {
    await backend.db.query(
      `insert into pedidos (tenant_id, numero, cliente_id, status, valor_total, data_pedido)
       values ($1, gen_random_uuid(), $2, 'delivered', 100, now() - make_interval(days => $3))`,
      [backend.tenantId, id, days],
    );
  }
  return id;
}
const generate = (request: object) => callFunction<{ leads: GeneratedLead[] }>('generate-leads', request);
const found = async (request: object) =>
  (await generate(request)).leads.map(({ cliente_codigo, motivo }) => [cliente_codigo, motivo]);

beforeAll(async () => {
  backend = await openTestBackend();
  await backend.addMember('dona@exemplo.com.br', { isAdmin: true });
  await supabase.auth.signInWithPassword({ email: 'dona@exemplo.com.br', password: backend.password });
  companyId = (await supabase.rpc('preparar_crm')).data as string;
  await addCustomer('1', [100, 110, 120]);
  await addCustomer('2', [3, 13, 23]);
  await addCustomer('3', [95], { status: 'bloqueado', limite_credito: 500 });
  await addCustomer('4', [], { cidade: 'Sorocaba', uf: 'SP' });
}, 120_000);
afterAll(() => backend.close());

test('who stopped buying is found with the reason, and blocked customers only where they are asked for', async () => {
  const away = [
    ['1', 'Sem compra há 100 dias, antes comprava a cada 10 dias'],
    ['4', 'Ainda não fez o primeiro pedido'],
  ];
  expect(await found({ modo: 'inativos' })).toEqual(away);
  const blocked = { incluir_bloqueados: true };
  expect(await found({ modo: 'inativos', regras_credito: blocked })).toContainEqual([
    '3',
    'Crédito bloqueado',
  ]);
  const { leads } = await generate({ modo: 'inativos', limite_resultados: 1 });
  expect(leads).toHaveLength(1);
  const { score, score_explicacao } = leads[0]!;
  expect(Object.values(score_explicacao).reduce((sum, part) => sum + part, 0)).toBe(score);
});

test('a sentence narrows by place and time, and one without any is not answered by all customers', async () => {
  const ask = async (prompt: string) => {
    const { leads } = await callFunction<{ leads: GeneratedLead[] }>('generate-leads-ai', { prompt });
    return leads.map(({ cliente_codigo }) => cliente_codigo);
  };
  expect(await ask('Clientes de Sorocaba sem pedidos')).toEqual(['4']);
  expect(await ask('Quem não compra há mais de 60 dias?')).toEqual(['1', '4']);
  await expect(ask('Bom dia')).rejects.toThrow(/Não entendi/);
});

test('a lead that is turned into a deal again finds the deal as people left it', async () => {
  const cliente_id = await addCustomer('5', [], { telefone: '(19) 3232-1010' });
  const id = newId();
  const convert = async () => {
    await insertRow('crm_leads', { id, company_id: companyId, cliente_id, motivo: 'Sem compra', score: 70 });
    const [lead] = dataOrThrow(
      await supabase.from('crm_leads').select('*, cliente:clientes(*), vendedor:vendedores(*)').eq('id', id),
    );
    const target = { company_id: companyId, stage_id: null, assigned_to: null };
    await dealFromLead(lead as never, target, repeatableIds()(newId()));
  };
  await convert();
  await updateRow('crm_opportunities', id, { title: 'Reposição', value: 900 });
  await convert();
  const deals = dataOrThrow(await supabase.from('crm_opportunities').select('title, value, account_id'));
  expect(deals).toEqual([{ title: 'Reposição', value: 900, account_id: expect.any(String) }]);
  expect(dataOrThrow(await supabase.from('crm_leads').select('id'))).toEqual([]);
});
