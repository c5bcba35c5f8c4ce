/*
 * Lists the app's screens as stops, grouped by who sees them, and brings a browser to each one.
 * `visits` is plain data, and `goToStop` acts on a single stop of it: it loads the address, then
 * presses the controls in order. `controlOf` turns each press into a locator, and `openMenuFor`
 * first uncovers an entry that a small screen keeps in a menu. Each stop begins with a page load,
 * so it doesn't build on the one before. Signing in and choosing the screen size are left to
 * whoever walks the visits.
 */
import type { Page } from '@playwright/test';

/** An address, and what to press there, one after the other, for what opens over the page. */
type Stop = readonly [
  address: string,
  ...press: (
    | string
    | RegExp
    | { tab: string }
    | { link: string | RegExp }
    | { menu: string; behind?: string }
    | { onPhone: string }
    | { record: RegExp }
  )[],
];
/**
 * `goToStop` sees only a stop, so the other fields are for the caller to act on before walking.
 * `email` is absent for the visitor, the reader, the shopper and the operator, the last of whom is
 * marked by `isOperator` instead.
 */
export type Visit = {
  who: string;
  email?: string;
  isAtDesk?: boolean;
  isOperator?: boolean;
  stops: readonly Stop[];
};

/**
 * Shared by the visits to customers, orders, trade and the CRM, so this one account must be
 * allowed into all of them and have the records that their stops press by name. Another address
 * here changes what each of these visits shows.
 */
const SALESPERSON = 'vendedor@exemplo.com.br';

