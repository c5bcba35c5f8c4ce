/**
 * What a distributor of food, drinks and cleaning goods carries: group → articles as
 * "name | lowest price | highest price | units in a box", each offered by the group's makers in several sizes.
 */
export const productRange: {
  /**
   * Finer than the line: fourteen groups share five lines. 'Mercearia' is the name of both a group
   * and a line, so the two fields must not be confused when searching by name.
   */
  group: string;
  /**
   * One of Mercearia, Bebidas, Limpeza, Higiene and Premium, the same five names that have a share
   * in mix.ts. A sixth that reached the catalog without an entry there would make addMix throw.
   * The line doesn't follow from the kind of goods alone: energy drinks and coffee count as
   * Premium, while paper goods and disposable cups belong to Higiene.
   */
  line: string;
  /**
   * Two for each group, and no maker appears in a second one. They multiply the range:
   * Refrigerantes, with two makers, three sizes and four articles, has room for 24 different
   * products, so one more maker there adds up to twelve.
   */
  makers: string[];
  /**
   * From the smallest to the largest in each group, like the two prices of an article. They are
   * labels and not amounts: units mix within a group, as in '600ml' and '2L', paper goods have
   * words instead, and '1,6kg' is written with a decimal comma, so they can't be compared as
   * numbers.
   */
  sizes: string[];
  /**
   * Four parts separated by a bar with spaces, prices with a decimal point: 'Refrigerante Cola |
   * 2.9 | 7.9 | 12' runs from 2.90 to 7.90 and comes twelve to a box. The lowest price has to stay
   * below the highest. Other steps look up products by how their names begin, 'Copo Descartável'
   * or 'Refrigerante' for instance, and throw when nothing matches, so renaming an article may
   * also require a change in the affinities of mix.ts or in portal.ts.
   */
  articles: string[];
}[] = [
  {
    group: 'Refrigerantes',
    line: 'Bebidas',
    makers: ['Frutalle', 'Ipê Roxo'],
    sizes: ['350ml', '600ml', '2L'],
    articles: [
      'Refrigerante Cola | 2.9 | 7.9 | 12',
      'Refrigerante Guaraná | 2.7 | 7.5 | 12',
      'Refrigerante Laranja | 2.6 | 7.2 | 12',
      'Refrigerante Limão | 2.6 | 7.2 | 12',
    ],
  },
  {
    group: 'Sucos e Águas',
    line: 'Bebidas',
    makers: ['Pomar Vivo', 'Nascente Clara'],
    sizes: ['290ml', '500ml', '1L'],
    articles: [
      'Néctar de Uva | 3.2 | 7.4 | 12',
      'Néctar de Pêssego | 3.2 | 7.4 | 12',
      'Suco de Laranja Integral | 4.8 | 11.9 | 12',
      'Água de Coco | 3.5 | 9.8 | 12',
    ],
  },
  {
    group: 'Energéticos e Isotônicos',
    line: 'Premium',
    makers: ['Voltaço', 'Pico Alto'],
    sizes: ['269ml', '473ml'],
    articles: [
      'Energético Original | 5.9 | 9.9 | 24',
      'Energético Tropical | 5.9 | 9.9 | 24',
      'Isotônico Limão | 4.2 | 6.5 | 12',
    ],
  },
  {
    group: 'Mercearia',
    line: 'Mercearia',
    makers: ['Grão Mineiro', 'Casa Velha'],
    sizes: ['500g', '1kg', '5kg'],
    articles: [
      'Arroz Tipo 1 | 4.1 | 28.9 | 6',
      'Feijão Carioca | 5.2 | 36.5 | 10',
      'Açúcar Refinado | 2.9 | 19.8 | 10',
      'Farinha de Trigo | 3.1 | 21.4 | 10',
      'Farinha de Mandioca | 4.4 | 24.7 | 10',
    ],
  },
  {
    group: 'Massas e Molhos',
    line: 'Mercearia',
    makers: ['Nonna Rosa', 'Trigal'],
    sizes: ['340g', '500g'],
    articles: [
      'Macarrão Espaguete | 3.2 | 4.9 | 24',
      'Macarrão Parafuso | 3.2 | 4.9 | 24',
      'Molho de Tomate | 2.1 | 3.9 | 24',
      'Extrato de Tomate | 3.4 | 6.2 | 24',
    ],
  },
  {
    group: 'Biscoitos e Doces',
    line: 'Mercearia',
    makers: ['Vó Serrana', 'Crocantella'],
    sizes: ['90g', '200g', '400g'],
    articles: [
      'Biscoito Recheado Chocolate | 2.4 | 6.9 | 30',
      'Biscoito Cream Cracker | 3.1 | 7.4 | 20',
      'Biscoito Maizena | 3.1 | 7.4 | 20',
      'Chocolate ao Leite | 4.9 | 18.9 | 20',
      'Paçoca Rolha | 3.9 | 14.5 | 24',
    ],
  },
  {
    group: 'Café e Matinais',
    line: 'Premium',
    makers: ['Terreiro Alto', 'Manhã Boa'],
    sizes: ['250g', '500g'],
    articles: [
      'Café Torrado e Moído | 11.9 | 22.9 | 20',
      'Café Gourmet em Grãos | 19.9 | 38.9 | 10',
      'Achocolatado em Pó | 5.4 | 10.9 | 24',
      'Leite em Pó Integral | 9.9 | 18.9 | 24',
    ],
  },
  {
    group: 'Óleos e Temperos',
    line: 'Mercearia',
    makers: ['Girassol do Vale', 'Sabor da Roça'],
    sizes: ['500ml', '900ml'],
    articles: [
      'Óleo de Soja | 4.9 | 7.9 | 20',
      'Azeite Extravirgem | 24.9 | 44.9 | 12',
      'Vinagre de Álcool | 1.9 | 3.2 | 12',
      'Molho Shoyu | 5.2 | 9.4 | 12',
    ],
  },
  {
    group: 'Limpeza da Casa',
    line: 'Limpeza',
    makers: ['Brilho Certo', 'Lar Limpo'],
    sizes: ['500ml', '1L', '5L'],
    articles: [
      'Detergente Neutro | 1.9 | 14.9 | 24',
      'Desinfetante Lavanda | 3.4 | 22.9 | 12',
      'Água Sanitária | 2.2 | 11.9 | 12',
      'Limpador Multiuso | 3.9 | 24.9 | 12',
      'Álcool 70% | 5.4 | 34.9 | 12',
    ],
  },
  {
    group: 'Lavanderia',
    line: 'Limpeza',
    makers: ['Alvorecer', 'Espumare'],
    sizes: ['800g', '1,6kg', '4kg'],
    articles: [
      'Sabão em Pó | 7.9 | 32.9 | 12',
      'Amaciante Concentrado | 8.4 | 36.9 | 12',
      'Sabão em Barra | 6.9 | 24.9 | 10',
    ],
  },
  {
    group: 'Higiene Pessoal',
    line: 'Higiene',
    makers: ['Suavis', 'Flor de Algodão'],
    sizes: ['90g', '180g'],
    articles: [
      'Sabonete Erva-Doce | 1.6 | 3.2 | 48',
      'Creme Dental Menta | 2.9 | 5.9 | 48',
      'Desodorante Aerossol | 9.9 | 15.9 | 12',
      'Shampoo Hidratação | 8.9 | 16.9 | 12',
    ],
  },
  {
    group: 'Papéis e Descartáveis',
    line: 'Higiene',
    makers: ['Nuvem', 'Prático'],
    sizes: ['Pequeno', 'Médio', 'Grande'],
    articles: [
      'Papel Higiênico Folha Dupla | 5.9 | 24.9 | 16',
      'Papel Toalha | 4.4 | 14.9 | 12',
      'Copo Descartável 200ml | 4.9 | 39.9 | 25',
      'Saco de Lixo | 3.9 | 17.9 | 20',
      'Guardanapo de Papel | 1.9 | 7.9 | 36',
    ],
  },
  {
    group: 'Cervejas',
    line: 'Bebidas',
    makers: ['Serra do Lúpulo', 'Três Barris'],
    sizes: ['350ml', '600ml'],
    articles: [
      'Cerveja Pilsen | 3.2 | 7.9 | 12',
      'Cerveja Puro Malte | 3.9 | 9.4 | 12',
      'Cerveja IPA | 7.9 | 16.9 | 12',
      'Cerveja de Trigo | 7.4 | 15.9 | 12',
      'Cerveja Sem Álcool | 3.6 | 8.4 | 12',
    ],
  },
  {
    group: 'Laticínios',
    line: 'Mercearia',
    makers: ['Curral Novo', 'Vale do Leite'],
    sizes: ['200g', '1L'],
    articles: [
      'Leite Integral | 2.4 | 5.4 | 12',
      'Creme de Leite | 2.9 | 12.9 | 24',
      'Leite Condensado | 5.4 | 19.9 | 24',
      'Manteiga com Sal | 9.9 | 38.9 | 12',
      'Leite Fermentado | 1.9 | 8.9 | 24',
    ],
  },
];
