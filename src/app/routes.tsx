/*
 * Declares the table of addresses, each with the guard, the company module and the screen that
 * belong to it. Screens imported by name at the top load together with this table, while the
 * others are reached through a part, whose import sits inside a function and runs when it is
 * called. A row is plain data: it checks and renders nothing itself. Importing a part's page
 * directly here as well would pull its code back into the first script.
 */
import type { ComponentType, ReactNode } from 'react';
import { AdminRoute } from '@/access/components/AdminRoute';
import { ClienteRoute } from '@/access/components/ClienteRoute';
import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import { VendedoresPage } from '@/access/people/screens/VendedoresPage';
import type { ModuloKey } from '@/access/rules/modulos';
import { AguardandoAprovacaoPage } from '@/access/screens/AguardandoAprovacaoPage';
import { AuthPage } from '@/access/screens/AuthPage';
import { NotFoundPage } from '@/access/screens/NotFoundPage';
import { BiLoginGuard } from '@/bi/components/BiLoginGuard';
import { EstoquePage } from '@/catalog/screens/EstoquePage';
import { ClienteSaudePage } from '@/customers/health/screens/ClienteSaudePage';
import { ClientesPage } from '@/customers/portfolio/screens/ClientesPage';
import { ProspeccaoPage } from '@/customers/prospects/screens/ProspeccaoPage';
import { HomePage } from '@/home/screens/HomePage';
import { LeadershipRoute } from '@/leadership/frame/components/LeadershipRoute';
import { OfflineSyncReportsPage } from '@/offline/screens/OfflineSyncReportsPage';
import { AprovacaoPedidosPage } from '@/orders/backoffice/approval/screens/AprovacaoPedidosPage';
import { PedidosPage } from '@/orders/backoffice/list/screens/PedidosPage';
import { CentralPendenciasPage } from '@/orders/backoffice/tickets/screens/CentralPendenciasPage';
import { PainelGerencialPendenciasPage } from '@/orders/backoffice/tickets/screens/PainelGerencialPendenciasPage';
import { SettingsPage } from '@/shell/screens/SettingsPage';
import { RoteiroPage } from '@/visits/screens/RoteiroPage';
import { part } from './part';

/** What a salesperson's day needs is in the first script; every other area is one part. */
const admin = part(() => import('./parts/admin'));
/**
 * Its four pages are asked for by export name, and their rows all carry the 'crm' module. The
 * other /crm rows have no screen, so they do not touch this part.
 */
const crm = part(() => import('./parts/crm'));
/**
 * Serves the balance page and the transfers page, neither of which is tied to a company module.
 */
const flex = part(() => import('./parts/flex'));
/**
 * Holds a single page, opened only for companies with 'mix_comercial', so the others need not
 * fetch its code.
 */
const mix = part(() => import('./parts/mix'));
/**
 * Stands behind every /lideranca address. Those rows share LeadershipRoute and name no module, so
 * the guard alone decides about entry; a new page here needs that guard written on its own row,
 * since nothing is inherited from the path.
 */
const leadership = part(() => import('./parts/leadership'));
/**
 * Wider than its name: /inteligencia-preditiva, /ml-credentials, /sales-intelligence and /pricing
 * draw on it. All four ask for AdminRoute, but only the last two also ask for a module.
 */
const pricing = part(() => import('./parts/pricing'));
/**
 * Goals and reports belong to a signed-in person's pages, yet load apart from the screens imported
 * above.
 */
const reports = part(() => import('./parts/reports'));
/**
 * The plain and the visual page share one part, so going from one to the other needs no second
 * download.
 */
const territories = part(() => import('./parts/territories'));
/**
 * Its six pages need 'trade_marketing'. Five stand behind ProtectedRoute; /trade/configuracoes
 * stands behind AdminRoute, so the guard cannot be set once for the whole part.
 */
const trade = part(() => import('./parts/trade'));
/**
 * Used by three addresses but two pages: '/roteirizacao/novo' and '/roteirizacao/:id' open the
 * same editor, which can tell a new plan from a stored one by whether the address carries an id.
 */
const planning = part(() => import('./parts/planning'));

