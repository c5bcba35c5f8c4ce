/**
 * Holds the wording and prices of a commercial proposal, and builds the name of its .docx file.
 * The content is plain read-only data: the modules on offer, the setup steps, the description of
 * the platform, its selling points and the general conditions. Prices are display text throughout,
 * so nothing here adds them up. The one piece of logic is proposalFileName, which cleans the
 * client's name first and then has shortened cut it to a byte limit, so that the result fits in a
 * file name.
 */
export type ProposalModule = {
  /**
   * There is no separate id, so the name is what tells one module from another and must stay
   * unique in the list.
   */
  nome: string;
  descricao: string;
  /**
   * The length is free, unlike the fixed four benefits of a PresentationModule; the entries below
   * have between six and eight.
   */
  funcionalidades: readonly string[];
  /**
   * Three or four in the entries below, worded as results for the client, while funcionalidades
   * names what the module does.
   */
  beneficios: readonly string[];
  /**
   * Text ready for display, with currency and period, as in 'R$ 497/mês'. The core module has the
   * phrase 'Incluso no plano base' here instead of an amount, so code that wanted a total could
   * not simply parse this field for all modules.
   */
  precoMensal: string;
  /** What every other module builds on; exactly one. */
  isCore?: boolean;
};

/**
 * The core module stands first and the nine others, priced from R$ 397 to R$ 997 a month, follow.
 * The type cannot enforce that a single entry has isCore, so whoever adds or reorders modules has
 * to keep to it by hand.
 */
