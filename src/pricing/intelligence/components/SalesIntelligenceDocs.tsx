import { Section } from '@/kit/page/Section';
import styles from './intelligence.module.css';

const chapters: { title: string; text?: string; terms?: [string, string][] }[] = [
  {
    title: 'Visão geral',
    text: 'O módulo lê os pedidos da empresa, aponta o que mudou em cada cliente e sugere o que fazer. Nada é alterado nos pedidos ou nos cadastros.',
  },
  {
    title: 'Indicadores do dashboard',
    terms: [
      ['Faturamento', 'Vendas líquidas do mês, comparadas com a parte do previsto que cabe até hoje.'],
      ['Clientes Ativos', 'Quem comprou nos últimos 90 dias.'],
      ['Ticket Médio', 'Valor médio dos pedidos do mês.'],
      ['Adoção Sugestões', 'Parte das ações decididas que a equipe aceitou.'],
    ],
  },
  {
    title: 'Clusterização',
    text: 'Os clientes são agrupados por quando compraram pela última vez, com que frequência e quanto. A nota RFM vai de 1 a 5 em cada critério.',
  },
  {
    title: 'Tipos de evento',
    terms: [
      ['Risco de Churn', 'Cliente ativo há mais dias sem comprar do que o limite configurado.'],
      ['Queda de Volume', 'Compras bem abaixo do histórico do cliente.'],
      ['Crescimento Anormal', 'Compras bem acima do histórico do cliente.'],
      ['Desconto Excessivo', 'Desconto médio acima do limite configurado.'],
      ['Mix Empobrecido', 'O cliente compra menos linhas de produtos do que antes.'],
    ],
  },
  {
    title: 'Estados de um evento',
    text: 'Pendente, Visualizado, Em Andamento, Resolvido e Ignorado. Um evento que deixou de ser verdade passa a Resolvido na próxima detecção.',
  },
  {
    title: 'Forecast',
    text: 'A confiança é alta quando há pelo menos cinco meses inteiros de vendas estáveis, média com três meses e baixa nos demais casos.',
  },
  {
    title: 'Ações recomendadas',
    text: 'Cada evento pendente gera uma ação sugerida. Ela é convertida quando vira visita, ou dispensada por quem a recebeu.',
  },
  {
    title: 'Aprendizado contínuo',
    text: 'Tipos de ação que a equipe quase sempre dispensa passam a chegar com prioridade menor.',
  },
  {
    title: 'Configuração',
    text: 'Os limites e os motores ficam em Administração, na seção Sales Intelligence.',
  },
];

export const SalesIntelligenceDocs = () => (
  <Section title="Como funciona o Sales Intelligence">
    <div className={styles.guide}>
      {chapters.map(({ title, text, terms }) => (
        <section key={title}>
          <h3>{title}</h3>
          {text && <p>{text}</p>}
          {terms && (
            <dl>
              {terms.map(([term, meaning]) => (
                <div key={term}>
                  <dt>{term}</dt>
                  <dd>{meaning}</dd>
                </div>
              ))}
            </dl>
          )}
        </section>
      ))}
    </div>
  </Section>
);
