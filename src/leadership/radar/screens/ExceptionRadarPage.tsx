/*
 * Shows the general radar and the mix radar as two tabs of one page, both drawn by RadarTab. Both
 * queries are started by the page, so each tab's label can show its number of critical exceptions
 * and one button can refresh the two. What differs between the radars is handed over as props:
 * labels, icons, counters, the stake of a row and the text for an empty list.
 */
import { Button } from '@mantine/core';
import {
  IconBasketOff,
  IconCalendarOff,
  IconDeviceMobileOff,
  IconDiscount2,
  IconRefresh,
  IconStar,
  IconTrendingDown,
  IconUserExclamation,
} from '@tabler/icons-react';
import { toneClass } from '@/kit/marks/tones';
import { AddressTabs } from '@/kit/page/AddressTabs';
import { formatWholeMoney } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import { LeadershipLayout } from '../../frame/components/LeadershipLayout';
import styles from '../../team/components/team.module.css';
import { RadarTab } from '../components/RadarTab';
import { useExceptionRadar, useMixExceptions } from '../data/radar';
import { exceptionTypeConfig } from '../rules/generalRadar';
import { mixExceptionTypeConfig } from '../rules/mixRadar';

const help = {
  title: 'O que é o Radar de Exceções?',
  description: 'Identifica automaticamente situações que fogem do padrão e requerem ação imediata do gestor.',
  items: [
    'Queda de vendas: vendedores com redução significativa',
    'Clientes sem visita: carteira desatendida',
    'Mix baixo: produtos estratégicos não vendidos',
    'Preço abaixo: descontos excessivos',
    'Sem uso do app: vendedores inativos',
  ],
  tip: 'Priorize os itens críticos (vermelho) primeiro. Eles têm maior impacto financeiro.',
};

/**
 * RadarTab asks for an icon for each key of exceptionTypeConfig, so a new type there needs one
 * here before it compiles.
 */
const icons = {
  queda_vendas: IconTrendingDown,
  cliente_sem_visita: IconCalendarOff,
  mix_baixo: IconBasketOff,
  preco_abaixo: IconDiscount2,
  sem_uso_app: IconDeviceMobileOff,
};
/**
 * Kept apart from the icons above because the two radars share no type; its keys are those of
 * mixExceptionTypeConfig.
 */
const mixIcons = {
  vendedor_mix_baixo: IconUserExclamation,
  cliente_sem_base: IconBasketOff,
  sku_estrategico_ignorado: IconStar,
};

/**
 * The part that both summaries take from countSeverities, which lets one counter serve either
 * radar.
 */
type Counts = { criticos: number; alertas: number; atencao: number };
/**
 * The const assertion keeps severity as the literal critico; as a plain string it would not fit
 * the Severity that RadarTab expects.
 */
const criticos = { title: 'Críticos', severity: 'critico', value: (sums: Counts) => sums.criticos } as const;
const alertas = { title: 'Alertas', severity: 'alerta', value: (sums: Counts) => sums.alertas } as const;
/**
 * Used in the general radar only; the mix radar gives its remaining tiles to the numbers of
 * sellers and customers.
 */
const atencao = { title: 'Atenção', severity: 'atencao', value: (sums: Counts) => sums.atencao } as const;

export function ExceptionRadarPage() {
  // Called here and not inside a tab, since the labels and the button need both results whichever
  // tab is open.
  const general = useExceptionRadar();
  const mix = useMixExceptions();
  // The stake is money in the general radar and is left out at 0, as for sellers without orders.
  // In the mix radar it is the percentage in detalhes, which only vendedor_mix_baixo carries, so
  // other rows show none. The type filters have a word each in the address, tipo and tipo-mix, so
  // a type chosen in one radar is not looked for in the other.
  return (
    <LeadershipLayout
      title="Radar de Exceções"
      needsLeader
      subtitle="Tudo que está fora do padrão e precisa de atenção"
      help={help}
      actions={
        <Button
          variant="default"
          leftSection={<IconRefresh size={18} aria-hidden />}
          loading={general.fetchStatus === 'fetching' || mix.fetchStatus === 'fetching'}
          onClick={() => {
            // Neither call is awaited; the button follows fetchStatus instead and keeps turning
            // until both are done, also when a fetch began elsewhere.
            general.refetch();
            mix.refetch();
          }}
        >
          Atualizar
        </Button>
      }
    >
      <AddressTabs
        label="Radar"
        tabs={[
          {
            id: 'geral',
            label: <TabLabel text="Geral" count={general.data?.resumo.criticos} />,
            content: (
              <RadarTab
                query={general}
                title="Exceções detectadas"
                types={exceptionTypeConfig}
                icons={icons}
                param="tipo"
                counters={[
                  criticos,
                  alertas,
                  atencao,
                  { title: 'Impacto Est.', value: ({ impactoTotal }) => formatWholeMoney(impactoTotal) },
                ]}
                stakeOf={({ impactoFinanceiro = 0 }) =>
                  impactoFinanceiro > 0 && formatWholeMoney(impactoFinanceiro)
                }
                allClear={{
                  title: 'Tudo sob controle!',
                  text: 'Nenhuma exceção detectada com os filtros atuais.',
                }}
              />
            ),
          },
          {
            id: 'mix',
            label: <TabLabel text="Mix Ideal" count={mix.data?.resumo.criticos} />,
            content: (
              <RadarTab
                query={mix}
                title="Exceções de Mix detectadas"
                types={mixExceptionTypeConfig}
                icons={mixIcons}
                param="tipo-mix"
                counters={[
                  criticos,
                  alertas,
                  { title: 'Vendedores', value: ({ vendedoresProblema }) => vendedoresProblema },
                  { title: 'Clientes', value: ({ clientesProblema }) => clientesProblema },
                ]}
                stakeOf={({ detalhes: { percentualMedio } }) =>
                  typeof percentualMedio === 'number' && (
                    <span
                      className={`${styles.toned} ${toneClass(percentualMedio < 50 ? 'danger' : 'warning')}`}
                    >
                      {percentualMedio}%
                    </span>
                  )
                }
                allClear={{
                  title: 'Mix sob controle!',
                  text: 'Nenhuma exceção de mix detectada com os filtros atuais.',
                }}
              />
            ),
          },
        ]}
      />
    </LeadershipLayout>
  );
}

/**
 * The count is undefined until the query has data and then falls back to 0, for which no number is
 * drawn; a radar still loading thus looks like one without critical exceptions. Being a const
 * below the page is no problem, as it is read only when the page renders.
 */
const TabLabel = ({ text, count = 0 }: { text: string; count?: number }) => (
  <>
    {text}
    {count > 0 && (
      <strong className={`${styles.toned} ${toneClass('danger')}`}> {formatNumber(count)}</strong>
    )}
  </>
);
