/*
 * Follows a route plan from the planner's desk to the salesperson's phone. The administrator has
 * suggestions generated for Rafael's customers, applies them, moves those caught by a frame on the
 * map to today's weekday, and saves. The plan is then opened again, and the customers due today
 * are read from its table. Each of them must appear among the visits on Rafael's own page.
 */
import { expect, type Page } from '@playwright/test';
import { signIn } from './signIn';
import { test } from './test';

const customers = (page: Page) => page.getByRole('table', { name: 'Clientes do vendedor' });

/** No plan has Sundays. */
const today = ['Segunda', 'Segunda', 'Terça', 'Quarta', 'Quinta', 'Sexta', 'Sábado'][new Date().getDay()]!;
/**
 * `getDay()` gives 0 on a Sunday, for which `today` falls back to 'Segunda'. The planner's half
 * can then run as usual, while the test returns before the salesperson's half, whose day wouldn't
 * match that plan.
 */
const isSunday = new Date().getDay() === 0;

test('a planner turns a portfolio into weeks, and the salesperson finds them in his day', async ({
  page,
  browser,
}) => {
  test.setTimeout(120_000);
  const name = `Semanas de Rafael ${Date.now()}`;
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/roteirizacao');
  await page.getByRole('link', { name: 'Novo Roteiro' }).click();
  await page.getByRole('button', { name: /^Vendedor/ }).click();
  await page.getByRole('option', { name: 'Rafael Souza' }).click();
  await page.getByLabel('Nome do Roteiro').fill(name);
  await expect(customers(page)).toBeVisible();

  await page.getByRole('button', { name: 'Gerar Sugestão' }).click();
  await page.getByRole('switch', { name: 'Incluir Sábado' }).click();
  await page.getByRole('button', { name: 'Gerar Sugestões' }).click();
  await page.getByRole('button', { name: 'Selecionar todos' }).click();
  const apply = page.getByRole('button', { name: /^Aplicar \d+ sugestões/ });
  // 'Aplicar 45 sugestões' gives 45, the number that the page must report once they are applied.
  const count = Number.parseInt((await apply.innerText()).replace(/\D/g, ''), 10);
  expect(count).toBeGreaterThan(20);
  await apply.click();
  await expect(page.getByText(`${count} clientes com roteiro`)).toBeVisible();

  await page.getByRole('button', { name: 'Calcular KM' }).click();
  await expect(page.getByText('KM calculado para todas as semanas')).toBeVisible();
  await page.getByText('Mapa', { exact: true }).click();
  await page.getByRole('button', { name: 'Selecionar', exact: true }).click();
  const map = page.getByRole('application', { name: 'Mapa do roteiro' });
  // `boundingBox()` and the mouse both count from the corner of the viewport, so the map has to be
  // scrolled into view before it is measured.
  await map.scrollIntoViewIfNeeded();
  const area = (await map.boundingBox())!;
  await page.mouse.move(area.x + 60, area.y + 5);
  await page.mouse.down();
  // The offsets keep both corners of the frame inside the map: on one of 800 by 500 it runs from
  // (60, 5) to (795, 410). `steps` sends moves in between, as a real drag would.
  await page.mouse.move(area.x + area.width - 5, area.y + area.height - 90, { steps: 5 });
  await page.mouse.up();
  await page.getByRole('button', { name: `Mover para ${today}` }).click();
  await expect(page.getByText(`clientes movidos para ${today}`)).toBeVisible();

  // The second tap must not lead past the list.
  await page.getByRole('button', { name: 'Salvar Roteiro' }).dblclick();
  await expect(page.getByText('Roteiro salvo com sucesso!')).toBeVisible();
  const row = page.getByRole('row', { name: new RegExp(name) });
  // What was measured before the customers moved is no longer true.
  await expect(row).toContainText('- km');
  await row.click();
  await expect(page.getByLabel('Nome do Roteiro')).toHaveValue(name);
  await expect(customers(page)).toBeVisible();
  // The button carries the short name of the day and a count, without the accent: 'Terça' is
  // looked for as 'Ter' and 'Sábado' as 'Sab'. Pressing it narrows the table to that day.
  await page
    .getByRole('button', { name: new RegExp(`^${today.slice(0, 3).replace('á', 'a')} ?\\d+`) })
    .click();
  const ticked = customers(page).getByRole('checkbox', { name: new RegExp(`^${today}: `), checked: true });
  const shown = customers(page).locator('tbody tr');
  // Zero means that each row shown is ticked for today. The poll gives the table time to apply the
  // filter. An empty table would pass as well, which the minimum length of `planned` below rules
  // out.
  await expect.poll(async () => (await shown.count()) - (await ticked.count())).toBe(0);
  // In a full week some are planned for one week of the month only, and may not be due today.
  const served = customers(page)
    .getByRole('row')
    .filter({ hasNotText: /Inativo|Bloqueado/, has: page.getByRole('cell', { name: 'S', exact: true }) });
  // 'Terça: Bar: Central' becomes 'Bar: Central', because the lazy `.*?` stops at the first colon
  // and space. `evaluateAll` doesn't wait, so it relies on the poll above having seen the table
  // settle.
  const planned = await served
    .getByRole('checkbox', { name: today })
    .evaluateAll((boxes) => boxes.map((box) => box.getAttribute('aria-label')!.replace(/^.*?: /, '')));
  expect(planned.length).toBeGreaterThan(10);
  if (isSunday) return;

  const phone = await (await browser.newContext()).newPage();
  await signIn(phone, 'rafael@exemplo.com.br');
  await phone.goto('/roteiro');
  await phone.getByRole('button', { name: 'Auto' }).click();
  const visits = phone.getByRole('list', { name: 'Visitas' }).getByRole('article');
  // Looks in one direction only: the day may hold visits that aren't in this plan, but none that
  // was planned may be absent. Returning the names rather than a count makes a failure say who is
  // missing.
  const missing = async () => {
    const listed = await visits.evaluateAll((cards) => cards.map((card) => card.getAttribute('aria-label')));
    return planned.filter((customer) => !listed.includes(customer));
  };
  await expect.poll(missing, { timeout: 30_000 }).toEqual([]);
  await phone.context().close();
});
