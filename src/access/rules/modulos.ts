/**
 * Holds the catalogue of switchable areas with their texts and default state, and answers whether
 * an area is listed in menus or opens by address. Key type, key list and default map are all
 * derived from the one table, so an entry added there reaches each of them. Both checks take a
 * company's own map, which may be incomplete; only the menu check consults the defaults.
 */
type Modulo = { allowedByDefault: boolean; nome: string; descricao: string };

/** The areas that a company can have switched on or off. */
const MODULOS = {
  vendas: {
    allowedByDefault: true,
    nome: 'Força de Vendas',
    descricao: 'Clientes, Pedidos, Roteiro, Metas e Relatórios',
  },
  mix_comercial: {
    allowedByDefault: false,
    nome: 'Mix Comercial',
    descricao: 'Análise de mix ideal, IQV, sugestões de produtos',
  },
  b2b: {
    allowedByDefault: false,
    nome: 'B2B (Loja Online)',
    descricao: 'Portal de pedidos para clientes B2B',
  },
  crm: {
    allowedByDefault: false,
    nome: 'CRM WhatsApp',
    descricao: 'Leads, Pipeline, Inbox e gestão de contatos',
  },
  bi: {
    allowedByDefault: false,
    nome: 'Business Intelligence',
    descricao: 'Dashboards personalizados e consultas SQL',
  },
  estoque: {
    allowedByDefault: true,
    nome: 'Estoque',
    descricao: 'Gestão de produtos e movimentações de estoque',
  },
  pedido_inteligente: {
    allowedByDefault: false,
    nome: 'Pedido Inteligente',
    descricao: 'Ficha digital com sugestões de reposição e NBO',
  },
  sales_intelligence: {
    allowedByDefault: false,
    nome: 'Sales Intelligence',
    descricao: 'Clusterização, Forecast, Eventos e Ações Comerciais',
  },
  pricing: {
    allowedByDefault: false,
    nome: 'Pricing Engine',
    descricao: 'Motor de precificação com CTU, margens e governança',
  },
  lideranca: {
    allowedByDefault: false,
    nome: 'Liderança',
    descricao: 'Agenda, Despesas, Questionários e Gestão de Equipe',
  },
  vitrine_digital: {
    allowedByDefault: false,
    nome: 'Vitrine Digital',
    descricao: 'Loja White Label para varejistas com estoque sincronizado',
  },
  roteirizacao: {
    allowedByDefault: false,
    nome: 'Roteirização',
    descricao:
      'Roteirização inteligente com editor de mapa interativo, balanceamento automático de frequência (semanal/quinzenal/mensal), cálculo de KM e tempo por semana, seleção em massa no mapa, transferência entre dias e integração com servidor OSRM próprio ou público',
  },
  trade_marketing: {
    allowedByDefault: false,
    nome: 'Trade Marketing',
    descricao:
      'Execução de loja com check-in geolocalizado, fotos por fornecedor, controle de ruptura e operação por promotor',
  },
} as const satisfies Record<string, Modulo>;

export type ModuloKey = keyof typeof MODULOS;
/**
 * A key may be missing, null or a boolean. Missing and null act alike: with estoque null the menu
 * still offers it, by its default of true, while its address stays shut.
 */
export type ModulosPermitidos = Partial<Record<ModuloKey, boolean | null>>;

/**
 * Object.keys is typed as string[], so the cast brings back the narrow key type.
 */
const MODULO_KEYS = Object.keys(MODULOS) as ModuloKey[];

/**
 * Comes out as a full map, with vendas and estoque true and the other keys false, so a lookup by a
 * ModuloKey finds a boolean.
 */
export const defaultModulosPermitidos = Object.fromEntries(
  MODULO_KEYS.map((key) => [key, MODULOS[key].allowedByDefault]),
) as Record<ModuloKey, boolean>;

/**
 * Takes any string. The own-key test keeps inherited names such as "toString" from being taken for
 * a module; an unknown key gives undefined, and so do the name and description lookups.
 */
const moduloOf = (key: string): Modulo | undefined =>
  Object.hasOwn(MODULOS, key) ? MODULOS[key as ModuloKey] : undefined;

export const getModuloNome = (key: string) => moduloOf(key)?.nome;
export const getModuloDescricao = (key: string) => moduloOf(key)?.descricao;

/** For menus: a key that the company's map lacks counts as its default. */
export const isModuloOffered = (modulos: ModulosPermitidos, key: ModuloKey): boolean =>
  modulos[key] ?? defaultModulosPermitidos[key];

/** For addresses: stricter than the menus, only what the map itself switches on opens. */
export const isModuloOpen = (modulos: ModulosPermitidos, key: ModuloKey): boolean => modulos[key] === true;
