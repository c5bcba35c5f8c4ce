/** Taken of the sample company by `npm run pictures`. */
export type PictureName =
  | 'lideranca-dashboard'
  | 'roteirizacao-lista'
  | 'roteirizacao-mapa'
  | 'playbooks'
  | 'pedidos'
  | 'exportacao-erp-historico'
  | 'home-dashboard'
  | 'flex'
  | 'estoque'
  | 'crm-dashboard'
  | 'crm-pipeline'
  | 'crm-campanhas'
  | 'bi'
  | 'sales-intelligence'
  | 'pricing';

/** Every picture has these proportions, so that the page can keep its place before it is there. */
export const PICTURE_SIZE = { width: 1200, height: 750 };

/**
 * Builds a path from the root of the site: 'bi' becomes '/apresentacao/bi.png'. The parameter is a
 * PictureName rather than a string, so a misspelt name fails at compile time instead of showing a
 * broken image. Several modules may share a picture, as 'smart-order' and 'pedidos' do with
 * 'pedidos'.
 */
const picture = (name: PictureName) => `/apresentacao/${name}.png`;

/**
 * One module of the presentation. The web page renders these fields directly, and the PDF export
 * reads the id and the image paths to load the pictures. Which layout the page picks depends on
 * highlight alone: with it the module gets the large article, without it the small card, and the
 * card leaves out some of the fields below.
 */
export type PresentationModule = {
  /**
   * Must be unique. It is the React key on the page and the key of the picture map in the export,
   * where a duplicate would overwrite the earlier picture. The export also stores a second picture
   * under the id plus '_2', so no other module may have an id like 'roteirizacao_2'.
   */
  id: string;
  /**
   * Text, not a number, to keep the leading zero. The values run from '01' to '17' in the order of
   * the array and are typed by hand, so a module inserted in the middle means renumbering those
   * after it.
   */
  chapter: string;
  /**
   * Shown above the title. The 'NOVO ·' at the start is part of the text and is not derived from
   * highlight, so the two have to be changed together when a module stops being new.
   */
  category: string;
  /**
   * Doubles as the alternative text of the screenshot, so it should make sense without the
   * picture. The second picture uses it too, followed by ' - vista alternativa'.
   */
  title: string;
  subtitle: string;
  /**
   * Shown whole in both layouts; nothing on the page shortens it, so a long text makes a card
   * taller.
   */
  description: string;
  /**
   * The tuple type demands exactly four, so a module with three or five does not compile. Order
   * matters: the small card shows the first three, and the fourth appears on the page just for
   * highlighted modules. The text itself is the React key, so the four must differ from each
   * other.
   */
  benefits: readonly [string, string, string, string];
  /**
   * Figures written out as display text, such as 'R$ 1.97M'; nothing computes them. Leave the
   * field out when there are none: the page tests whether the list exists, not its length, so an
   * empty array would still render an empty list element. On the page the highlighted layout alone
   * shows them, and labels serve as React keys, so they must not repeat within a module.
   */
  metrics?: readonly { value: string; label: string }[];
  /**
   * The same path serves the img element on the page and the loader of the export. If it cannot be
   * loaded for the PDF, the export goes on and counts it as missing.
   */
  image: string;
  /**
   * On the page it is drawn in the highlighted layout and ignored by the small card.
   * 'roteirizacao' is the one module that sets it, showing the list first and the map second.
   */
  imageSecondary?: string;
  /** New this year. */
  highlight?: boolean;
};

/**
 * The order here is the order on the page, since filtering keeps it. The five highlighted modules
 * come first, as chapters 01 to 05, and the twelve others follow as 06 to 17, so the chapters stay
 * in sequence although the page splits the list into two bands. Setting highlight on a later
 * module, say chapter 10, would move it up behind 05 and leave a gap between 09 and 11 below.
 */