export const proposalModules: readonly ProposalModule[] = [
  {
    nome: 'Força de Vendas',
    descricao:
      'O dia inteiro do vendedor em um aplicativo: clientes, visitas, pedidos e metas, com ou sem sinal. O escritório recebe os pedidos prontos para conferir, aprovar e enviar ao ERP.',
    funcionalidades: [
      'Pedido com preço, desconto e prazo conferidos na hora',
      'Trabalho sem internet, com envio automático quando o sinal volta',
      'Carteira de clientes com crédito, títulos e histórico de compras',
      'Roteiro de visitas do dia com mapa e justificativas',
      'Tabelas de preço, políticas de desconto, campanhas e combos',
      'Aprovação de pedidos conforme a alçada de cada um',
      'Metas por vendedor e por produto',
      'Envio de pedidos ao ERP com histórico de cada envio',
    ],
    beneficios: [
      'Mais tempo com o cliente e menos com digitação',
      'Pedidos com o preço certo já na primeira vez',
      'Nenhuma venda perdida por falta de sinal',
      'Equipe e escritório olhando para os mesmos números',
    ],
    precoMensal: 'Incluso no plano base',
    isCore: true,
  },
  {
    nome: 'Estoque',
    descricao:
      'A quantidade disponível de cada produto à vista de quem vende e de quem administra, com o registro de tudo o que entrou e saiu.',
    funcionalidades: [
      'Consulta de preço e disponibilidade no celular',
      'Destaque para produtos zerados ou abaixo do mínimo',
      'Registro de entradas e saídas',
      'Histórico de movimentações por produto',
      'Atualização de muitos produtos em uma só tela',
      'Busca por nome, código ou grupo',
    ],
    beneficios: [
      'Menos promessas que o estoque não cumpre',
      'Reposição decidida antes da falta',
      'Diferenças encontradas pelo histórico',
    ],
    precoMensal: 'R$ 497/mês',
  },
  {
    nome: 'Liderança',
    descricao:
      'O painel de quem conduz a equipe: resultados, visitas, exceções e a agenda de acompanhamento em campo, reunidos para decidir onde agir primeiro.',
    funcionalidades: [
      'Painel com vendas, metas, pedidos e visitas da equipe',
      'Projeção de fechamento do mês',
      'Radar de exceções com ação sugerida',
      'Agenda de compromissos e acompanhamentos',
      'Questionários de campo com relatório',
      'Despesas com comprovante e validação',
    ],
    beneficios: [
      'Problemas vistos enquanto ainda há tempo de agir',
      'Acompanhamento de campo com método',
      'Reembolsos conferidos em um só lugar',
    ],
    precoMensal: 'R$ 397/mês',
  },
  {
    nome: 'Mix Comercial',
    descricao:
      'O que cada tipo de cliente deveria comprar, comparado com o que ele compra de verdade. A qualidade da venda passa a ter uma nota, o IQV.',
    funcionalidades: [
      'Mix ideal por tipo de cliente',
      'Cobertura de mix cliente por cliente',
      'IQV com pesos de mix, ticket e margem',
      'Ranking de vendedores pela qualidade da venda',
      'Alertas de pedidos com mix crítico',
      'Vendas por linha de produto',
    ],
    beneficios: [
      'Mais linhas vendidas em cada cliente',
      'Margem protegida por um mix melhor',
      'Equipe orientada a vender bem, não só muito',
    ],
    precoMensal: 'R$ 597/mês',
  },
  {
    nome: 'Pedido Inteligente',
    descricao:
      'Uma sugestão de pedido para cada cliente, feita do histórico de compras, do estoque na loja e do que clientes parecidos levam.',
    funcionalidades: [
      'Reposição sugerida com quantidade',
      'Alerta de produtos que estão para faltar na loja',
      'Próxima melhor oferta (NBO) por afinidade',
      'Produtos que faltam para o mix ideal',
      'Registro do estoque no ponto de venda',
      'Indicadores de uso das sugestões',
    ],
    beneficios: [
      'Pedidos mais completos em menos tempo',
      'Menos ruptura na prateleira do cliente',
      'Vendedor novo com o conhecimento dos experientes',
    ],
    precoMensal: 'R$ 697/mês',
  },
  {
    nome: 'Pricing Engine',
    descricao:
      'A formação do preço degrau por degrau, do custo total do produto à margem que sobra, com simulação antes e aprovação depois.',
    funcionalidades: [
      'Custo Total Unitário (CTU) por produto',
      'Price Waterfall, da tabela à margem',
      'Simulador de preço, desconto e margem',
      'Geração de tabelas de preço',
      'Regras fiscais por estado e produto',
      'Políticas com margem mínima e margem alvo',
      'Fluxo de aprovação de tabelas',
    ],
    beneficios: [
      'Decisões de preço com a margem à vista',
      'Produtos com margem negativa identificados',
      'Tabelas novas em minutos',
      'Mudanças de preço com aprovação registrada',
    ],
    precoMensal: 'R$ 997/mês',
  },
  {
    nome: 'B2B (Loja Online)',
    descricao:
      'Um portal em que os seus clientes fazem pedidos por conta própria, a qualquer hora, com os preços e as condições deles.',
    funcionalidades: [
      'Catálogo com os preços de cada cliente',
      'Carrinho e envio de pedidos pela internet',
      'Acompanhamento dos pedidos pelo cliente',
      'Acesso próprio, liberado pela sua empresa',
      'Descontos conforme as regras da empresa',
      'Pedidos do portal junto com os da equipe',
    ],
    beneficios: [
      'Pedidos também fora do horário comercial',
      'Vendedor livre para negociar e prospectar',
      'Cliente atendido sem esperar pela visita',
    ],
    precoMensal: 'R$ 797/mês',
  },
  {
    nome: 'CRM WhatsApp',
    descricao:
      'Conversas, contatos e negócios em um só lugar. O WhatsApp da empresa deixa de ficar no celular de cada um e passa a fazer parte do funil de vendas.',
    funcionalidades: [
      'Caixa de entrada do WhatsApp para a equipe',
      'Pipeline de vendas em kanban',
      'Leads gerados da carteira de clientes',
      'Campanhas com mensagens personalizadas',
      'Respostas rápidas e etiquetas',
      'Atividades, propostas e chamados de suporte',
      'Automações para tarefas repetidas',
    ],
    beneficios: [
      'Nenhuma conversa sem responsável',
      'Histórico do cliente preservado na empresa',
      'Oportunidades acompanhadas até o fechamento',
    ],
    precoMensal: 'R$ 697/mês',
  },
  {
    nome: 'Business Intelligence',
    descricao:
      'Painéis montados com os dados da sua operação, para quem quer respostas prontas e para quem prefere fazer as próprias perguntas.',
    funcionalidades: [
      'Painéis com indicadores, gráficos e tabelas',
      'Filtros que valem para o painel inteiro',
      'Explorador de tabelas',
      'Editor SQL com sugestões ao digitar',
      'Consultas escritas com apoio da IA',
      'Consultas salvas para usar de novo',
      'Compartilhamento com a equipe',
    ],
    beneficios: [
      'Respostas sem esperar por um relatório',
      'Uma só fonte de números para todos',
      'Análises adaptadas ao seu negócio',
    ],
    precoMensal: 'R$ 797/mês',
  },
  {
    nome: 'Sales Intelligence',
    descricao:
      'Os pedidos analisados em busca de riscos e oportunidades, cada um com uma ação recomendada para a equipe.',
    funcionalidades: [
      'Clientes agrupados por recência, frequência e valor',
      'Detecção de queda de volume e risco de perda',
      'Alertas de desconto excessivo e mix empobrecido',
      'Previsão de vendas dos próximos meses',
      'Ações recomendadas com prioridade',
      'Aprendizado com as decisões da equipe',
    ],
    beneficios: [
      'Clientes recuperados antes de ir embora',
      'Esforço concentrado onde há retorno',
      'Planejamento apoiado em previsões',
    ],
    precoMensal: 'R$ 897/mês',
  },
];

