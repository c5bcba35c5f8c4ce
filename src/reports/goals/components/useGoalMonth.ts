import { useAddressParam } from '@/kit/page/useAddressParam';
import { type GoalMonth, monthOf } from '../rules/goalMonth';

/** The month that a screen of goals shows, kept in the address; the running one at first. */
export function useGoalMonth() {
  const now = monthOf(new Date());
  const [mes, setMes] = useAddressParam('mes', String(now.mes));
  const [ano, setAno] = useAddressParam('ano', String(now.ano));
  // Anybody may have changed the address.
  const month: GoalMonth = {
    mes: Number(mes) >= 1 && Number(mes) <= 12 ? Math.trunc(Number(mes)) : now.mes,
    ano: /^2\d{3}$/.test(ano) ? Number(ano) : now.ano,
  };
  return { month, isRunning: month.mes === now.mes && month.ano === now.ano, setMes, setAno };
}