/**
 * One row of the table. The optional fields are independent of each other: '/estoque' has all of
 * them, '/acoes' has a guard but no screen, and '/auth' has a screen but no guard. A guard
 * receives the page as its children, so it decides by rendering them or something else instead.
 * Leaving a field out is a statement in itself, not an error that the type would report.
 */
export type AppRoute = {
  /**
   * A React Router pattern. '/clientes/:id/saude' fits '/clientes/7/saude' and yields id '7',
   * always as a string. A parameter stands for exactly one segment, and its name is what a page
   * reads it by, so renaming ':agendaId' here means renaming it in the page too.
   */
  path: string;
  /** Who may enter; a path without one is open to everybody. */
  guard?: ComponentType<{ children: ReactNode }>;
  /** The company must have this module, inside the guard. */
  modulo?: ModuloKey;
  /** A path without its screen shows a plain page that says so. */
  screen?: ComponentType;
};

/**
 * Guard and module are written out on each row because the path implies neither: '/b2b/carrinho'
 * needs 'b2b', but '/b2b/vitrine' needs 'vitrine_digital', as does '/admin/vitrines' behind
 * another guard. React Router ranks patterns by how specific they are, so
 * '/lideranca/despesas/nova' wins over '/lideranca/despesas/:id' wherever it stands, and '*' takes
 * only what no other row fits. Order is therefore for the reader, but two rows with the same path
 * would compete, and the later one would not be reached. A part's page is named by a string, which
 * has to follow when its export is renamed.
 */
