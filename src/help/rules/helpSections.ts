/*
 * Supplies the help texts as constant data, grouped into sections of questions and answers.
 * helpAnswer breaks them into word stems when its module loads and answers the chat from them,
 * while helpSearch looks for a typed text in sections of this shape. Rewording a sentence can
 * therefore change which question the chat picks, not only what is read. The array is checked
 * against the section type and yet keeps its literal values, from which the type of the ids is
 * derived. One FLEX answer takes in a sentence from the FLEX settings and adds the full stop
 * itself.
 */
import { whoGivesCredit } from '@/flex/rules/settings';

/**
 * The unit that helpAnswer picks or leaves out as a whole. Each word stem of the user's question
 * counts 1 if it stands in this question, 0.8 if it is only in the section's title, and 0.6 if it
 * is only in the answer. The weighted mean must reach 0.55. With two stems of equal weight, one in
 * the question and one nowhere give 0.5, which is too little; one in the question and one in the
 * answer give 0.8. The chat shows the answer without its double asterisks.
 */
export type HelpQuestion = {
  /**
   * The strongest place for a word to be found, so it should use the words in which people ask. If
   * two entries score the same, the one whose question has fewer distinct stems wins, which makes
   * extra words costly. Whoever asks how to create something only reaches questions that share
   * another stem with theirs: "Como criar afinidades de produtos?" reaches "Como criar afinidades,
   * à mão ou automaticamente?" through "afinidades". The chat prints this text above the answer
   * unless the user asked it in the same words, and also lists it among related questions.
   */
  question: string;
  /** Lines that begin with "• " are a list, each with its term between double asterisks. */
  answer: string;
};

/**
 * The two readers use different parts of a section. helpSearch looks at the title, the description
 * and the content; helpAnswer takes the title and the content and never reads the description.
 * Neither uses the id. The order of the sections shows in the chat as well: when nothing fits,
 * helpAnswer lists all the titles in the order of the array. The fields here are plain strings, so
 * that functions such as questionsFound accept any section of this shape and not only those
 * written below.
 */
export type HelpSectionText = {
  /**
   * A plain string here, but a literal in helpTexts, where HelpSectionId is made from it. Renaming
   * one changes no search result and no chat answer, though code that names the old literal as a
   * HelpSectionId stops compiling. Each section needs an id of its own, and the compiler doesn't
   * check that: two equal literals simply merge into one member of the union, and the check
   * against this type looks at each section by itself.
   */
  id: string;
  /**
   * Lends its words to every question of the section, at 0.8 each. For "regras de venda" the
   * question "O que são regras de venda?" scores 1 and comes first, but "Como funciona a
   * flexibilidade de preço?" still reaches 0.8 through the title alone and counts as related. A
   * common word in a title thus lifts the whole section at once. The titles are also what the chat
   * offers as subjects when it finds no answer, so each must make sense without its description.
   */
  title: string;
  /**
   * Found by helpSearch but unknown to helpAnswer. "compensar", for example, stands only in the
   * description of FLEX: a search can find the section by it, although none of its questions
   * contains the word. In the chat it matches no entry and even lowers the score of all of them,
   * because a stem that stands nowhere has the highest weight and still counts in the divisor. A
   * word that the chat should understand must therefore also stand in a title, a question or an
   * answer.
   */
  description: string;
  /**
   * Must be readonly, since "as const" makes the lists in helpTexts readonly and they wouldn't fit
   * a mutable array. An empty list is allowed: such a section is found by its heading only and
   * gives the chat nothing. Each added question shifts the weights of all stems, which are ln(1 +
   * N / (1 + n)) for N questions, n of them with the stem. With the 46 questions below, a stem
   * found nowhere weighs ln 47, about 3.85, and one found in 22 weighs ln 3, about 1.10. The tests
   * of helpAnswer show whether the balance still holds.
   */
  content: readonly HelpQuestion[];
};

/**
 * What the help centre says, and all that the assistant knows. A way through the menus is written with arrows, and a
 * label that is seen there in quotation marks after it: a walk follows each of them.
 */
