import { matchesSearch } from '@/shared/text';

type Login = { nome: string; email: string | null; aprovado: boolean | null };

export type UserFilter = 'todos' | 'pendentes' | 'aprovados';

/** Logins from before approvals existed have no answer stored: they are in. */
export const isWaiting = ({ aprovado }: Pick<Login, 'aprovado'>) => aprovado === false;

export function filterUsers<User extends Login>(users: readonly User[], filter: UserFilter, search: string) {
  return users.filter(
    (user) =>
      (filter === 'todos' || isWaiting(user) === (filter === 'pendentes')) &&
      matchesSearch([user.nome, user.email], search),
  );
}

const roleLabels: Record<string, string> = { admin: 'Administrador', cliente: 'Cliente' };
export const roleLabelOf = (role: string) => roleLabels[role] ?? 'Usuário';

/** What is wrong with a new password, or nothing. */
export function passwordFault(password: string, repeated: string): string | null {
  if (password.length < 6) return 'A senha deve ter no mínimo 6 caracteres';
  return password === repeated ? null : 'As senhas não conferem';
}
