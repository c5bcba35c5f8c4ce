/*
 * Lists the addresses of the leadership area and ties each to a guard and a screen. All entries
 * share the guard LeadershipRoute, and their screens come by name from a single pages module. The
 * names are plain strings passed to one loader, so a page has to be exported from that module
 * under exactly the name written in its entry. Other files link to these paths with literal
 * strings, so a changed path has to be changed there too.
 */
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';
import { LeadershipRoute } from './frame/components/LeadershipRoute';

/**
 * The import is wrapped in a function, so this module has no static dependency on the pages and
 * part receives the means to load them, not the pages themselves.
 */
const leadership = part(() => import('./pages'));

/**
 * The guard is repeated on each entry because no parent entry supplies it. The path ending in nova
 * also fits the shape of despesas/:id, so the literal entry has to win over the parameter.
 */
export const leadershipRoutes: readonly AppRoute[] = [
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
];
