import { asLoginId, asVendedorId, type LoginId, type VendedorId } from '@/shared/ids';
import { createLogin } from '../server/logins';
import { insertRows, type Writer } from './insertRows';
import type { Random } from './random';

export const samplePassword = 'exemplo123';

const modules = [
  ...['vendas', 'mix_comercial', 'b2b', 'crm', 'bi', 'estoque', 'pedido_inteligente', 'sales_intelligence'],
  ...['pricing', 'lideranca', 'vitrine_digital', 'roteirizacao', 'trade_marketing'],
];

const staff = [
  { email: 'admin@exemplo.com.br', nome: 'Marina Duarte', admin: true },
  { email: 'lider@exemplo.com.br', nome: 'Carlos Menezes', cargo: 'gerente' },
  { email: 'vendedor@exemplo.com.br', nome: 'João Pereira', cargo: 'vendedor' },
  { email: 'fernanda@exemplo.com.br', nome: 'Fernanda Lima', cargo: 'vendedor' },
  { email: 'rafael@exemplo.com.br', nome: 'Rafael Souza', cargo: 'vendedor' },
  { email: 'luciana@exemplo.com.br', nome: 'Luciana Prado', cargo: 'vendedor' },
] as const;

export type Salesperson = {
  id: VendedorId;
  userId: LoginId;
  codigo: string;
  nome: string;
  isLeader: boolean;
};

export async function addLogin(
  db: Writer,
  tenantId: string,
  login: { id: string; email: string; nome: string; role?: 'admin' | 'cliente' },
): Promise<void> {
  await createLogin(db, { ...login, password: samplePassword, metadata: { nome: login.nome } });
  await db.query('update profiles set aprovado = true where id = $1', [login.id]);
  await insertRows(db, 'tenant_members', [
    { tenant_id: tenantId, user_id: login.id, role: login.role === 'admin' ? 'owner' : 'user' },
  ]);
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

  const team: Salesperson[] = [];
  let adminId = asLoginId('');
  for (const person of staff) {
    const userId = asLoginId(random.id());
    const isAdmin = 'admin' in person;
    await addLogin(db, tenantId, {
      id: userId,
      email: person.email,
      nome: person.nome,
      role: isAdmin ? 'admin' : undefined,
    });
    if (isAdmin) adminId = userId;
    else {
      const codigo = String(team.length + 1);
      team.push({
        id: asVendedorId(random.id()),
        userId,
        codigo,
        nome: person.nome,
        isLeader: person.cargo === 'gerente',
      });
    }
  }
  const [leader, ...salespeople] = team as [Salesperson, ...Salesperson[]];
  await insertRows(
    db,
    'vendedores',
    team.map((person) => ({
      id: person.id,
      tenant_id: tenantId,
      user_id: person.userId,
      codigo: person.codigo,
      nome: person.nome,
      cargo: person.isLeader ? 'gerente' : 'vendedor',
      tipo: person === team.at(-1) ? 'interno' : 'externo',
      email: staff.find(({ nome }) => nome === person.nome)!.email,
      celular: random.phone(),
      cidade: 'Campinas',
      uf: 'SP',
      regiao: 'Região de Campinas',
      comissao_percentual: person.isLeader ? 1 : 3.5,
      base_latitude: -22.9056,
      base_longitude: -47.0608,
      base_endereco: 'Rua Barão de Jaguara, 1000 - Centro, Campinas/SP',
      superior_imediato_id: person.isLeader ? null : leader.id,
      cpf: null,
    })),
  );
  await insertRows(
    db,
    'hierarquia_comercial',
    salespeople.map(({ id }) => ({ tenant_id: tenantId, vendedor_id: id, superior_id: leader.id })),
  );
  return { tenantId, adminId, leader, salespeople, team };
}

export type People = Awaited<ReturnType<typeof addPeople>>;
