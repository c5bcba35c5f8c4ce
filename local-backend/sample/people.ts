/*
 * Creates the tenant, its administrator and two sales teams, and returns their ids for the other
 * steps. The tenant comes first because memberships and salespeople refer to it, and within a team
 * each login precedes the row in vendedores that carries its user_id. Ids, phone numbers and the
 * company number come from the random source in call order, so one more draw shifts those after
 * it. The second team has its own source and leaves the caller's untouched.
 */
import { asLoginId, asVendedorId, type LoginId, type VendedorId } from '@/shared/ids';
import { createLogin } from '../server/logins';
import { insertRows, type Writer } from './insertRows';
import { createRandom, type Random } from './random';

/**
 * Shared by the logins that addLogin creates.
 */
export const samplePassword = 'exemplo123';

/**
 * Each key becomes a flag set to true in the tenant's modulos_permitidos.
 */
const modules = [
  ...['vendas', 'mix_comercial', 'b2b', 'crm', 'bi', 'estoque', 'pedido_inteligente', 'sales_intelligence'],
  ...['pricing', 'lideranca', 'vitrine_digital', 'roteirizacao', 'trade_marketing'],
];

/**
 * Has a login and owns the tenant, but gets no row in vendedores and belongs to neither team.
 */
const admin = { email: 'admin@exemplo.com.br', nome: 'Marina Duarte' };

/** Each with the leader first. */
const regions = [
  {
    staff: [
      { email: 'lider@exemplo.com.br', nome: 'Carlos Menezes' },
      { email: 'vendedor@exemplo.com.br', nome: 'João Pereira' },
      { email: 'fernanda@exemplo.com.br', nome: 'Fernanda Lima' },
      { email: 'rafael@exemplo.com.br', nome: 'Rafael Souza' },
      { email: 'luciana@exemplo.com.br', nome: 'Luciana Prado' },
    ],
    base: {
      cidade: 'Campinas',
      regiao: 'Região de Campinas',
      base_latitude: -22.9056,
      base_longitude: -47.0608,
      base_endereco: 'Rua Barão de Jaguara, 1000 - Centro, Campinas/SP',
    },
  },
  {
    staff: [
      { email: 'helena@exemplo.com.br', nome: 'Helena Castro' },
      { email: 'diego@exemplo.com.br', nome: 'Diego Martins' },
      { email: 'camila@exemplo.com.br', nome: 'Camila Freitas' },
    ],
    base: {
      cidade: 'Sorocaba',
      regiao: 'Região de Sorocaba',
      base_latitude: -23.5015,
      base_longitude: -47.4526,
      base_endereco: 'Rua da Penha, 500 - Centro, Sorocaba/SP',
    },
  },
] as const;

export type Salesperson = {
  /**
   * The row in vendedores, which is not the login: orders name the seller by id, but whoever typed
   * them by userId.
   */
  id: VendedorId;
  userId: LoginId;
  codigo: string;
  nome: string;
  isLeader: boolean;
};

/**
 * Creates a login that can be used at once: account, approval, membership and, where given, a
 * role. Calls must come after the tenant's insert, because the membership refers to it.
 */
export async function addLogin(
  db: Writer,
  tenantId: string,
  login: { id: string; email: string; nome: string; role?: 'admin' | 'cliente' },
): Promise<void> {
  await createLogin(db, { ...login, password: samplePassword, metadata: { nome: login.nome } });
  // An update changes nothing if the profile doesn't exist, so this can't go before createLogin.
  await db.query('update profiles set aprovado = true where id = $1', [login.id]);
  // Only an admin becomes owner; customers and staff without a role are plain users.
  await insertRows(db, 'tenant_members', [
    { tenant_id: tenantId, user_id: login.id, role: login.role === 'admin' ? 'owner' : 'user' },
  ]);
  // Sales staff are passed without a role and so have no row in user_roles.
  if (login.role) await insertRows(db, 'user_roles', [{ user_id: login.id, role: login.role }]);
}

/** The company, its people and who leads whom. */
export async function addPeople(db: Writer, random: Random) {
  const tenantId = random.id();
  await insertRows(db, 'tenants', [
    {
      id: tenantId,
      name: 'Distribuidora Serra Azul',
      slug: 'serra-azul',
      razao_social: 'Serra Azul Distribuidora de Alimentos Ltda',
      cnpj: random.cnpj(),
      plano: 'enterprise',
      max_usuarios: 50,
      max_vendedores: 30,
      modulos_permitidos: Object.fromEntries(modules.map((key) => [key, true])),
    },
  ]);

  const adminId = asLoginId(random.id());
  await addLogin(db, tenantId, { ...admin, id: adminId, role: 'admin' });
  const { leader, salespeople } = await addTeam(db, random, tenantId, 0);
  // By a chance of its own: the first team and its customers stay as they are, whatever becomes of this one.
  const secondTeam = await addTeam(db, createRandom(20_260_108), tenantId, 1);
  // Just the first team with its leader in front; the second is returned separately and is not
  // part of this list.
  const team = [leader, ...salespeople];
  return { tenantId, adminId, leader, salespeople, team, secondTeam };
}

/**
 * Adds the logins one by one, then all salespeople in one insert, and finally who reports to whom.
 * The region chooses staff, base and first code.
 */
async function addTeam(db: Writer, random: Random, tenantId: string, region: 0 | 1) {
  const { staff, base } = regions[region];
  // Codes run on across the regions: five people in the first have 1 to 5, so the second begins at
  // 6.
  const firstCode = region === 0 ? 1 : regions[0].staff.length + 1;
  const people: Salesperson[] = [];
  for (const [place, { email, nome }] of staff.entries()) {
    const userId = asLoginId(random.id());
    await addLogin(db, tenantId, { id: userId, email, nome });
    const codigo = String(firstCode + place);
    people.push({ id: asVendedorId(random.id()), userId, codigo, nome, isLeader: place === 0 });
  }
  // The first of the staff is the leader, which the cast can promise because neither region's list
  // is empty.
  const [leader, ...salespeople] = people as [Salesperson, ...Salesperson[]];
  // The last person of each team works inside, the others outside. The leader has no superior,
  // while the rest point to the leader's row in this same insert.
  await insertRows(
    db,
    'vendedores',
    people.map(({ id, userId, codigo, nome, isLeader }, place) => ({
      ...base,
      id,
      tenant_id: tenantId,
      user_id: userId,
      codigo,
      nome,
      cargo: isLeader ? 'gerente' : 'vendedor',
      tipo: place === staff.length - 1 ? 'interno' : 'externo',
      email: staff[place]!.email,
      celular: random.phone(),
      uf: 'SP',
      comissao_percentual: isLeader ? 1 : 3.5,
      superior_imediato_id: isLeader ? null : leader.id,
      cpf: null,
    })),
  );
  // Holds the same relation as superior_imediato_id above, so a change of leader concerns both.
  // The leader has no row here.
  await insertRows(
    db,
    'hierarquia_comercial',
    salespeople.map(({ id }) => ({ tenant_id: tenantId, vendedor_id: id, superior_id: leader.id })),
  );
  return { leader, salespeople };
}

export type People = Awaited<ReturnType<typeof addPeople>>;
