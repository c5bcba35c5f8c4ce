import { ActionIcon, Button, Loader, Switch } from '@mantine/core';
import { IconPlayerPlay } from '@tabler/icons-react';
import { use } from 'react';
import { HelpCenterMark } from '@/calls/helpCenter';
import { DecimalField } from '@/kit/fields/DecimalField';
import { goToRefusedField } from '@/kit/fields/refusedField';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { useChanges } from '@/kit/records/useChanges';
import {
  type IntelligenceConfigForm,
  type IntelligenceEngineKey,
  useIntelligenceConfig,
  useRunIntelligenceEngine,
  useSaveIntelligenceConfig,
} from '../data/intelligence';
import styles from './intelligence.module.css';

const opening: IntelligenceConfigForm = {
  modulo_ativo: false,
  clusterizacao_ativa: true,
  eventos_ativos: true,
  forecast_ativo: true,
  evento_queda_threshold: 20,
  evento_churn_dias_inativo: 45,
  evento_crescimento_threshold: 50,
  evento_desconto_threshold: 15,
  forecast_horizonte_meses: 3,
  acoes_automaticas: false,
  notificar_eventos_criticos: true,
};

type Name<Value> = {
  [Key in keyof IntelligenceConfigForm]: IntelligenceConfigForm[Key] extends Value ? Key : never;
}[keyof IntelligenceConfigForm];

const engines: { key: IntelligenceEngineKey; title: string; text: string; field?: Name<boolean> }[] = [
  {
    key: 'cluster',
    title: 'Clusterização de Clientes',
    text: 'Agrupa clientes por comportamento',
    field: 'clusterizacao_ativa',
  },
  {
    key: 'events',
    title: 'Detecção de Eventos',
    text: 'Identifica riscos e oportunidades',
    field: 'eventos_ativos',
  },
  { key: 'forecast', title: 'Forecast de Demanda', text: 'Previsões de vendas', field: 'forecast_ativo' },
  {
    key: 'actions',
    title: 'Ações Automáticas',
    text: 'Cria recomendações automaticamente',
    field: 'acoes_automaticas',
  },
  { key: 'learning', title: 'Aprendizado Contínuo', text: 'Ajusta sugestões com base no feedback' },
];

const limits: { field: Name<number>; label: string; text: string }[] = [
  {
    field: 'evento_queda_threshold',
    label: 'Queda de Volume (%)',
    text: 'Alertar quando vendas caírem mais que este percentual',
  },
  {
    field: 'evento_churn_dias_inativo',
    label: 'Dias para Churn',
    text: 'Cliente inativo após este número de dias',
  },
  {
    field: 'evento_crescimento_threshold',
    label: 'Crescimento Anormal (%)',
    text: 'Alertar quando vendas subirem mais que este percentual',
  },
  {
    field: 'evento_desconto_threshold',
    label: 'Desconto Excessivo (%)',
    text: 'Alertar quando desconto médio ultrapassar este valor',
  },
];

const limitFields = limits.map(({ field, label }) => ({ name: field, label }));

/** Only what was read can be changed: the usual values would otherwise replace the company's own. */
export function SalesIntelligenceSection() {
  const config = useIntelligenceConfig();
  return (
    <QueryState query={config} loading={<Loader mx="auto" my="xl" />}>
      {(stored) => {
        const { id: _, tenant_id: __, ...values } = stored ?? { id: '', tenant_id: '', ...opening };
        return <SettingsForm stored={values} isNew={!stored} />;
      }}
    </QueryState>
  );
}

function SettingsForm({ stored, isNew }: { stored: IntelligenceConfigForm; isNew: boolean }) {
  const { values: form, changes, changesOf, change, markSaved } = useChanges(stored);
  const Help = use(HelpCenterMark);
  const save = useSaveIntelligenceConfig();
  const engine = useRunIntelligenceEngine();
  const switchOf = (field: Name<boolean>, label: string) => (
    <Switch
      aria-label={label}
      checked={form[field]}
      onChange={(event) => change({ [field]: event.currentTarget.checked })}
    />
  );
  const numberOf = ({ field, label, text }: (typeof limits)[number], range = {}) => (
    <DecimalField
      key={field}
      label={label}
      description={text}
      maxDigits={/dias|meses/.test(field) ? 0 : 2}
      value={form[field]}
      onChange={(value) => change({ [field]: value ?? 0 })}
      {...range}
    />
  );
  return (
    <div className={styles.stack}>
      <Section
        plain
        title={
          <span className={parts.line}>
            Sales Intelligence & Forecast
            {Help && <Help section="sales-intelligence" />}
          </span>
        }
        description="Configure o módulo de inteligência comercial preditiva"
        actions={
          <StatusPill
            size="sm"
            tone={form.modulo_ativo ? 'success' : 'neutral'}
            label={form.modulo_ativo ? 'Ativo' : 'Inativo'}
          />
        }
      >
        <Section
          title="Ativação do Módulo"
          description="Ative o módulo para habilitar análises preditivas e recomendações automáticas"
        >
          <Row
            title="Sales Intelligence Enterprise"
            text="Clusterização, eventos, forecast e ações recomendadas"
          >
            {switchOf('modulo_ativo', 'Sales Intelligence Enterprise')}
          </Row>
        </Section>
      </Section>
      {form.modulo_ativo && (
        <>
          <Section
            title="Motores de Análise"
            description="Configure quais análises devem ser executadas automaticamente"
          >
            {engines.map(({ key, title, text, field }) => (
              <Row key={key} title={title} text={text}>
                {field && switchOf(field, title)}
                <ActionIcon
                  aria-label={`Executar ${title}`}
                  title="Executar agora"
                  disabled={engine.isPending}
                  onClick={() => engine.mutate(key)}
                >
                  <IconPlayerPlay size={19} aria-hidden />
                </ActionIcon>
              </Row>
            ))}
          </Section>
          <Section
            title="Parâmetros de Detecção"
            description="Ajuste os limites para detecção de eventos comerciais"
          >
            <div className={styles.grid}>{limits.map((limit) => numberOf(limit))}</div>
          </Section>
          <Section title="Configuração de Forecast">
            {numberOf(
              {
                field: 'forecast_horizonte_meses',
                label: 'Horizonte de Previsão (meses)',
                text: 'Quantos meses à frente o sistema deve prever',
              },
              { min: 1, max: 12 },
            )}
          </Section>
          <Section title="Notificações">
            <Row title="Notificar Eventos Críticos" text="Enviar alertas para eventos de alta prioridade">
              {switchOf('notificar_eventos_criticos', 'Notificar Eventos Críticos')}
            </Row>
          </Section>
        </>
      )}
      <Button
        loading={save.isPending}
        onClick={(event) =>
          !goToRefusedField(event.currentTarget) &&
          save.mutate(isNew ? form : changesOf(form, { fields: limitFields }), {
            onSuccess: () => markSaved(changes),
          })
        }
      >
        Salvar Configurações
      </Button>
    </div>
  );
}

type RowProps = { title: string; text: string; children: React.ReactNode };

const Row = ({ title, text, children }: RowProps) => (
  <div className={parts.line} data-spread style={{ paddingBlock: 8 }}>
    <div className={styles.main}>
      {title}
      <p className={parts.quiet}>{text}</p>
    </div>
    {children}
  </div>
);
