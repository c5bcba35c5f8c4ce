/*
 * Lists the members of a company, approves them, changes their role and switches them on or off. A
 * change touches the membership in `tenant_members` and then what belongs to the person in all
 * companies, `profiles` or `user_roles`, for which it takes the user from the membership just
 * changed. So an id from another company changes nothing in either place.
 */
import { Refusal } from './companyAdmins';
import { refuseMissing, requiredId, requiredRole } from './platformConsole';
import { done, type WorkspaceActions, type WorkspaceCall } from './workspaceCall';

/** Approval and the administrator's role count in every company of a login: none decides for the others. */
async function refuseShared({ asService, tenantId }: WorkspaceCall, userId: string) {
  const [login] = await asService<{ is_shared: boolean }>(
    'select private.belongs_elsewhere($1, $2) as is_shared',
    [userId, tenantId],
  );
  if (login?.is_shared) throw new Refusal(403, 'Este usuário também pertence a outra empresa');
}

export const companyPeople: WorkspaceActions = {
  list_users: ({ asService, tenantId }) =>
    asService(
      `select m.id, m.user_id, m.role, m.ativo,
         jsonb_build_object('nome', p.nome, 'email', p.email, 'aprovado', p.aprovado) as profile
       from tenant_members m left join profiles p on p.id = m.user_id
       where m.tenant_id = $1 order by lower(p.nome), m.id`,
      [tenantId],
    ),

  approve_user: async (call) => {
    const userId = requiredId(call.data.user_id);
    await refuseShared(call, userId);
    // The profile is approved only if the first part found a membership here; otherwise no row
    // comes back and `refuseMissing` gets an empty list.
    refuseMissing(
      await call.asService(
        `with member as (
           update tenant_members set ativo = true where user_id = $1 and tenant_id = $2 returning user_id)
         update profiles set aprovado = true, ativo = true where id in (select user_id from member) returning id`,
        [userId, call.tenantId],
      ),
    );
    return done;
  },

  update_user_role: async (call) => {
    const role = requiredRole(call.data.role);
    const [member] = await call.asService<{ id: string; user_id: string }>(
      'select id, user_id from tenant_members where id = $1 and tenant_id = $2',
      [requiredId(call.data.member_id), call.tenantId],
    );
    // This has to stop an unknown member: the lines below use `member!` without another check.
    refuseMissing(member ? [member] : []);
    await refuseShared(call, member!.user_id);
    // Both tables change in one statement, so the role and the entry in `user_roles` stand or fall
    // together. Every role but `user` brings the `admin` entry; going back to `user` removes it.
    await call.asService(
      role === 'user'
        ? `with member as (update tenant_members set role = $2 where id = $1 returning user_id)
           delete from user_roles where role = 'admin' and user_id in (select user_id from member)`
        : `with member as (update tenant_members set role = $2 where id = $1 returning user_id)
           insert into user_roles (user_id, role) select user_id, 'admin' from member on conflict do nothing`,
      [member!.id, role],
    );
    return done;
  },

  toggle_user_active: async ({ asService, tenantId, data }) => {
    // A shared login is not refused here: its membership is switched and its profile left alone.
    // The last select reads `member`, so such a person still counts as found. Anything but a real
    // `true` in `ativo` switches off.
    refuseMissing(
      await asService(
        `with member as (
           update tenant_members set ativo = $3 where id = $1 and tenant_id = $2 returning user_id),
         -- Whoever has no other company reads why he gets in no more.
         person as (
           update profiles set ativo = $3
           where id in (select user_id from member) and not private.belongs_elsewhere(id, $2))
         select user_id from member`,
        [requiredId(data.member_id), tenantId, data.ativo === true],
      ),
    );
    return done;
  },
};
