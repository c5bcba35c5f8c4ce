/*
 * Fills an empty database with a working distributor, a small second company and a third one on
 * its first day. One transaction runs the steps in a fixed order, each taking what earlier ones
 * returned or stored, such as the tenant's id, the catalog and the customers. One random generator
 * and one calendar are shared, so the data depends on the order of the steps as well as on the
 * seed and the date. Statistics are refreshed once everything is committed.
 */
import type { Database } from '../server/database';
import { addBi } from './bi';
import { createCalendar } from './calendar';
import { addCatalog } from './catalog';
import { addCommercialRules } from './commercialRules';
import { addCrm } from './crm';
import { addCrmAutomations } from './crmAutomations';
import { addCrmEmails } from './crmEmails';
import { addCrmLeads } from './crmLeads';
import { addCrmSelling } from './crmSelling';
import { addCustomers } from './customers';
import { addDailyWork } from './dailyWork';
import { addErpConnection } from './erp';
import { addGuidedSelling } from './guidedSelling';
import { insertRows, type Writer } from './insertRows';
import { addIntegration } from './integration';
import { addLeadership } from './leadership';
import { addMessaging } from './messaging';
import { addMix } from './mix';
import { addOrders } from './orders';
import { addLogin, addPeople } from './people';
import { addPortal } from './portal';
import { addPricing } from './pricing';
import { createRandom, type Random } from './random';
import { addNight } from './reports';
import { addRoutePlans } from './routePlans';
import { addShop } from './shop';
import { addSupervision } from './supervision';
import { addSyncRuns } from './syncRuns';

export { samplePassword } from './people';

/**
 * A distributor at work, with dates around today, and a second small company that must never see the first.
 * Both are the same at every start.
 */
export async function fillSample(db: Database, now = new Date()): Promise<void> {
  // Each draw moves this generator on. A step that draws more, or a new one placed in between,
  // changes the ids and amounts of all later steps that use it.
  const random = createRandom(20_260_107);
  // Made once, so that all steps reckon from the same moment even if filling takes a while.
  const calendar = createCalendar(now);
  // A step that throws undoes everything, so no half-filled sample remains. The steps that act in
  // somebody's name also need the transaction, because inNameOf sets the user and role for its
  // duration.
  await db.transaction(async (tx) => {
    // Comes first because the tenant's id and the people are used by nearly everything below.
    const people = await addPeople(tx, random);
    const catalog = await addCatalog(tx, random, people.tenantId);
    const customers = await addCustomers(tx, random, people, catalog);
    await addCommercialRules(tx, random, calendar, people, catalog, customers);
    const orders = await addOrders(tx, random, calendar, people, catalog, customers);
    await addGuidedSelling(tx, calendar, people);
    await addDailyWork(tx, random, calendar, { people, catalog, customers, orders });
    await addMix(tx, calendar, people, catalog);
    await addPricing(tx, calendar, people, catalog);
    // Reads orders and visits back from the database, so it has to follow the steps that store
    // them.
    await addLeadership(tx, calendar, people);

    // The first active customer gets a login and is the one used for portal and shop. Without an
    // active customer the next lines would fail on undefined.
    const buyer = customers.customers.find(({ status }) => status === 'ativo')!;
    const buyerLogin = random.id();
    await addLogin(tx, people.tenantId, {
      id: buyerLogin,
      email: 'cliente@exemplo.com.br',
      nome: buyer.nome_fantasia,
      role: 'cliente',
    });
    // The login by itself carries no customer; this row ties the two together.
    await insertRows(tx, 'clientes_usuarios', [
      { tenant_id: people.tenantId, user_id: buyerLogin, cliente_id: buyer.id },
    ]);
    await addPortal(tx, calendar, catalog, buyer);
    await addShop(tx, calendar, catalog, customers.customers, buyer);
    // Its ids and prices come from the shared generator, and its result is needed for the second
    // CRM company below.
    const other = await addOtherCompany(tx, random);
    await addNewCompany(tx);
    await addRoutePlans(tx, random, calendar, people, customers);
    const { adminId, leader, salespeople } = people;
    // Two companies, each tied to its own tenant; the new company gets none. The first takes up to
    // ten active customers, the portal's buyer at their head, as both pick from the same list in
    // the same order. addMessaging later looks up a gateway key by company slug, so a changed slug
    // needs an entry there too.
    await addCrm(tx, calendar, [
      {
        tenantId: people.tenantId,
        name: 'Serra Azul',
        slug: 'serra-azul',
        members: [
          { userId: adminId, role: 'owner' },
          { userId: leader.userId, role: 'supervisor' },
          ...salespeople.map(({ userId }) => ({ userId, role: 'attendant' as const })),
        ],
        customers: customers.customers.filter(({ status }) => status === 'ativo').slice(0, 10),
      },
      {
        tenantId: other.tenantId,
        name: 'Outra Distribuidora',
        slug: 'outra',
        members: [{ userId: other.adminId, role: 'owner' }],
        customers: other.customers,
      },
    ]);
    await addCrmSelling(tx, calendar, people);
    // Reads the CRM companies from the database and would write nothing if it ran before addCrm.
    await addMessaging(tx);
    await addCrmLeads(tx);
    await addCrmEmails(tx);
    await addCrmAutomations(tx);
    await addSupervision(tx, random, calendar, people, customers);
    await addBi(tx, random, people);
    await addErpConnection(tx, people.tenantId);
    await addSyncRuns(tx, calendar, people.tenantId);
    await addIntegration(tx, calendar, people.tenantId);
    await addNight(tx, people);
  });
  // Without fresh counts the first reads would choose slow plans.
  await db.exec('analyze');
}

