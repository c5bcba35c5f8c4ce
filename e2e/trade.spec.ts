/*
 * Follows a promoter's shop visit through a lost connection and back in one long test. While
 * online it learns the shop from a network answer and lets the device prepare; offline it checks
 * in, adds photos and a stock count, and closes the page. A new page of the same context then has
 * to deliver what was stored. A second, separate context plays the office, whose later edit must
 * survive on the promoter's side.
 */
import { expect } from '@playwright/test';
import { waitUntilReadyForTheRoad } from './ready';
import { signIn } from './signIn';
import { test } from './test';

const shelf = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAoAAAAKCAIAAAACUFjqAAAAEklEQVR4nGNQmJCABzGMSmNDAEC2akF23fOaAAAAAElFTkSuQmCC',
  'base64',
);

test('a visit with photos and a count, made without signal, arrives once after the app was closed', async ({
  page,
  context,
  browser,
}) => {
  test.setTimeout(120_000);
  await signIn(page, 'vendedor@exemplo.com.br');
  // Listening starts before the page is opened, since an answer that came during loading would be
  // missed. Its first shop supplies the position, code and id used from here on.
  const assigned = page.waitForResponse(/get_clientes_carteira_promotor/);
  await page.goto('/trade');
  const [shop] = await (await assigned).json();
  await context.grantPermissions(['geolocation']);
  // A degree of latitude is about 111.2 km, so 0.01 puts the device some 1112 m away, beyond the
  // 300 m allowed. The later 0.001 is about 111 m and lets the check-in through.
  await context.setGeolocation({ latitude: shop.latitude + 0.01, longitude: shop.longitude });
  await waitUntilReadyForTheRoad(page);
  // Requests still under way when the signal is cut would fail, so the line has to fall quiet
  // first.
  await page.waitForLoadState('networkidle');

  await context.setOffline(true);
  await page.getByRole('link', { name: 'Selecionar PDV' }).click();
  await page.getByPlaceholder(/^Buscar por nome/).fill(shop.codigo);
  await page.getByRole('link', { name: new RegExp(shop.codigo) }).click();
  await page.getByRole('link', { name: /Registrar Visita/ }).click();

  await page.getByRole('button', { name: 'Check-in' }).click();
  await expect(page.getByText(/^Você está a 111\dm do PDV \(máx 300m\)/)).toBeVisible();
  await context.setGeolocation({ latitude: shop.latitude + 0.001, longitude: shop.longitude });
  await page.getByRole('button', { name: 'Check-in' }).click();
  await expect(page.getByText('Check-in registrado')).toBeVisible();
  await expect(page.getByText(/^Nem tudo aqui/)).toHaveCount(0);
  await page.goBack();
  await page.getByRole('button', { name: 'Continuar visita' }).click();

  await page.getByRole('button', { name: 'Cervejas' }).click();
  // Both photos have the same bytes and file name, yet have to count as two further down.
  for (const name of ['Foto 1', 'Foto 2']) {
    await page
      .getByLabel(name, { exact: true })
      .setInputFiles({ name: 'g.png', mimeType: 'image/png', buffer: shelf });
    await expect(page.getByRole('button', { name: `Ver ${name}` })).toBeVisible();
  }
  await page.getByRole('button', { name: 'Ruptura' }).click();
  await page
    .getByLabel(/^Estoque de/)
    .first()
    .fill('7');
  await page.getByRole('button', { name: 'Salvar Ruptura' }).click();
  await page.getByRole('button', { name: 'Laticínios' }).click();
  // A note in a category without a photo provokes the warning that is expected next.
  await page.getByLabel('Observação').last().fill('Sem foto');
  await page.getByRole('button', { name: 'Salvar visita' }).click();
  await expect(page.getByText(/sem foto se perde: Laticínios\./)).toBeVisible();
  await page.getByRole('button', { name: 'Salvar assim mesmo' }).click();
  await expect(page.getByText('2 foto(s) salvas offline — serão enviadas ao reconectar')).toBeVisible();
  await expect(page.getByText('Aguardando envio neste aparelho: 1 visita e 2 fotos')).toBeVisible();
  // Back to where the promoter came from, not to an empty form.
  await page.goBack();
  await expect(page).toHaveURL(`/trade/clientes/${shop.id}`);

  // With no page open when the signal returns, the visit has to come out of the context's storage,
  // not out of a running page's memory.
  await page.close();
  await context.setOffline(false);
  const later = await context.newPage();
  await later.goto(`/trade/clientes/${shop.id}/visitas`);
  const visit = later.getByRole('link', { name: /Em andamento.*Pendente/ });
  // Exactly one link: a visit that was sent twice would show up as two.
  await expect(visit).toHaveCount(1, { timeout: 45_000 });
  await expect(later.getByText(/Aguardando envio/)).toHaveCount(0, { timeout: 45_000 });
  await visit.click();
  await later.getByRole('button', { name: 'Cervejas' }).click();
  for (const name of ['Ver Foto 1', 'Ver Foto 2']) {
    const picture = later.getByRole('button', { name }).locator('img');
    await expect(picture).toHaveAttribute('src', /\/object\/sign\/trade-fotos\//);
    // An image that has not loaded, or is broken, reports a width of 0, so reaching 10 shows that
    // the stored picture itself came back.
    await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(10);
  }
  await later.getByRole('button', { name: 'Ruptura' }).click();
  await expect(later.getByLabel(/^Estoque de/).first()).toHaveValue('7');
  await later.keyboard.press('Escape');

  // What the office adds meanwhile is not overwritten by the copy on the promoter's device.
  const address = later.url();
  await later.getByRole('button', { name: 'Voltar' }).click();
  const office = await (await browser.newContext()).newPage();
  await signIn(office, 'admin@exemplo.com.br');
  await office.goto(address);
  await office.getByRole('button', { name: 'Cervejas' }).click();
  await office.getByLabel('Observação').fill('Nota do escritório');
  await office.getByRole('button', { name: 'Salvar visita' }).click();
  await expect(office.getByText('Check-list salvo com sucesso!')).toBeVisible();
  await office.context().close();
  await later.getByRole('link', { name: 'Visitas Anteriores' }).click();
  await visit.click();
  await later.getByRole('button', { name: 'Cervejas' }).click();
  await expect(later.getByLabel('Observação')).toHaveValue('Nota do escritório');
});
