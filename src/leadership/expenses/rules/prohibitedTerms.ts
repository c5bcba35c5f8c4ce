/**
 * Supplies a ready list of terms that a company may want to refuse on receipts, from drinks and
 * tobacco to medicines. Each string groups related terms for easier upkeep, and the export breaks
 * them up into one flat list, in which the groups no longer show.
 */
const termsByKind = [
  // Alcoholic drinks
  'cerveja, chopp, chope, vinho, espumante, champagne, prosecco, vodka, whisky, whiskey, uísque, cachaça, pinga, aguardente, rum, gin, tequila, licor, conhaque, brandy, cognac, sake, soju, absinto, drink, coquetel, caipirinha, mojito, bebida alcoólica, destilado, fermentado',
  'skol, brahma, antarctica, heineken, budweiser, stella artois, corona, amstel, itaipava, bohemia, original, eisenbahn, devassa, becks, spaten, petra, kaiser, schin',
  'smirnoff, absolut, orloff, grey goose, ciroc, skyy, belvedere, ketel one, stolichnaya, natasha, balalaika, kriskof',
  "johnnie walker, red label, black label, jack daniel's, ballantine's, chivas, jameson, jim beam, old parr, white horse, passport, teacher's, buchanan's, jägermeister",
  '51, velho barreiro, ypióca, pitú, sagatiba, salinas, seleta, germana, weber haus',
  'campari, aperol, martini, cynar, baileys, amarula, cointreau, contini, limoncello',
  // Tobacco
  'cigarro, tabaco, fumo, charuto, cigarrilha, narguile, narguilé, hookah, vape, vaporizador, pod',
  'marlboro, hollywood, free, derby, carlton, dunhill, lucky strike, camel, kent, minister, rothmans, l&m, winston, iqos',
  // Medicines
  'medicamento, remédio, farmácia, drogaria, receita médica, controlado',
  'rivotril, clonazepam, diazepam, alprazolam, ritalina, zolpidem',
  // Others
  'energético, red bull, monster',
  'motel',
];

/**
 * The separator is a comma with one space: 'energético, red bull, monster' gives three terms and
 * keeps the space inside 'red bull'. A comma without the space would leave two terms joined as
 * one. Repeated terms are not removed.
 */
export const prohibitedTermsTemplate: readonly string[] = termsByKind.flatMap((terms) => terms.split(', '));