/** A company on its first day, to be set up by its administrator. */
async function addNewCompany(db: Writer) {
  // Fixed ids instead of drawn ones, so this company takes nothing from the shared generator and
  // can be changed without altering the others.
  const id = 'a0000000-0000-4000-8000-000000000001';
  await insertRows(db, 'tenants', [
    {
      id,
      name: 'Nova Distribuidora',
      slug: 'nova',
      modulos_permitidos: { vendas: true, estoque: true, crm: true },
    },
  ]);
  await addLogin(db, id, {
    id: 'a0000000-0000-4000-8000-000000000002',
    email: 'admin@nova.com.br',
    nome: 'Nair Nova',
    role: 'admin',
  });
  await addErpConnection(db, id);
}

/**
 * Just enough to trade with: one price table, three products and two customers. The ids of the
 * table and the products are kept in variables because later rows refer to them.
 */
async function addOtherCompany(db: Writer, random: Random) {
  const tenantId = random.id();
  await insertRows(db, 'tenants', [
    {
      id: tenantId,
      name: 'Outra Distribuidora',
      slug: 'outra',
      modulos_permitidos: { vendas: true, estoque: true, crm: true },
    },
  ]);
  const adminId = random.id();
  await addLogin(db, tenantId, {
    id: adminId,
    email: 'admin@outra.com.br',
    nome: 'Paulo Outra',
    role: 'admin',
  });
  await addErpConnection(db, tenantId);
  await insertRows(db, 'empresa_configuracoes', [
    { tenant_id: tenantId, nome_fantasia: 'Outra Distribuidora' },
  ]);
  const table = { id: random.id(), tenant_id: tenantId, codigo: '1', nome: 'Única' };
  await insertRows(db, 'tabelas_preco', [table]);
  // Codes run from 1001 to 1003. For each product the id is drawn before the price, so swapping
  // the two properties would change both.
  const products = ['Ração para Cães 15kg', 'Ração para Gatos 10kg', 'Areia Sanitária 4kg'].map(
    (nome, index) => ({
      id: random.id(),
      tenant_id: tenantId,
      codigo: String(1001 + index),
      nome,
      preco_base: random.whole(20, 140),
      estoque_disponivel: 50,
    }),
  );
  await insertRows(db, 'produtos', products);
  // Each product costs its base price in the single table, so the two never disagree.
  await insertRows(
    db,
    'precos_produto',
    products.map(({ id, preco_base }) => ({
      tenant_id: tenantId,
      tabela_preco_id: table.id,
      produto_id: id,
      preco: preco_base,
    })),
  );
  // Codes 2001 and 2002, apart from the product codes. The legal name is the trade name with Ltda
  // added.
  const customers = ['Pet Shop Amigo Fiel', 'Agropecuária do Vale'].map((name, index) => ({
    id: random.id(),
    tenant_id: tenantId,
    codigo: String(2001 + index),
    razao_social: `${name} Ltda`,
    nome_fantasia: name,
    cnpj_cpf: random.cnpj(),
    cidade: 'Sorocaba',
    uf: 'SP',
    tabela_preco_id: table.id,
  }));
  await insertRows(db, 'clientes', customers);
  // What the CRM needs to set up this company: its tenant, its owner and its customers.
  return { tenantId, adminId, customers };
}