export const helpTexts = [
  {
    id: 'pedido-inteligente',
    title: 'Pedido Inteligente',
    description: 'Sugere o que colocar no pedido de cada cliente, e quanto.',
    content: [
      {
        question: 'O que é o Pedido Inteligente?',
        answer:
          'Ele propõe produtos e quantidades para o pedido, a partir do que o cliente compra, do estoque contado na loja e do mix ideal. Ao digitar um pedido, abra a aba Itens e toque em Pedido Inteligente.',
      },
      {
        question: 'Quais são os tipos de sugestão?',
        answer: `• **Recorrentes**: o que o cliente compra sempre
• **Ruptura**: o que pode faltar na loja antes da próxima entrega
• **Mix Ideal**: o que um cliente deste tipo deveria ter
• **Oportunidades**: o que combina com o que ele já compra (NBO)`,
      },
      {
        question: 'Qual preset de configuração escolher?',
        answer: `• **Conservador**: histórico curto e mais estoque de segurança
• **Balanceado**: segurança e oportunidades na mesma medida
• **Agressivo**: histórico longo e mais sugestões

Escolha em Administração → Pedido Inteligente → Configurações, em “Modo de Operação”.`,
      },
      {
        question: 'Como registrar o estoque do ponto de venda ao digitar o pedido?',
        answer:
          'Toque na linha do produto, depois na prancheta, e informe quantas unidades há na loja. Funciona também sem conexão. As próximas sugestões descontam o que foi contado.',
      },
      {
        question: 'O que são as afinidades usadas nas sugestões?',
        answer:
          'São relações entre produtos que combinam entre si ou substituem um ao outro. O Pedido Inteligente as usa na aba Oportunidades. Elas são mantidas em Administração → Pedido Inteligente → Afinidades (NBO).',
      },
    ],
  },
  {
    id: 'mix-comercial',
    title: 'Mix Comercial',
    description: 'Acompanha como as vendas se dividem entre as linhas de produto.',
    content: [
      {
        question: 'O que é o Mix Comercial?',
        answer:
          'É a divisão das vendas entre as linhas de produto, para vender melhor, e não só mais. Ative-o em Administração → Pedido Inteligente → Mix Comercial, em “Módulo Mix Comercial”. Os resultados estão em Sua conta → Análise de Mix.',
      },
      {
        question: 'O que são linhas de produto?',
        answer:
          'São as categorias dos seus produtos, cada uma com a faixa que deve ocupar nas vendas. Crie-as em Administração → Pedido Inteligente → Mix Comercial com “Nova Linha” e diga quais produtos pertencem a elas com “Vincular Produtos”.',
      },
      {
        question: 'Como definir o mix ideal de cada tipo de cliente?',
        answer:
          'Em Administração → Pedido Inteligente → Mix Comercial, vá até “Mix Ideal por Tipo de Cliente” e escolha o tipo. Defina quanto cada linha deve pesar, os produtos recomendados e como o motor faz as sugestões.',
      },
      {
        question: 'O que é o IQV?',
        answer: `O Índice de Qualidade de Venda é a nota de cada vendedor, com três pesos que a empresa define:
• **Mix**: itens vendidos de linhas acima da básica
• **Ticket**: valor médio dos pedidos
• **Margem**: margem média do que foi vendido

Veja em Sua conta → Análise de Mix.`,
      },
      {
        question: 'Como usar as sugestões de mix ao digitar o pedido?',
        answer:
          'Com conexão, a aba Itens do pedido mostra as Sugestões de Mix Ideal: o que falta ao cliente, com motivo e quantidade. Marque os produtos que quiser e adicione todos de uma vez.',
      },
    ],
  },
  {
    id: 'flex',
    title: 'FLEX – Conta Corrente Comercial',
    description: 'Guarda o que foi vendido acima do preço para compensar descontos.',
    content: [
      {
        question: 'O que é o FLEX e como ele funciona?',
        answer:
          'É a conta corrente comercial do vendedor. Vender acima do preço de referência gera crédito; dar mais desconto do que a margem de tolerância permite consome esse crédito. As regras ficam em Administração → Preços e Descontos → FLEX Conta Corrente.',
      },
      {
        question: 'Como são gerados os créditos do FLEX?',
        answer: `Quando um item é vendido acima do preço de referência, a diferença vezes a quantidade vira crédito. Até o pedido ser faturado, o crédito fica pendente e ainda não pode ser usado. ${whoGivesCredit}.`,
      },
      {
        question: 'Como são gerados os débitos do FLEX?',
        answer:
          'Quando o desconto passa da margem de tolerância, só o que passa dela é debitado, já na emissão do pedido. Itens bonificados à mão são debitados pelo valor inteiro.',
      },
      {
        question: 'Quais políticas comerciais ficam fora do FLEX?',
        answer:
          'Itens de combos e de campanhas comerciais ficam sempre fora. Se os descontos por volume também ficam, a empresa decide em Administração → Preços e Descontos → FLEX Conta Corrente, em “Exclusões por Política Comercial”.',
      },
      {
        question: 'Onde encontro o extrato do FLEX?',
        answer:
          'Em Sua conta → FLEX Conta Corrente → Extrato. Cada movimento do mês aparece com data, tipo, pedido, valor e saldo.',
      },
    ],
  },
  {
    id: 'afinidades',
    title: 'Afinidades de Produtos',
    description: 'Diz quais produtos combinam entre si, para oferecer o próximo.',
    content: [
      {
        question: 'O que são afinidades de produtos?',
        answer:
          'São relações entre dois produtos: quem compra o primeiro é um bom candidato ao segundo. Delas nascem as oportunidades que o Pedido Inteligente mostra ao vendedor.',
      },
      {
        question: 'Quais são os tipos de relação?',
        answer: `• **Cross-Sell**: quem compra um costuma comprar o outro
• **Up-Sell**: uma versão superior ou maior
• **Substituto**: a alternativa quando o produto está em falta
• **Complementar**: o que completa a compra`,
      },
      {
        question: 'Como criar afinidades, à mão ou automaticamente?',
        answer:
          'Em Administração → Pedido Inteligente → Afinidades (NBO), toque em “Sugestões IA” e analise o histórico de pedidos. Marque as relações encontradas e crie todas juntas. Para escolher os dois produtos você mesmo, use “Nova Afinidade”.',
      },
      {
        question: 'O que significam suporte, confiança e lift na análise?',
        answer: `• **Suporte**: parte dos pedidos que têm os dois produtos
• **Confiança**: de quem leva o primeiro, quantos levam o segundo
• **Lift**: quantas vezes isso é mais provável do que ao acaso

O mínimo de suporte e de confiança é ajustado em Parâmetros, antes da análise.`,
      },
      {
        question: 'Onde as afinidades aparecem no Pedido Inteligente?',
        answer:
          'Na aba Oportunidades, a partir do que o cliente costuma comprar e do que já está no pedido. Cada tipo pode ser desligado em Administração → Pedido Inteligente → Configurações → NBO.',
      },
    ],
  },
  {
    id: 'estrutura-comercial',
    title: 'Estrutura Comercial',
    description: 'Organiza quem lidera quem na equipe de vendas.',
    content: [
      {
        question: 'O que é a estrutura comercial?',
        answer:
          'É a hierarquia da equipe: diretor, gerente, coordenador e vendedor. Quem lidera acompanha os resultados e decide os pedidos de todos que estão abaixo dele.',
      },
      {
        question: 'Como definir o cargo de cada pessoa?',
        answer:
          'Em Administração → Equipe de Vendas → Estrutura Comercial, toque no cargo ao lado do nome e escolha outro na lista. A mudança é salva na hora.',
      },
      {
        question: 'Como vincular subordinados a um superior?',
        answer:
          'Em Administração → Equipe de Vendas → Estrutura Comercial, arraste o vendedor no “Organograma” até o coordenador ou gerente, que toma o lugar do anterior. Para somar um segundo superior, use Vincular a superior, no menu da pessoa.',
      },
      {
        question: 'Como funciona a aprovação de pedidos?',
        answer:
          'Pedidos com desconto ou bonificação acima do limite aguardam a decisão de um líder ou administrador, em Sua conta → Aprovação de Pedidos. A empresa também pode exigi-la para pedidos com observação.',
      },
      {
        question: 'Como ver todos os subordinados de um gerente?',
        answer:
          'Em Administração → Equipe de Vendas → Estrutura Comercial, abra a seta ao lado do nome dele no “Organograma”. A equipe aparece logo abaixo, e cada líder dentro dela se abre do mesmo jeito.',
      },
    ],
  },
  {
    id: 'regras-venda',
    title: 'Regras de Venda',
    description: 'Define o que um pedido precisa cumprir para ser gravado.',
    content: [
      {
        question: 'O que são regras de venda?',
        answer:
          'São condições para gravar um pedido, como estoque, localização e situação do cliente. Elas ficam em Administração → Configurações Gerais → Regras de Venda e são salvas assim que você as altera.',
      },
      {
        question: 'Como bloquear clientes com boletos vencidos?',
        answer:
          'Em Administração → Configurações Gerais → Regras de Venda, ative “Bloquear clientes inadimplentes”. Sem o bloqueio, quem tem boleto vencido continua comprando, mas só com pagamento antecipado.',
      },
      {
        question: 'Como exigir que o vendedor esteja perto do cliente?',
        answer:
          'Em Administração → Configurações Gerais → Regras de Venda, ative “Exigir geolocalização no pedido”: sem localização, nada é gravado. A distância não impede a venda, mas aparece nos detalhes do pedido, para quem o confere.',
      },
      {
        question: 'Dá para aceitar pedidos só de clientes do roteiro do dia?',
        answer:
          'Não: o vendedor pode digitar pedidos também para clientes fora do roteiro. Para parar todos os pedidos por um tempo, use “Bloquear digitação de pedidos” em Administração → Configurações Gerais → Regras de Venda.',
      },
      {
        question: 'Como funciona a flexibilidade de preço?',
        answer:
          'É o desconto que o vendedor pode dar sozinho sobre o preço de tabela. Acima dele, o pedido vai para aprovação. Defina o limite em Administração → Preços e Descontos → Flexibilidade de Preços.',
      },
    ],
  },
  {
    id: 'kpis',
    title: 'KPIs Comerciais',
    description: 'Mostra quanto se vende, e com que qualidade.',
    content: [
      {
        question: 'Quais são os KPIs comerciais?',
        answer: `• **Faturamento**: a soma dos pedidos do mês
• **Ticket médio**: o valor médio de um pedido
• **Mix premium**: a parte das linhas acima da básica
• **IQV**: a nota de qualidade de cada vendedor

Todos estão em Sua conta → Análise de Mix.`,
      },
      {
        question: 'O que mostra o gráfico de distribuição do mix?',
        answer:
          'Quanto cada linha de produto pesa nas vendas do mês. Está em Sua conta → Análise de Mix, em “Distribuição por Linha”. Ao lado, “Mix Aderente” diz quantas linhas estão dentro da faixa definida pela empresa.',
      },
      {
        question: 'Como funciona o ranking de IQV?',
        answer:
          'Em Sua conta → Análise de Mix, “Top Vendedores (IQV)” mostra as cinco maiores notas do mês, e de cada uma as partes de mix, ticket e margem: assim se vê o que melhorar.',
      },
      {
        question: 'O que são os alertas de risco?',
        answer:
          'São pedidos recentes em que mais de 70% dos itens vêm da linha básica. Eles aparecem em Sua conta → Análise de Mix, em “Alertas de Mix Crítico”, com o cliente e o vendedor.',
      },
      {
        question: 'Como exportar relatórios?',
        answer:
          'O fechamento do FLEX sai em PDF ou CSV, em Sua conta → FLEX Conta Corrente → Fechamento. A carteira sai em CSV pelo botão Exportar da tela Clientes. A Análise de Mix é consultada na tela.',
      },
    ],
  },
  {
    id: 'sales-intelligence',
    title: 'Sales Intelligence',
    description: 'Lê os pedidos, aponta o que mudou em cada cliente e sugere o que fazer.',
    content: [
      {
        question: 'O que é o Sales Intelligence?',
        answer:
          'É o módulo que agrupa clientes, detecta eventos, prevê vendas e recomenda ações. Ative-o em Administração → Pedido Inteligente → Sales Intelligence e acompanhe os resultados em Sua conta → Sales Intelligence.',
      },
      {
        question: 'Como os clientes são agrupados em clusters (RFM)?',
        answer:
          'Por três notas de 1 a 5: há quanto tempo o cliente comprou, com que frequência e quanto. Formam-se cinco grupos, de “Campeões” a “Adormecidos”. Toque em um deles em Sua conta → Sales Intelligence → Clusters para ver os clientes.',
      },
      {
        question: 'Quais eventos são detectados?',
        answer: `• **Risco de churn**: o cliente parou de comprar
• **Queda de volume**: compra bem menos do que antes
• **Crescimento anormal**: compra bem mais do que antes
• **Desconto excessivo**: desconto médio acima do limite

Os limites estão em Administração → Pedido Inteligente → Sales Intelligence.`,
      },
      {
        question: 'Como é feita a previsão de vendas?',
        answer:
          'Ela parte dos últimos seis meses, com mais peso nos recentes, e considera a tendência e a época do ano. Cada mês traz o valor previsto, a faixa provável e a confiança. Veja em Sua conta → Sales Intelligence → Dashboard, em “Forecast”.',
      },
      {
        question: 'O que são as ações recomendadas?',
        answer:
          'São respostas aos eventos detectados, com prioridade e prazo. Em Sua conta → Sales Intelligence → Ações, faça delas um pedido ou uma visita, ou dispense-as.',
      },
      {
        question: 'Como o sistema aprende com os vendedores?',
        answer:
          'Ele compara as ações seguidas com as dispensadas: tipos quase sempre dispensados passam a chegar com prioridade menor. Atualize com “Aprendizado Contínuo”, em Administração → Pedido Inteligente → Sales Intelligence.',
      },
    ],
  },
  {
    id: 'alertas-ruptura',
    title: 'Alertas de Ruptura',
    description: 'Avisa quais produtos estão para acabar na loja de cada cliente.',
    content: [
      {
        question: 'O que é um alerta de ruptura?',
        answer:
          'É o aviso de que um produto deve acabar na loja do cliente antes da próxima entrega. Ele nasce do estoque contado na loja. Todos estão em Administração → Pedido Inteligente → Alertas de Ruptura.',
      },
      {
        question: 'Como é calculada a cobertura do estoque?',
        answer:
          'O estoque contado na loja é dividido pelo consumo médio por dia, tirado dos últimos pedidos do cliente. O resultado são os dias que o produto ainda dura.',
      },
      {
        question: 'O que significam os níveis de risco?',
        answer: `Dizem quanto do tempo até a próxima entrega o estoque ainda cobre:
• **Crítico**: menos de 30%
• **Médio**: de 30% a 60%
• **Baixo**: mais de 60%, mas não o tempo todo`,
      },
      {
        question: 'Como usar os alertas antes de uma visita?',
        answer:
          'Busque o cliente em Administração → Pedido Inteligente → Alertas de Ruptura e veja o que vai acabar, e quando. Na visita, a aba Ruptura do Pedido Inteligente traz os casos críticos já com a quantidade a repor.',
      },
      {
        question: 'Como deixar os alertas mais precisos?',
        answer:
          'Conte o estoque na loja a cada visita: ao digitar o pedido, toque na linha do produto e depois na prancheta. Cada contagem substitui o alerta anterior daquele produto.',
      },
    ],
  },
] as const satisfies readonly HelpSectionText[];

/**
 * The union of the ids written above: the type of the array, then that of any element, then that
 * of its id. It depends on "as const" together with "satisfies". Without the first, each id would
 * widen to string; with a type annotation on helpTexts in place of the second, the literals would
 * be lost as well. Either way a misspelt id would pass the compiler. A new section extends the
 * union by itself, so a Record keyed by this type stops compiling until it has an entry for the
 * new section.
 */
export type HelpSectionId = (typeof helpTexts)[number]['id'];
