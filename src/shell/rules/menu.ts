/**
 * Decides what the navigation offers and how it reacts to the current address: links for the side
 * and bottom bars, tiles for the user menu, the lit link and the hiding of the bottom bar. Results
 * are computed from the arguments and the constant lists here, with no stored state, so a changed
 * permission shows up on the next call. Both bars take the same stock link and add it only when
 * permitted.
 */
export type NavLink = { label: string; path: string };

const estoque: NavLink = { label: 'Estoque', path: '/estoque' };

/**
 * Stock sits between the route and the goals: eight links without it, nine with it. On
 * `/clientes/prospeccao` the rule of `isCurrentLink` holds for both the customers link and the
 * prospecting link, since one address lies below the other.
 */
export const sideNavLinks = (estoquePermitido: boolean): NavLink[] => [
  { label: 'Dashboard', path: '/' },
  { label: 'Clientes', path: '/clientes' },
  { label: 'Prospecção', path: '/clientes/prospeccao' },
  { label: 'Pedidos', path: '/pedidos' },
  { label: 'Pendências', path: '/operacoes' },
  { label: 'Roteiro', path: '/roteiro' },
  ...(estoquePermitido ? [estoque] : []),
  { label: 'Metas', path: '/metas' },
  { label: 'Relatórios', path: '/relatorios' },
];

export const bottomNavEntries: readonly NavLink[] = [
  { label: 'Início', path: '/' },
  { label: 'Clientes', path: '/clientes' },
  { label: 'Ações', path: '/acoes' },
  { label: 'Pedidos', path: '/pedidos' },
  { label: 'Roteiro', path: '/roteiro' },
];

/**
 * Without the permission this hands out the shared list itself, hence the readonly type; with it,
 * a new list of six with stock at the end.
 */
export const bottomNavLinks = (estoquePermitido: boolean) =>
  estoquePermitido ? [...bottomNavEntries, estoque] : bottomNavEntries;

/** Maps and wide tables of these screens need the whole height. */
export const bottomNavHiddenPrefixes = [
  '/sales-intelligence',
  '/analise-mix',
  '/roteirizacao',
  '/rezoneamento',
];

/**
 * Compares only the beginning of the address, without asking for a slash after it, unlike
 * `isCurrentLink`. `/roteirizacao/novo` matches, while `/roteiro` does not.
 */
export const isBottomNavHidden = (pathname: string) =>
  bottomNavHiddenPrefixes.some((prefix) => pathname.startsWith(prefix));

/** A link is lit on its page and on all below it; the start page only on itself. */
export const isCurrentLink = (path: string, pathname: string) =>
  path === '/' ? pathname === '/' : pathname === path || pathname.startsWith(`${path}/`);

export type MenuFacts = {
  isAdmin: boolean;
  isLeader: boolean;
  flexEnabled: boolean;
  /** The user belongs to a company of the CRM, with a role in it. */
  isCrmMember: boolean;
  /**
   * Not enough alone: the mix tile also needs `mixComercialPermitido`.
   */
  mixEnabledByCompany: boolean;
  /**
   * Becomes the badge of the order approval tile. A zero is passed on as 0, not dropped.
   */
  pendingApprovals: number;
  /**
   * Permissions for the modules. Several open a tile only together with a role: pricing, for one,
   * also needs an administrator, and leadership an administrator or a leader.
   */
  modulos: {
    crmPermitido: boolean;
    biPermitido: boolean;
    mixComercialPermitido: boolean;
    salesIntelligencePermitido: boolean;
    pricingPermitido: boolean;
    liderancaPermitido: boolean;
    roteirizacaoPermitido: boolean;
    vitrineDigitalPermitido: boolean;
    tradeMarketingPermitido: boolean;
  };
};

export type MenuTile = NavLink & { badge?: number };

/** What the user menu offers. It only hides entries: each address is guarded by itself. */
export function menuTiles(facts: MenuFacts): { conta: MenuTile[]; modulos: MenuTile[] } {
  const { isAdmin, isLeader, modulos } = facts;
  // Gives a list of one or of none, so that spreading it leaves no gap for a hidden tile. Tiles
  // without a badge carry it as undefined.
  const tile = (shown: boolean, label: string, path: string, badge?: number): MenuTile[] =>
    shown ? [{ label, path, badge }] : [];
  // The order written here is the order of the result, and the tests compare against it.
  return {
    conta: [
      ...tile(true, 'Meu Perfil', '/vendedores'),
      ...tile(true, 'Configurações', '/configuracoes'),
      ...tile(isAdmin, 'Administração', '/admin'),
      ...tile(isAdmin, 'Exportação ERP', '/exportacao-erp'),
    ],
    modulos: [
      ...tile(facts.flexEnabled, 'FLEX Conta Corrente', '/flex'),
      ...tile(facts.isCrmMember && modulos.crmPermitido, 'CRM', '/crm'),
      ...tile(isAdmin || isLeader, 'Aprovação de Pedidos', '/aprovacao-pedidos', facts.pendingApprovals),
      ...tile(modulos.biPermitido, 'BI Analytics', '/bi'),
      ...tile(modulos.salesIntelligencePermitido && isAdmin, 'Sales Intelligence', '/sales-intelligence'),
      ...tile(modulos.pricingPermitido && isAdmin, 'Pricing Engine', '/pricing'),
      ...tile(facts.mixEnabledByCompany && modulos.mixComercialPermitido, 'Análise de Mix', '/analise-mix'),
      ...tile((isAdmin || isLeader) && modulos.liderancaPermitido, 'Liderança', '/lideranca'),
      ...tile(modulos.roteirizacaoPermitido && isAdmin, 'Roteirização', '/roteirizacao'),
      ...tile(modulos.vitrineDigitalPermitido && isAdmin, 'Vitrines Digitais', '/admin/vitrines'),
      ...tile(modulos.tradeMarketingPermitido, 'Trade Marketing', '/trade'),
      ...tile(isAdmin, 'Rezoneamento', '/rezoneamento'),
    ],
  };
}
