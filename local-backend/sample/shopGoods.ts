/*
 * Turns a type of shop into a list of catalog products, by way of the beginnings of names that
 * suit it. The list keeps the order of those names, and each product appears once at most.
 */
import type { Product } from './catalog';

/** What each kind of shop lives on, by the beginning of the products' names. */
const usualGoods: Record<string, string[]> = {
  Supermercado: [
    ...[
      'Arroz Tipo 1',
      'Feijão Carioca',
      'Açúcar Refinado',
      'Óleo de Soja',
      'Café Torrado',
      'Leite Integral',
    ],
    ...['Sabão em Pó', 'Detergente Neutro', 'Papel Higiênico', 'Creme Dental', 'Refrigerante Cola'],
    ...['Macarrão Espaguete', 'Molho de Tomate'],
  ],
  Padaria: [
    ...['Farinha de Trigo', 'Açúcar Refinado', 'Manteiga com Sal', 'Leite Integral', 'Creme de Leite'],
    ...['Leite Condensado', 'Café Torrado', 'Achocolatado em Pó', 'Suco de Laranja', 'Refrigerante Guaraná'],
    ...['Guardanapo de Papel', 'Chocolate ao Leite'],
  ],
  'Bar e Restaurante': [
    ...['Cerveja Pilsen', 'Cerveja Puro Malte', 'Cerveja IPA', 'Refrigerante Cola', 'Refrigerante Guaraná'],
    ...['Arroz Tipo 1', 'Óleo de Soja', 'Azeite Extravirgem', 'Copo Descartável', 'Guardanapo de Papel'],
    ...['Água Sanitária', 'Saco de Lixo'],
  ],
  Conveniência: [
    ...[
      'Energético Original',
      'Energético Tropical',
      'Isotônico Limão',
      'Cerveja Puro Malte',
      'Cerveja Pilsen',
    ],
    ...['Refrigerante Cola', 'Água de Coco', 'Biscoito Recheado', 'Chocolate ao Leite', 'Paçoca Rolha'],
    ...['Néctar de Uva', 'Desodorante Aerossol'],
  ],
};

/** The better maker's goods that a shop of this type usually carries. */
export function shopGoods(
  products: readonly Product[],
  types: readonly { id: string; descricao: string }[],
  typeId: string,
): Product[] {
  // The type must be among those given, and its description must be a key of the table above
  // letter for letter; otherwise this throws.
  const names = usualGoods[types.find(({ id }) => id === typeId)!.descricao]!;
  // Shared by all names, in case two of them match the same product.
  const seen = new Set<string>();
  return names.flatMap((name) => {
    // With two makers of three sizes each, six products match and the first three are kept. A
    // single match gives none, since half of one is cut down to zero.
    const offered = products.filter(({ nome }) => nome.startsWith(name));
    // Makers follow each other, each with all sizes.
    const goods = offered.slice(0, offered.length / 2).filter(({ id }) => !seen.has(id));
    for (const { id } of goods) seen.add(id);
    return goods;
  });
}