export const presentationModules: readonly PresentationModule[] = [
  {
    id: 'lideranca',
    chapter: '01',
    category: 'NOVO · LIDERANÇA',
    title: 'Cockpit de Liderança Comercial',
    subtitle: 'Gestão de Equipe em Tempo Real',
    description:
      'Vendas, metas, pedidos e visitas da equipe em um só painel, com a projeção de fechamento do mês. O radar aponta o que saiu do padrão e quem precisa de apoio.',
    benefits: [
      'Projeção de fechamento da equipe',
      'Radar de exceções com ação sugerida',
      'Agenda de acompanhamento em campo',
      'Questionários e despesas no mesmo lugar',
    ],
    metrics: [
      { value: 'R$ 1.97M', label: 'Vendas no período' },
      { value: '765', label: 'Pedidos' },
      { value: '19', label: 'Subordinados' },
    ],
    image: picture('lideranca-dashboard'),
    highlight: true,
  },
  {
    id: 'roteirizacao',
    chapter: '02',
    category: 'NOVO · ROTEIRIZAÇÃO',
    title: 'Roteirização Inteligente',
    subtitle: 'Algoritmo de Proximidade e Balanceamento',
    description:
      'A carteira do vendedor vira semanas de visitas: clientes próximos ficam no mesmo dia, e a carga se equilibra entre os dias da semana.',
    benefits: [
      'Frequência semanal, quinzenal ou mensal',
      'Dias de visita ajustados direto no mapa',
      'Quilômetros calculados por semana',
      'Roteiro pronto no celular do vendedor',
    ],
    metrics: [
      { value: '146', label: 'Clientes' },
      { value: '141', label: 'Roteirizados' },
      { value: '1.011 km', label: 'Distância total' },
    ],
    image: picture('roteirizacao-lista'),
    imageSecondary: picture('roteirizacao-mapa'),
    highlight: true,
  },
  {
    id: 'playbooks',
    chapter: '03',
    category: 'NOVO · PLAYBOOKS',
    title: 'Playbooks Comerciais Guiados',
    subtitle: 'Roteiros de Venda Padronizados',
    description:
      'O jeito de vender que funciona na sua empresa vira um roteiro que toda a equipe segue: etapas, textos prontos e respostas para as objeções mais comuns.',
    benefits: [
      'Roteiros para reativar, recuperar e expandir',
      'Respostas sugeridas para cada objeção',
      'Histórico do cliente ao lado da conversa',
      'Relatório das objeções que mais aparecem',
    ],
    image: picture('playbooks'),
    highlight: true,
  },
  {
    id: 'smart-order',
    chapter: '04',
    category: 'NOVO · SMART ORDER',
    title: 'Pedido Inteligente (NBO)',
    subtitle: 'IA Preditiva para Cesta Ideal',
    description:
      'O histórico de cada cliente mostra o que repor, o que falta no mix e o que costuma ser comprado junto. O vendedor já chega com a sugestão de pedido e as quantidades.',
    benefits: [
      'Histórico → sugestão → pedido em poucos toques',
      'Alerta do produto que está para faltar na loja',
      'Próxima melhor oferta para cada cliente',
      'Sugestões disponíveis também sem conexão',
    ],
    image: picture('pedidos'),
    highlight: true,
  },
  {
    id: 'erp-export',
    chapter: '05',
    category: 'NOVO · INTEGRAÇÕES ERP',
    title: 'Integração com ERP',
    subtitle: 'Envio Automático e Auditável',
    description:
      'Os pedidos seguem para o ERP Mobiletec na hora ou em horários programados. Conta Azul e ERPs customizados se conectam pelas fontes de dados.',
    benefits: [
      'Envio ao Mobiletec sem digitar de novo',
      'Cadastros lidos do Conta Azul ou de outra API',
      'ERPs customizados por banco, API ou CSV',
      'Cada envio registrado com a resposta do ERP',
    ],
    image: picture('exportacao-erp-historico'),
    highlight: true,
  },
  {
    id: 'dashboard',
    chapter: '06',
    category: 'OPERAÇÃO',
    title: 'Dashboard do Vendedor',
    subtitle: 'Comando do dia em uma tela',
    description:
      'Meta do mês, visitas de hoje, pedidos e alertas aparecem assim que o aplicativo abre. O vendedor sabe por onde começar e o que não pode esperar.',
    benefits: [
      'Meta do mês e quanto falta para ela',
      'Roteiro de hoje na ordem das visitas',
      'Alertas que levam direto à ação',
      'Abre e funciona mesmo sem sinal',
    ],
    image: picture('home-dashboard'),
  },
  {
    id: 'pedidos',
    chapter: '07',
    category: 'OPERAÇÃO',
    title: 'Gestão de Pedidos',
    subtitle: 'Workflow ponta a ponta',
    description:
      'O pedido nasce na porta do cliente com preço, desconto e prazo conferidos na hora. Dali em diante, vendedor e escritório acompanham cada etapa.',
    benefits: [
      'Preço certo por cliente, tabela e prazo',
      'Pedido sem sinal, enviado quando ele volta',
      'Aprovação, faturamento e histórico à vista',
      'PDF do pedido pronto para o cliente',
    ],
    image: picture('pedidos'),
  },
  {
    id: 'aprovacao-flex',
    chapter: '08',
    category: 'GOVERNANÇA',
    title: 'Aprovação & FLEX',
    subtitle: 'Conta corrente comercial',
    description:
      'Descontos dentro da alçada seguem direto; o que passa dela espera pela decisão do gestor. O saldo FLEX mostra quanto cada vendedor ainda pode negociar.',
    benefits: [
      'Alçadas de desconto definidas por você',
      'Fila de aprovação com todos os detalhes',
      'Saldo FLEX atualizado a cada pedido',
      'Histórico de quem aprovou e quando',
    ],
    image: picture('flex'),
  },
  {
    id: 'estoque',
    chapter: '09',
    category: 'OPERAÇÃO',
    title: 'Gestão de Estoque',
    subtitle: 'Catálogo e disponibilidade',
    description:
      'A equipe consulta preço e quantidade disponível antes de prometer a entrega. Produtos abaixo do mínimo ficam à vista de todos.',
    benefits: [
      'Disponibilidade na palma da mão',
      'Aviso de estoque baixo ou zerado',
      'Entradas e saídas registradas',
      'Busca por nome, código ou grupo',
    ],
    image: picture('estoque'),
  },
  {
    id: 'crm-dashboard',
    chapter: '10',
    category: 'CRM',
    title: 'CRM Dashboard',
    subtitle: 'Pipeline, forecast e atividades',
    description:
      'O valor em negociação, a previsão de vendas e as próximas atividades ficam em uma tela. Cada responsável vê o que precisa avançar.',
    benefits: [
      'Previsão ponderada pela chance de fechar',
      'Meta do mês com o progresso até hoje',
      'Próximas atividades sempre à vista',
      'Taxa de conversão e ticket médio',
    ],
    image: picture('crm-dashboard'),
  },
  {
    id: 'crm-pipeline',
    chapter: '11',
    category: 'CRM',
    title: 'Pipeline de Vendas',
    subtitle: 'Kanban com Leads Inteligentes',
    description:
      'Cada negócio avança de etapa com um arrastar. Os Leads Inteligentes procuram na sua própria carteira quem parou de comprar ou pode comprar mais.',
    benefits: [
      'Etapas do funil definidas pela sua equipe',
      'Leads pontuados pelo histórico de compras',
      'Lead vira oportunidade com um toque',
      'Conversas e atividades dentro do negócio',
    ],
    image: picture('crm-pipeline'),
  },
  {
    id: 'crm-campanhas',
    chapter: '12',
    category: 'CRM',
    title: 'Campanhas WhatsApp',
    subtitle: 'Marketing direto e mensurável',
    description:
      'Mensagens com o nome e os dados de cada cliente saem para toda uma lista de contatos. O histórico mostra o que foi enviado e o que falhou.',
    benefits: [
      'Modelos de mensagem reutilizáveis',
      'Texto personalizado para cada contato',
      'Andamento do envio em tempo real',
      'Respostas direto na caixa de entrada',
    ],
    image: picture('crm-campanhas'),
  },
  {
    id: 'bi',
    chapter: '13',
    category: 'INTELIGÊNCIA',
    title: 'Business Intelligence',
    subtitle: 'Dashboards e SQL ad-hoc',
    description:
      'Monte painéis com os dados da sua empresa e compartilhe com quem decide. Quem conhece SQL consulta na hora, com apoio da IA para escrever.',
    benefits: [
      'Indicadores, gráficos e tabelas lado a lado',
      'Filtros que valem para o painel inteiro',
      'Consultas salvas para usar de novo',
      'Painéis compartilhados com a equipe',
    ],
    image: picture('bi'),
  },
  {
    id: 'sales-intelligence',
    chapter: '14',
    category: 'INTELIGÊNCIA',
    title: 'Sales Intelligence',
    subtitle: 'RFM + IA preditiva',
    description:
      'Os pedidos revelam quem está comprando menos, quem cresce e quem pode deixar de comprar. Cada descoberta vem com uma ação recomendada.',
    benefits: [
      'Clientes agrupados por comportamento',
      'Risco de perda apontado a tempo de agir',
      'Previsão de vendas dos próximos meses',
      'Recomendações que aprendem com a equipe',
    ],
    image: picture('sales-intelligence'),
  },
  {
    id: 'pricing',
    chapter: '15',
    category: 'GOVERNANÇA',
    title: 'Pricing Engine',
    subtitle: 'CTU + Price Waterfall',
    description:
      'Cada degrau do preço fica à vista: tabela → descontos → custos → margem. Simule antes de mudar e aprove antes de publicar.',
    benefits: [
      'Custo total de cada produto',
      'Simulador de preço e de margem',
      'Tabelas geradas a partir da margem alvo',
      'Aprovação antes de uma tabela valer',
    ],
    image: picture('pricing'),
  },
  {
    id: 'analise-mix',
    chapter: '16',
    category: 'INTELIGÊNCIA',
    title: 'Análise de Mix',
    subtitle: 'IQV — Índice de Qualidade de Venda',
    description:
      'Mais do que vender muito, vender bem: o IQV une mix, ticket e margem em uma nota. A cobertura mostra quais linhas ainda faltam em cada cliente.',
    benefits: [
      'Mix ideal para cada tipo de cliente',
      'Ranking de vendedores pelo IQV',
      'Linhas que faltam, cliente por cliente',
      'Alerta dos pedidos com mix crítico',
    ],
    image: picture('sales-intelligence'),
  },
  {
    id: 'flex',
    chapter: '17',
    category: 'GOVERNANÇA',
    title: 'FLEX — Conta Corrente',
    subtitle: 'Autonomia comercial controlada',
    description:
      'Vender acima da tabela gera crédito; conceder desconto consome. O vendedor negocia com autonomia, e a empresa protege a margem.',
    benefits: [
      'Extrato com a origem de cada valor',
      'Transferência de saldo entre a equipe',
      'Fechamento mensal em PDF e planilha',
      'Regras de crédito e débito configuráveis',
    ],
    image: picture('flex'),
  },
];

/**
 * Computed once, when the module is loaded; entries without the flag have undefined there and drop
 * out, which leaves 5 of the 17. The page shows this number among its figures, but its heading
 * 'Cinco módulos que mudam o jogo' is fixed text. Adding or removing a highlight therefore changes
 * the figure and not the heading, which needs an edit of its own.
 */
export const presentationHighlightCount = presentationModules.filter(({ highlight }) => highlight).length;
