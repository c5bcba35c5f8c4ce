/*
 * Draws the results table with `count` rows of mixed texts, amounts, dates, yes-or-no values and
 * gaps, under a heading.
 */
import { createRoot } from 'react-dom/client';
import { KitProvider } from '../../src/kit/look/KitProvider';
import { BiResultsTable } from '../../src/sql/components/BiResultsTable';

export function show(count: number) {
  // Multiplying by 7919 scatters the names, so they don't arrive sorted: of 1,000 rows, row 1 is
  // `Mercado 919` and row 2 `Mercado 838`.
  const data = Array.from({ length: count }, (_, n) => ({
    id: crypto.randomUUID(),
    codigo: String(2000 + n),
    nome_fantasia: `Mercado ${(n * 7919) % count} de ${['Sorocaba', 'Itu', 'Salto', 'Votorantim'][n % 4]}`,
    valor_total: ((n * 104_729) % 1_000_000) / 100,
    data_pedido: new Date(1_770_000_000_000 - n * 3_600_000).toISOString(),
    ativo: n % 3 > 0,
    observacoes: n % 5 ? null : 'Entregar pela manhã',
    vendedor: `Vendedor ${n % 40}`,
  }));
  const root = document.body.appendChild(document.createElement('div'));
  createRoot(root).render(
    <KitProvider>
      <h2>Resultado</h2>
      <BiResultsTable data={data} />
    </KitProvider>,
  );
}