export const routes: readonly AppRoute[] = [
  { path: '/auth', screen: AuthPage },
  { path: '/aguardando-aprovacao', screen: AguardandoAprovacaoPage },
  { path: '/', guard: ProtectedRoute, screen: HomePage },
  { path: '/acoes', guard: ProtectedRoute },
  { path: '/clientes', guard: ProtectedRoute, screen: ClientesPage },
  { path: '/clientes/prospeccao', guard: ProtectedRoute, screen: ProspeccaoPage },
  { path: '/clientes/:id/saude', guard: ProtectedRoute, screen: ClienteSaudePage },
  { path: '/roteiro', guard: ProtectedRoute, screen: RoteiroPage },
  { path: '/pedidos', guard: ProtectedRoute, screen: PedidosPage },
  { path: '/operacoes', guard: ProtectedRoute, screen: CentralPendenciasPage },
  { path: '/operacoes/gerencial', guard: ProtectedRoute, screen: PainelGerencialPendenciasPage },
  { path: '/metas', guard: ProtectedRoute, screen: reports('MetasPage') },
  { path: '/relatorios', guard: ProtectedRoute, screen: reports('RelatoriosPage') },
  { path: '/estoque', guard: ProtectedRoute, modulo: 'estoque', screen: EstoquePage },
  { path: '/configuracoes', guard: ProtectedRoute, screen: SettingsPage },
  { path: '/configuracoes/sincronizacao-offline', guard: ProtectedRoute, screen: OfflineSyncReportsPage },
  { path: '/vendedores', guard: ProtectedRoute, screen: VendedoresPage },
  { path: '/flex', guard: ProtectedRoute, screen: flex('FlexPage') },
  { path: '/flex/transferencias', guard: ProtectedRoute, screen: flex('FlexTransferenciasPage') },
  { path: '/admin', guard: AdminRoute, screen: admin('AdminPage') },
  { path: '/super-admin' },
  { path: '/external-db', guard: AdminRoute },
  { path: '/api-keys', guard: AdminRoute },
  { path: '/inteligencia-preditiva', guard: AdminRoute, screen: pricing('InteligenciaPreditivaPage') },
  { path: '/ml-credentials', guard: AdminRoute, screen: pricing('MlCredentialsPage') },
  { path: '/aprovacao-pedidos', guard: ProtectedRoute, screen: AprovacaoPedidosPage },
  {
    path: '/roteirizacao',
    guard: ProtectedRoute,
    modulo: 'roteirizacao',
    screen: planning('RoteirizacaoPage'),
  },
  {
    path: '/roteirizacao/novo',
    guard: ProtectedRoute,
    modulo: 'roteirizacao',
    screen: planning('RoteiroEditorPage'),
  },
  {
    path: '/roteirizacao/:id',
    guard: ProtectedRoute,
    modulo: 'roteirizacao',
    screen: planning('RoteiroEditorPage'),
  },
  { path: '/rezoneamento', guard: ProtectedRoute, screen: territories('RezoneamentoPage') },
  { path: '/rezoneamento/visual', guard: ProtectedRoute, screen: territories('RezoneamentoVisualPage') },
  { path: '/bi', guard: BiLoginGuard, modulo: 'bi' },
  { path: '/analise-mix', guard: ProtectedRoute, modulo: 'mix_comercial', screen: mix('AnaliseMixPage') },
  {
    path: '/sales-intelligence',
    guard: AdminRoute,
    modulo: 'sales_intelligence',
    screen: pricing('SalesIntelligencePage'),
  },
  { path: '/pricing', guard: AdminRoute, modulo: 'pricing', screen: pricing('PricingEnginePage') },
  { path: '/admin/vitrines', guard: AdminRoute, modulo: 'vitrine_digital' },
  { path: '/exportacao-erp', guard: AdminRoute, screen: admin('ExportacaoErpPage') },
  { path: '/admin/aprovacoes-prospeccao', guard: AdminRoute, screen: admin('AprovacaoProspeccaoPage') },
  { path: '/b2b', guard: ClienteRoute, modulo: 'b2b' },
  { path: '/b2b/carrinho', guard: ClienteRoute, modulo: 'b2b' },
  { path: '/b2b/pedidos', guard: ClienteRoute, modulo: 'b2b' },
  { path: '/b2b/vitrine', guard: ClienteRoute, modulo: 'vitrine_digital' },
  { path: '/b2b/vitrine/setup', guard: ClienteRoute, modulo: 'vitrine_digital' },
  { path: '/b2b/vitrine/produtos', guard: ClienteRoute, modulo: 'vitrine_digital' },
  { path: '/b2b/vitrine/produtos-externos', guard: ClienteRoute, modulo: 'vitrine_digital' },
  { path: '/b2b/vitrine/pedidos', guard: ClienteRoute, modulo: 'vitrine_digital' },
  { path: '/b2b/vitrine/markup', guard: ClienteRoute, modulo: 'vitrine_digital' },
  { path: '/b2b/vitrine/promocoes', guard: ClienteRoute, modulo: 'vitrine_digital' },
  { path: '/b2b/vitrine/configuracoes', guard: ClienteRoute, modulo: 'vitrine_digital' },
  { path: '/crm', guard: ProtectedRoute, modulo: 'crm', screen: crm('CrmDashboardPage') },
  { path: '/crm/contacts', guard: ProtectedRoute, modulo: 'crm', screen: crm('CrmContactsPage') },
  { path: '/crm/accounts', guard: ProtectedRoute, modulo: 'crm', screen: crm('CrmAccountsPage') },
  { path: '/crm/pipeline', guard: ProtectedRoute, modulo: 'crm', screen: crm('CrmPipelinePage') },
  { path: '/crm/inbox', guard: ProtectedRoute, modulo: 'crm' },
  { path: '/crm/activities', guard: ProtectedRoute, modulo: 'crm' },
  { path: '/crm/tags', guard: ProtectedRoute, modulo: 'crm' },
  { path: '/crm/quick-replies', guard: ProtectedRoute, modulo: 'crm' },
  { path: '/crm/settings', guard: ProtectedRoute, modulo: 'crm' },
  { path: '/crm/integracoes/rdstation', guard: ProtectedRoute, modulo: 'crm' },
  { path: '/crm/tickets', guard: ProtectedRoute, modulo: 'crm' },
  { path: '/crm/leads', guard: ProtectedRoute, modulo: 'crm' },
  { path: '/crm/campaigns', guard: ProtectedRoute, modulo: 'crm' },
  { path: '/crm/reports', guard: ProtectedRoute, modulo: 'crm' },
  { path: '/crm/proposals', guard: ProtectedRoute, modulo: 'crm' },
  { path: '/crm/automations', guard: ProtectedRoute, modulo: 'crm' },
  { path: '/crm/emails', guard: ProtectedRoute, modulo: 'crm' },
  { path: '/crm/playbooks', guard: ProtectedRoute, modulo: 'crm' },
  { path: '/lideranca', guard: LeadershipRoute, screen: leadership('LeadershipDashboardPage') },
  { path: '/lideranca/equipe', guard: LeadershipRoute, screen: leadership('LeadershipTeamPage') },
  { path: '/lideranca/visitas', guard: LeadershipRoute, screen: leadership('VisitAnalysisPage') },
  { path: '/lideranca/agenda', guard: LeadershipRoute, screen: leadership('SupervisorAgendaPage') },
  { path: '/lideranca/agenda/:data', guard: LeadershipRoute, screen: leadership('SupervisorAgendaDayPage') },
  { path: '/lideranca/atendimento/:agendaId', guard: LeadershipRoute, screen: leadership('AttendancePage') },
  { path: '/lideranca/questionarios', guard: LeadershipRoute, screen: leadership('QuestionnaireAdminPage') },
  {
    path: '/lideranca/relatorio-questionarios',
    guard: LeadershipRoute,
    screen: leadership('QuestionnaireReportPage'),
  },
  { path: '/lideranca/radar-excecoes', guard: LeadershipRoute, screen: leadership('ExceptionRadarPage') },
  { path: '/lideranca/score-qualidade', guard: LeadershipRoute, screen: leadership('QualityScorePage') },
  { path: '/lideranca/configuracoes', guard: LeadershipRoute, screen: leadership('LeadershipSettingsPage') },
  {
    path: '/lideranca/tipos-compromisso',
    guard: LeadershipRoute,
    screen: leadership('AppointmentTypesPage'),
  },
  { path: '/lideranca/despesas', guard: LeadershipRoute, screen: leadership('ExpenseListPage') },
  { path: '/lideranca/despesas/nova', guard: LeadershipRoute, screen: leadership('NewExpensePage') },
  { path: '/lideranca/despesas/:id', guard: LeadershipRoute, screen: leadership('ExpenseDetailPage') },
  { path: '/lideranca/despesas/:id/editar', guard: LeadershipRoute, screen: leadership('EditExpensePage') },
  { path: '/lideranca/vendedor/:id', guard: LeadershipRoute, screen: leadership('VendedorDetailPage') },
  {
    path: '/lideranca/categorias-despesas',
    guard: LeadershipRoute,
    screen: leadership('ExpenseCategoriesPage'),
  },
  {
    path: '/lideranca/validacao-despesas',
    guard: LeadershipRoute,
    screen: leadership('ExpenseValidationPage'),
  },
  { path: '/lideranca/pedido-inteligente', guard: LeadershipRoute, screen: leadership('SmartOrderKpisPage') },
  { path: '/demo' },
  { path: '/proposta-comercial' },
  { path: '/loja/:slug' },
  { path: '/loja/:slug/carrinho' },
  { path: '/loja/:slug/checkout' },
  { path: '/loja/:slug/pedido/:pedidoId' },
  { path: '/loja/:slug/meus-pedidos' },
  { path: '/trade', guard: ProtectedRoute, modulo: 'trade_marketing', screen: trade('TradeHubPage') },
  {
    path: '/trade/clientes',
    guard: ProtectedRoute,
    modulo: 'trade_marketing',
    screen: trade('TradeClientesPage'),
  },
  {
    path: '/trade/clientes/:id',
    guard: ProtectedRoute,
    modulo: 'trade_marketing',
    screen: trade('TradeClientePage'),
  },
  {
    path: '/trade/clientes/:id/visitas',
    guard: ProtectedRoute,
    modulo: 'trade_marketing',
    screen: trade('TradeVisitasPage'),
  },
  {
    path: '/trade/clientes/:id/visita/:visitaId',
    guard: ProtectedRoute,
    modulo: 'trade_marketing',
    screen: trade('TradeVisitaPage'),
  },
  {
    path: '/trade/configuracoes',
    guard: AdminRoute,
    modulo: 'trade_marketing',
    screen: trade('TradeConfiguracoesPage'),
  },
  { path: '*', screen: NotFoundPage },
];