/** Every screen, by who sees it. A new one gets a line here. Several short visits are walked at the same time. */
export const visits: readonly Visit[] = [
  {
    who: 'a visitor',
    stops: [['/auth'], ['/auth', 'Vendedor'], ['/auth', 'Cliente'], ['/nada'], ['/super-admin']],
  },
  { who: 'a reader of the sales material', stops: [['/demo'], ['/proposta-comercial']] },
  {
    who: "the platform's operator",
    isAtDesk: true,
    isOperator: true,
    stops: [
      ['/super-admin', 'Novo Tenant'],
      ['/super-admin', /^Gerenciar Módulos/],
      ['/super-admin', { menu: 'Workspace' }],
    ],
  },
  {
    who: 'a shopper',
    stops: [
      ['/loja/emporio-da-praca'],
      ['/loja/emporio-da-praca', /^Adicionar Café da Manhã/],
      ['/loja/emporio-da-praca/carrinho'],
      ['/loja/emporio-da-praca/checkout', 'Cadastre-se'],
      ['/loja/emporio-da-praca/meus-pedidos'],
    ],
  },
  {
    who: 'a customer in his portal',
    email: 'cliente@exemplo.com.br',
    stops: [
      ['/b2b'],
      ['/b2b?ver=lista', /^Adicionar /],
      ['/b2b/carrinho'],
      ['/b2b/pedidos'],
      ['/b2b/pedidos', 'Ver Detalhes'],
    ],
  },
  {
    who: 'a customer in his shop',
    email: 'cliente@exemplo.com.br',
    stops: [
      ['/b2b/vitrine'],
      ['/b2b/vitrine/produtos?busca=refrigerante'],
      ['/b2b/vitrine/produtos-externos', 'Cadastrar'],
      ['/b2b/vitrine/markup', /^Editar Mercearia/],
      ['/b2b/vitrine/promocoes'],
      ['/b2b/vitrine/promocoes?aba=combos', /^Editar/],
      ['/b2b/vitrine/promocoes?aba=campanhas', /^Editar Semana/],
      ['/b2b/vitrine/pedidos', /Pendente/],
      ['/b2b/vitrine/configuracoes'],
    ],
  },
  { who: 'a customer without a shop', email: 'loja@exemplo.com.br', stops: [['/b2b/vitrine/setup']] },
  {
    who: 'a salesperson at home',
    email: SALESPERSON,
    stops: [['/'], ['/', 'Abrir menu'], ['/', /^Notificações/], ['/', /^Menu de/], ['/', 'Conectado']],
  },
  {
    who: 'a salesperson with customers',
    email: SALESPERSON,
    stops: [
      ['/clientes'],
      ['/clientes', 'Novo Cliente'],
      ['/clientes', /filtros/i],
      ['/clientes/prospeccao'],
      ['/clientes/prospeccao', 'Nova Prospecção'],
    ],
  },
  {
    who: 'a salesperson with orders',
    email: SALESPERSON,
    stops: [
      ['/roteiro'],
      ['/roteiro', 'Programar'],
      ['/roteiro', 'Justificar'],
      ['/roteiro', 'Ver rota no mapa'],
      ['/pedidos'],
      ['/pedidos', /^Filtros/],
      ['/pedidos', 'Novo Pedido'],
      ['/pedidos', 'Novo Pedido', { tab: 'Itens' }],
      ['/operacoes'],
      ['/operacoes', 'Abrir chamado'],
    ],
  },
  {
    who: 'a salesperson with everything else',
    email: SALESPERSON,
    stops: [
      ['/estoque'],
      ['/estoque', 'Movimentações'],
      ['/configuracoes'],
      ['/configuracoes/sincronizacao-offline'],
      ['/vendedores'],
      ['/flex'],
      ['/flex', 'Como funciona o FLEX?', /^Passo 2/],
      ['/metas'],
    ],
  },
  {
    who: 'a promoter',
    email: SALESPERSON,
    stops: [
      ['/trade'],
      ['/trade/clientes'],
      ['/trade/clientes', { link: /^Conveniência Lopes/ }],
      ['/trade/clientes', { link: /^Conveniência Lopes/ }, { link: /^Registrar Visita/ }],
      ['/trade/clientes', { link: /^Conveniência Lopes/ }, { link: /^Visitas Anteriores/ }],
    ],
  },
  {
    who: 'an administrator with sources of data',
    email: 'admin@exemplo.com.br',
    isAtDesk: true,
    stops: [
      ['/external-db'],
      ['/external-db', 'Nova Configuração'],
      ['/external-db', 'Mapear campos de Clientes'],
      ['/external-db', 'Nova Consulta SQL'],
      ['/external-db', 'Limpar Tabelas Selecionadas'],
      ['/external-db?aba=files', 'Importar Arquivo CSV'],
      ['/external-db?aba=queue'],
      ['/external-db?aba=logs'],
    ],
  },
  {
    who: 'an administrator with dashboards',
    email: 'admin@exemplo.com.br',
    isAtDesk: true,
    stops: [
      ['/bi'],
      ['/bi', 'Novo Dashboard'],
      ['/bi', /^Vendas da distribuidora/],
      ['/bi', /^Vendas da distribuidora/, 'Widget'],
      ['/bi', /^Vendas da distribuidora/, 'Parâmetro'],
      ['/bi', /^Vendas da distribuidora/, 'Configurações do dashboard'],
    ],
  },
  {
    who: 'an administrator with queries',
    email: 'admin@exemplo.com.br',
    isAtDesk: true,
    stops: [
      ['/bi', { menu: 'Explorador' }, 'Preview de produtos'],
      ['/bi', { menu: 'Editor SQL' }, /^Executar/],
      ['/bi', { menu: 'Queries Salvas' }],
      ['/bi', { menu: 'Gráficos' }, 'Carregar Dados'],
    ],
  },
  {
    who: 'a member of the CRM',
    email: SALESPERSON,
    stops: [
      ['/crm'],
      ['/crm', { onPhone: 'Abrir menu' }],
      ['/crm', /^Notificações/],
      ['/crm/contacts'],
      ['/crm/accounts'],
      ['/crm/accounts', 'Nova Conta'],
      ['/crm/pipeline'],
      ['/crm/pipeline', 'Nova Oportunidade'],
      ['/crm/pipeline', /^(Abastecimento|Campanha|Contrato)/],
      ['/crm/pipeline?visao=list'],
    ],
  },
  {
    who: 'a seller of the CRM',
    email: SALESPERSON,
    stops: [
      ['/acoes'],
      ['/acoes', 'Abrir Venda Guiada'],
      ['/crm/playbooks'],
      ['/crm/playbooks', /^Reativação/],
      ['/crm/playbooks', 'Novo Playbook'],
      ['/crm/proposals'],
      ['/crm/proposals', 'Nova Proposta'],
      ['/crm/reports'],
      ['/crm/reports?aba=performance'],
      ['/crm/reports?aba=targets', 'Nova Meta'],
      ['/crm/reports?aba=objecoes'],
    ],
  },
  {
    who: 'a seller with leads',
    email: SALESPERSON,
    stops: [['/crm/leads'], ['/crm/leads', 'Gerar Leads'], ['/crm/leads', /Comércio de Alimentos/]],
  },
  {
    who: 'the owner of the CRM at a desk',
    email: 'admin@exemplo.com.br',
    isAtDesk: true,
    stops: [
      ['/crm/leads', { menu: 'Gerar com IA', behind: 'Mais ações' }],
      ['/crm/leads', { menu: 'Configurações de Leads', behind: 'Mais ações' }],
      ['/crm/campaigns'],
      ['/crm/campaigns', 'Novo Template'],
      ['/crm/campaigns', 'Enviar Campanha'],
      ['/crm/emails', 'Compor E-mail'],
      ['/crm/integracoes/rdstation', 'Nova integração'],
      ['/crm/automations', 'Nova Automação', 'Adicionar Ação'],
      ['/crm/emails', 'Configurações'],
      ['/crm/emails?aba=templates', 'Novo Template'],
    ],
  },
  {
    who: 'the owner of the CRM',
    email: 'admin@exemplo.com.br',
    stops: [
      ['/crm/inbox', /^Ana Paula/],
      ['/crm/inbox', 'Nova Conversa'],
      ['/crm/activities'],
      ['/crm/activities', 'Nova Atividade'],
      ['/crm/activities?visao=calendar'],
      ['/crm/tickets', 'Novo Ticket'],
      ['/crm/tickets', { record: /^Nota fiscal/ }],
      ['/crm/tags', 'Nova Tag'],
      ['/crm/quick-replies', 'Nova Resposta'],
      ['/crm/settings'],
      ['/crm/settings?aba=whatsapp'],
    ],
  },
  {
    who: 'a leader',
    email: 'lider@exemplo.com.br',
    stops: [
      ['/aprovacao-pedidos'],
      ['/aprovacao-pedidos', /PED-/],
      ['/operacoes/gerencial'],
      ['/analise-mix'],
      ['/analise-mix?aba=cobertura'],
      ['/relatorios', /^Atenção/, /^Saudáveis/],
      ['/flex', 'Transferir'],
      ['/flex/transferencias'],
      ['/roteirizacao', { record: /^Roteiro João/ }],
      ['/roteirizacao', { record: /^Roteiro João/ }, 'Gerar Sugestão'],
    ],
  },
  {
    who: 'a leader who looks after his team',
    email: 'lider@exemplo.com.br',
    stops: [
      ['/lideranca'],
      ['/lideranca', { onPhone: 'Abrir menu' }],
      ['/lideranca/equipe'],
      ['/lideranca/equipe', { link: /João Pereira/ }],
      ['/lideranca/radar-excecoes'],
      [
        '/lideranca/radar-excecoes',
        { link: /^(Supermercado|Merca|Pa[dn]|Bar|Restaurante|Lanchonete|Conveniência|Adega|Empório)/ },
      ],
      ['/lideranca/radar-excecoes?aba=mix'],
      ['/lideranca/score-qualidade'],
      ['/lideranca/visitas'],
      ['/lideranca/visitas?aba=vendedores'],
      ['/lideranca/visitas?aba=lista'],
      ['/lideranca/pedido-inteligente'],
    ],
  },
  {
    who: 'an administrator',
    email: 'admin@exemplo.com.br',
    isAtDesk: true,
    stops: [
      ['/clientes'],
      ['/pedidos'],
      ['/exportacao-erp'],
      ['/metas', 'Adicionar Meta'],
      ['/admin/aprovacoes-prospeccao'],
      ['/admin/vitrines'],
      ['/estoque'],
      ['/flex'],
      ['/flex?aba=extrato'],
      ['/flex?aba=fechamento'],
      ['/rezoneamento'],
      ['/rezoneamento', 'Novo'],
      ['/rezoneamento/visual'],
      ['/trade/configuracoes'],
      ['/trade/configuracoes?aba=atividades'],
      ['/roteirizacao'],
      ['/roteirizacao/novo'],
      ['/lideranca/configuracoes'],
      ['/lideranca/tipos-compromisso', 'Novo Tipo'],
      ['/lideranca/categorias-despesas', 'Nova Categoria'],
      ['/lideranca/validacao-despesas'],
    ],
  },
  {
    who: 'an administrator with partners',
    email: 'admin@exemplo.com.br',
    stops: [['/api-keys'], ['/api-keys', 'Gerar Nova Chave'], ['/api-keys?aba=logs'], ['/api-keys?aba=docs']],
  },
  {
    who: 'an administrator with APIs',
    email: 'admin@exemplo.com.br',
    stops: [
      ['/external-db?aba=api'],
      ['/external-db?aba=api', /^Editar Clientes/],
      ['/external-db?aba=api', /^Editar Clientes/, { tab: 'Mapeamento' }],
      ['/external-db?aba=api', /^Editar Clientes/, { tab: 'Avançado' }],
    ],
  },
  {
    who: 'an administrator with webhooks',
    email: 'admin@exemplo.com.br',
    stops: [
      ['/external-db?aba=webhooks'],
      ['/external-db?aba=webhooks', /^Ver logs/],
      ['/external-db?aba=webhooks', /^Editar Cadastro/, { tab: 'Mapeamento' }],
      ['/external-db?aba=webhooks', /^Editar Cadastro/, { tab: 'Endpoint' }],
      ['/external-db?aba=webhooks', /^Editar Cadastro/, { tab: 'Avançado' }],
    ],
  },
  {
    who: 'an administrator who looks for help',
    email: 'admin@exemplo.com.br',
    stops: [
      ['/admin', /^Central de Ajuda/],
      ['/admin', /^Central de Ajuda/, /^Assistente IA/, 'O que é o IQV?'],
      ['/admin', /^Central de Ajuda/, /^KPIs/, 'Quais são os KPIs comerciais?', /^Passo 4/],
      ['/admin', /^Central de Ajuda/, /^Estrutura/, /^Passo 6/],
      ['/admin', /^Central de Ajuda/, /^Regras/, /^Passo 2/],
    ],
  },
  {
    who: 'a leader in the field',
    email: 'lider@exemplo.com.br',
    stops: [
      ['/lideranca/agenda'],
      [`/lideranca/agenda/${new Date().toLocaleDateString('sv-SE')}`],
      [`/lideranca/agenda/${new Date().toLocaleDateString('sv-SE')}`, 'Novo'],
      ['/lideranca/questionarios', 'Acompanhamento de rota', 'Preparação', 'Pergunta'],
      ['/lideranca/relatorio-questionarios', /Acompanhamento/],
      [`/lideranca/agenda/${new Date().toLocaleDateString('sv-SE')}`, { link: 'Responder Questionário' }],
      ['/lideranca/despesas'],
      ['/lideranca/despesas', { link: /Combustível/ }],
      ['/lideranca/despesas', { link: /Combustível/ }, { link: /Editar/ }],
      ['/lideranca/despesas', 'Gerar Relatório'],
      ['/lideranca/despesas/nova'],
    ],
  },
  {
    who: 'a pricing analyst',
    email: 'admin@exemplo.com.br',
    stops: [
      ['/pricing'],
      ['/pricing?aba=simulador'],
      ['/pricing?aba=tabelas'],
      ['/pricing?aba=tabelas', 'Gerar Tabela'],
      ['/pricing?aba=tabelas', 'Food service em estudo'],
      ['/pricing?aba=fiscal', 'Nova Regra Fiscal'],
      ['/pricing?aba=aprovacoes', /^Detalhes/],
      ['/sales-intelligence'],
      ['/sales-intelligence?aba=ajuda', /^Detecção de Eventos/],
      ['/sales-intelligence?aba=acoes'],
      ['/sales-intelligence?aba=clusters', /^Campeões/],
      ['/inteligencia-preditiva'],
      ['/inteligencia-preditiva?aba=modelos'],
      ['/ml-credentials'],
      ['/ml-credentials', 'Revelar credenciais'],
    ],
  },
];