/**
 * The value of a setup step that costs nothing extra. As a shared constant it lets other code
 * compare against it instead of repeating the word. It is not the same text as the core module's
 * 'Incluso no plano base', so an equality test does not match that one.
 */
export const INCLUDED = 'Incluso';

/**
 * The steps in the order they are presented, from mapping the client's processes to support after
 * the launch. valor is either INCLUDED, as in four of the seven, or a starting price such as 'A
 * partir de R$ 4.900'. The latter is a lower bound in words and not a final amount, so it must not
 * be treated as a number.
 */
export const setupSteps: readonly { titulo: string; descricao: string; valor: string }[] = [
  {
    titulo: 'Mapeamento de Processos e Regras de Negócio',
    descricao: 'Levantamento de como a sua empresa vende, precifica, aprova e entrega.',
    valor: INCLUDED,
  },
  {
    titulo: 'Configuração e Parametrização da Plataforma',
    descricao: 'Usuários, estrutura comercial, tabelas de preço, políticas e módulos contratados.',
    valor: INCLUDED,
  },
  {
    titulo: 'Integração com ERP / Sistemas Legados',
    descricao: 'Cadastros recebidos do ERP e pedidos enviados a ele. O valor depende do sistema.',
    valor: 'A partir de R$ 4.900',
  },
  {
    titulo: 'Customização de Regras de Negócio',
    descricao: 'Desenvolvimento do que for próprio da sua operação e não couber na configuração.',
    valor: 'A partir de R$ 7.900',
  },
  {
    titulo: 'Migração de Dados Históricos',
    descricao: 'Clientes, produtos e vendas anteriores conferidos e importados.',
    valor: 'A partir de R$ 2.900',
  },
  {
    titulo: 'Treinamento e Capacitação',
    descricao: 'Sessões para vendedores, gestores e administradores, cada uma com o seu dia a dia.',
    valor: INCLUDED,
  },
  {
    titulo: 'Acompanhamento Pós-Implantação (Go-Live)',
    descricao: 'Apoio próximo à equipe nas primeiras semanas de uso.',
    valor: INCLUDED,
  },
];

/**
 * Two paragraphs, one string each, with no line breaks inside. With 'as const' the array becomes a
 * read-only tuple of literal strings, so its length is known to the compiler and adding a
 * paragraph changes its type.
 */
