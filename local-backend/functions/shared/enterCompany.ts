import { createHash, randomBytes } from 'node:crypto';
import { Refusal } from './companyAdmins';
import { markOfMasterPassword } from './masterPassword';
import type { WorkspaceCall } from './workspaceCall';

const rules = [
  ...['bloquear_cliente_inadimplente', 'permitir_venda_sem_estoque', 'exigir_geolocalizacao_pedido'],
  'reservar_estoque_pedido',
];

/** A pass for this one company, which opens it to the signed-in administrator until the console closes. */
export async function enterCompany({
  asService,
  claims,
  tenantId,
  expiresAt,
  serviceRoleKey,
}: WorkspaceCall) {
  if (!claims.sub) throw new Refusal(403, 'Entre no aplicativo com um usuário administrador.');
  const pass = randomBytes(32).toString('base64url');
  await asService(
    `with ended as (delete from private.passes_empresa where valido_ate < now())
     insert into private.passes_empresa (hash, user_id, tenant_id, valido_ate, senha)
     values ($1, $2, $3, $4, $5)`,
    [
      createHash('sha256').update(pass).digest('hex'),
      claims.sub,
      tenantId,
      new Date(expiresAt).toISOString(),
      markOfMasterPassword(serviceRoleKey),
    ],
  );
  // Everybody keeps a copy of the company's order rules; from an outdated one the next change would undo the others.
  await asService(
    `insert into configuracoes (tenant_id, vendedor_id, ${rules.join(', ')})
     select tenant_id, $2, ${rules.join(', ')} from configuracoes
     where tenant_id = $1 and vendedor_id <> $2 order by updated_at desc, id limit 1
     on conflict (tenant_id, vendedor_id) do update
       set (${rules.join(', ')}) = (${rules.map((name) => `excluded.${name}`).join(', ')})`,
    [tenantId, claims.sub],
  );
  return { pass };
}