/**
 * Width in pixels from which `goToStop` treats the screen as a desk: 1024 counts as one, 1023 as a
 * phone. It has to agree with the width at which the app itself shows its menus in full. Otherwise
 * an `onPhone` press would wait for a button that isn't there, or be skipped where it is needed.
 */
const DESK = 1024;

/** Goes to a stop, and answers what it is called. */
export async function goToStop(page: Page, stop: Stop) {
  // A stop that is only an address, such as `['/clientes']`, leaves `press` empty, and the loop
  // below does nothing. `['/pedidos', 'Novo Pedido', { tab: 'Itens' }]` loads the list, opens the
  // form and then changes to its tab.
  const [address, ...press] = stop;
  // Loading the address anew closes whatever the previous stop had left open over the page, so
  // stops can be walked in any order.
  await page.goto(address);
  // The presses must keep their order, since a later one may look for something that an earlier
  // one opened. The check for a desk needs a page with a fixed viewport: `viewportSize()` is null
  // without one, and the `!` takes for granted that there is one.
  for (const wanted of press) {
    // At a desk what it opens is always in sight.
    if (typeof wanted === 'object' && 'onPhone' in wanted && page.viewportSize()!.width >= DESK) continue;
    // The `typeof` test has to come first, because `in` throws on a string. A RegExp passes that
    // test but has no `menu`, so it goes straight on to the press.
    if (typeof wanted === 'object' && 'menu' in wanted) await openMenuFor(page, wanted);
    // A name can fit several controls, such as /^Adicionar / with one for each product, and
    // Playwright refuses to click when more than one matches; `first()` settles for the topmost.
    // The click itself waits until the control is there and can be used, so no pauses are needed
    // between presses.
    await controlOf(page, wanted).first().click();
  }
  // Reached only when each press found its control, as a click that finds none throws after its
  // timeout. An answer therefore means that the stop was really opened.
  return nameOfStop(stop);
}

