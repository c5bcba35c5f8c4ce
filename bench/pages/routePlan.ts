import { suggestOnDevice } from '@/visits/plans/data/suggestions';
import { usualWorkingDay } from '@/visits/plans/rules/visitDays';

/** Customers of a few towns around one city, in an order that has nothing to do with where they are. */
const clientesOf = (count: number) =>
  Array.from({ length: count }, (_, n) => ({
    id: String(n),
    codigo: String(n),
    razao_social: `Cliente ${n}`,
    nome_fantasia: null,
    endereco: null,
    numero: null,
    bairro: null,
    cidade: `Cidade ${n % 9}`,
    uf: 'SP',
    status: 'ativo',
    latitude: -22.9 + 0.12 * (n % 3) + 0.04 * Math.sin(n),
    longitude: -47.06 + 0.12 * (n % 9) + 0.04 * Math.cos(n * 3),
    dias_atendimento: null,
    frequencia_atendimento: 'semanal',
    quinzena_inicio: null,
  }));

/** Milliseconds from the question to the whole suggestion. */
export async function timeSuggestion(count: number): Promise<number> {
  const clientes = clientesOf(count);
  const base = { latitude: -22.9, longitude: -47.06 };
  const start = performance.now();
  const { suggestions } = await suggestOnDevice(clientes, { ...usualWorkingDay, base, incluirSabado: true });
  if (suggestions.length !== count) throw new Error(`${suggestions.length} of ${count} customers have a day`);
  return performance.now() - start;
}