export const aboutPlatform = [
  'O Korvalo é uma plataforma modular de gestão comercial. Tudo começa pelo módulo de Força de Vendas, que reúne clientes, visitas, pedidos e metas; os demais módulos se somam a ele conforme a necessidade da sua empresa, com os mesmos cadastros e o mesmo acesso.',
  'Ela foi desenhada para o mercado de distribuição: catálogos grandes, muitas tabelas de preço, equipes em campo e clientes visitados com frequência. Por isso o vendedor trabalha também sem sinal, e cada regra comercial é conferida no momento do pedido.',
] as const;

/**
 * Pairs read by position: the claim first, its explanation second. The explanations start in lower
 * case and have no full stop, so that they can continue a line after the claim; keep new ones in
 * the same form.
 */
export const sellingPoints: readonly (readonly [claim: string, explanation: string])[] = [
  ['Plataforma 100% integrada', 'vendas, estoque, preços, CRM e análises usam os mesmos dados'],
  ['Modular e escalável', 'comece pelo essencial e acrescente módulos quando fizer sentido'],
  ['ROI comprovado', 'vendas, mix e margem são medidos no próprio aplicativo, para você conferir o retorno'],
  ['Operação offline', 'o vendedor consulta, visita e tira pedidos sem internet'],
  ['Inteligência artificial', 'sugestões de pedido, previsões e ações feitas do histórico da sua empresa'],
  ['Multi-tenant', 'cada empresa trabalha em um ambiente próprio, com os dados separados'],
  ['Suporte dedicado', 'uma equipe acompanha a implantação e responde por e-mail e chat'],
  ['Segurança enterprise', 'cada pessoa vê e altera somente o que a sua função permite'],
];

/**
 * The terms are fixed sentences, and their numbers live in the text alone: 12 months, 99,5% and 30
 * days. Nothing here checks or calculates them, so the 30 days of validity, for example, do not
 * produce an expiry date. A change of terms is a change of these strings.
 */
export const generalConditions = [
  'Contrato mínimo de 12 meses',
  'Implantação e treinamento inclusos no primeiro mês',
  'Suporte técnico por e-mail e chat em horário comercial',
  'SLA de disponibilidade de 99,5%',
  'Atualizações e melhorias contínuas sem custo adicional',
  'Proposta válida por 30 dias a partir da data de emissão',
] as const;

/** Signs that would end a name, or lead to another folder. */
const NOT_IN_FILE_NAMES = /[\\/:*?"<>|]/g;

/** Devices refuse names of more than 255 bytes. */
const MAX_CLIENT_BYTES = 200;

/**
 * Cuts by UTF-8 bytes and not by letters, because the limit on file names is in bytes. Text within
 * the limit comes back whole. With 'a' followed by 150 'é', 301 bytes in all, the first 200 hold
 * the 'a', 99 whole 'é' and half of another. The stream option makes the decoder hold that half
 * back instead of emitting a replacement sign, which would itself take three bytes. The decoder is
 * new on each call, so the held byte never reaches the next name.
 */
function shortened(text: string) {
  // TextEncoder produces UTF-8, where an accented letter such as 'é' takes two bytes, so
  // text.length would count too few.
  const whole = new TextEncoder().encode(text);
  // A letter that is cut in two is left out.
  return new TextDecoder().decode(whole.slice(0, MAX_CLIENT_BYTES), { stream: true });
}

/**
 * Runs of whitespace become one underscore before the cut, so that repeated spaces don't use up
 * the 200 bytes. Then each forbidden sign becomes a hyphen: '../Sul S/A: "Norte"' turns into
 * '..-Sul_S-A-_-Norte-', where the dots stay but no slash is left to lead elsewhere. The fixed
 * parts take 25 bytes and a day like '2026-03-05' takes 10, so the longest name has 235 bytes,
 * below 255. The day is inserted as it is and must already suit a file name. An empty client gives
 * two underscores in a row.
 */
export const proposalFileName = (client: string, day: string) =>
  `Proposta_Comercial_${shortened(client.replace(/\s+/g, '_').replace(NOT_IN_FILE_NAMES, '-'))}_${day}.docx`;