/** What stands in sight at a desk lies behind a button on a phone. */
async function openMenuFor(page: Page, wanted: { menu: string; behind?: string }) {
  // This is the same locator that `goToStop` presses afterwards, so what is uncovered here is
  // exactly what gets pressed there.
  const entry = controlOf(page, wanted);
  // Without `behind` the entry is expected in the main menu. 'Gerar com IA' on `/crm/leads`, for
  // example, names 'Mais ações' as the button that hides it.
  const opener = page.getByRole('button', { name: wanted.behind ?? 'Abrir menu' });
  // `isVisible()` below answers at once, and right after a page load it would take an entry that
  // is still to be drawn for a hidden one. So this waits until either the entry or its opener is
  // there. Both may be present, and `first()` keeps that from being an error.
  await entry.or(opener).first().waitFor();
  // The opener is pressed only where the entry is out of sight; at a desk it may not exist at all,
  // and the click would wait in vain. Nothing waits here for the menu to unfold, because the click
  // in `goToStop` does.
  if (!(await entry.first().isVisible())) await opener.click();
}

/**
 * Only describes where to look: a locator searches when it is used, so it can be made before the
 * control exists. `Stop[1]` is the union of all kinds of press, taken from the tuple itself. A new
 * kind needs a branch above the last return, which relies on `tab` being the only one left.
 */
