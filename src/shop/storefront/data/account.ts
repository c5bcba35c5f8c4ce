import { deviceText } from '@/shared/textStorage';
import { callShop } from './callShop';

export type LojaCliente = {
  id: string;
  nome: string;
  telefone: string;
  email: string;
  endereco: string | null;
  telefone_verificado: boolean;
  vitrine_id: string;
};

const RECORD = 'loja-cliente';
/** Apart from the record, which screens read and show. */
const PROOF = 'loja-sessao';

export function storedCustomer(): LojaCliente | null {
  try {
    const stored = JSON.parse(deviceText.read(RECORD) ?? 'null');
    return typeof stored?.id === 'string' && deviceText.read(PROOF) ? stored : null;
  } catch {
    return null;
  }
}

export const signInProof = () => deviceText.read(PROOF);

export function signOutLojaCliente() {
  const sessao = signInProof();
  // Whoever has copied it from the device gets no further. Without a network it ends by itself.
  if (sessao) callShop('vitrine-auth', { action: 'logout', sessao }).catch(() => {});
  deviceText.remove(RECORD);
  deviceText.remove(PROOF);
}

type Answer = {
  success: boolean;
  error?: string;
  cliente?: Omit<LojaCliente, 'vitrine_id'>;
  sessao?: string;
};

/** Signs in, registers or changes; what it answers is on the device from then on. */
export async function callAccounts(
  vitrine_id: string,
  action: 'login' | 'register' | 'update',
  fields: object,
): Promise<LojaCliente> {
  const body = action === 'update' ? { sessao: signInProof(), ...fields } : { vitrine_id, ...fields };
  const { success, error, cliente, sessao } = await callShop<Answer>('vitrine-auth', { action, ...body });
  if (!success || !cliente || !sessao) throw new Error(error || 'Tente novamente.');
  const { id, nome, telefone, email, endereco, telefone_verificado } = cliente;
  const record = { id, nome, telefone, email, endereco, telefone_verificado, vitrine_id };
  deviceText.write(RECORD, JSON.stringify(record));
  deviceText.write(PROOF, sessao);
  return record;
}