function controlOf(page: Page, wanted: Stop[1]) {
  // A RegExp is an object as well, so it is singled out here, before the checks with `in`. A
  // string finds a button by any part of its name, whatever the case, so 'Novo' fits 'Novo
  // Tenant', too; a pattern with `^` is the way to be stricter.
  if (typeof wanted !== 'object' || wanted instanceof RegExp)
    return page.getByRole('button', { name: wanted });
  // The same entry can be a button where it stands in sight and a menu item where it unfolds from
  // another button. Looking for both lets one stop serve either layout.
  if ('menu' in wanted)
    return page
      .getByRole('button', { name: wanted.menu })
      .or(page.getByRole('menuitem', { name: wanted.menu }));
  // `goToStop` has already skipped this kind at a desk, so it gets here only on a narrow screen.
  if ('onPhone' in wanted) return page.getByRole('button', { name: wanted.onPhone });
  // A card on a phone, a row of the table at a desk.
  if ('record' in wanted)
    return page
      .getByRole('button', { name: wanted.record })
      .or(page.getByRole('row', { name: wanted.record }));
  // Something that leads to another address has the role of a link, which a search for buttons
  // doesn't find. Such a stop therefore has to say `{ link: … }` even where the control looks like
  // a button.
  if ('link' in wanted) return page.getByRole('link', { name: wanted.link });
  // At the foot of a phone's screen some are buttons.
  return page.getByRole('tab', { name: wanted.tab }).or(page.getByRole('button', { name: wanted.tab }));
}

/**
 * `['/pedidos', 'Novo Pedido', { tab: 'Itens' }]` becomes '/pedidos → Novo Pedido → Itens'. Only
 * the first value of an object is used, so `menu` must be written before `behind`. A RegExp has no
 * values of its own and would leave a blank, hence it is passed on and printed as its pattern. An
 * `onPhone` press is part of the name even where it was skipped, and stops that contain today's
 * date are called differently each day.
 */
export const nameOfStop = (stop: Stop) =>
  stop
    .map((step) => (typeof step === 'object' && !(step instanceof RegExp) ? Object.values(step)[0] : step))
    .join(' → ');
