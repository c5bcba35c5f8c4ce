/*
 * Follows orders across the people who handle them: office, portal customer, salesperson and
 * leader, each in a browser context of their own. The first test carries one order number and one
 * total from the import to the ERP and the reports, expecting open pages to update by themselves.
 * The second raises a product's price step by step and checks which price a typed order, a copy
 * and a new order get. Both rely on steps in strict order, since each figure expected comes from
 * the step before it.
 */
import { type Browser, expect, type Page } from '@playwright/test';
import { addProduct, choose, openOrderFor, showTab, total, typeOnKeypad } from './orderForm';
import { waitForCatalog } from './ready';
import { signIn } from './signIn';
import { test } from './test';

test.use({ actionTimeout: 15_000 });

/** The portal's customer, as the salesperson finds him. */
const CUSTOMER = '2001';

/**
 * A separate context has its own cookies and storage, so several users can be signed in at once.
 * The automatic check for repeated fields listens to the test's own context, here the phone's, and
 * not to these.
 */
async function openAs(browser: Browser, baseURL: string | undefined, email: string): Promise<Page> {
  const context = await browser.newContext({
    baseURL,
    viewport: { width: 1440, height: 900 },
    isMobile: false,
  });
  const page = await context.newPage();
  await signIn(page, email);
  return page;
}

async function importProducts(page: Page) {
  await page.goto('/external-db');
  await page.getByRole('button', { name: 'Mapear campos de Produtos', exact: true }).click();
  const dialog = page.getByRole('dialog', { name: /^Mapeamento de Campos/ });
  await dialog.getByRole('combobox', { name: /^Tabela de Origem/ }).fill('cad_produtos');
  // The sample's ERP begins with the first connection.
  await dialog.getByRole('button', { name: 'Auto-mapear' }).click({ timeout: 45_000 });
  await dialog.getByRole('button', { name: 'Salvar Mapeamento' }).click();
  await expect(dialog).toBeHidden();
  await page.getByRole('button', { name: 'Salvar mapeamento de Produtos' }).click();
  await expect(page.getByText('Mapeamento salvo no banco de dados')).toBeVisible();
  await page.getByRole('button', { name: 'Sincronizar Dados' }).click();
  // The count is exact and depends on the sample ERP's product table: adding or removing a product
  // there changes it.
  await expect(page.getByText('Sincronização concluída! 120 registros processados')).toBeVisible();
}

/** As the screen writes it, after a figure's name. */
const amountOf = async (page: Page, name: string) =>
  (await page.locator('main').innerText()).match(new RegExp(`${name}\\s*(R\\$\\s*[\\d.]+,\\d\\d)`))?.[1];

test('what the morning’s import brings is sold, approved and sent, and everybody reads the same of it', async ({
  page: phone,
  browser,
  baseURL,
}) => {
  test.setTimeout(300_000);
  const office = await openAs(browser, baseURL, 'admin@exemplo.com.br');
  // Has to end before anyone orders, as the test sells what this import brings.
  await importProducts(office);

  const portal = await openAs(browser, baseURL, 'cliente@exemplo.com.br');
  await signIn(phone, 'vendedor@exemplo.com.br');
  // amountOf gives undefined until the figure is drawn; taken too early, the starting value would
  // make the later comparison pass for nothing. For 'Vendas Hoje R$ 1.234,56' it returns 'R$
  // 1.234,56', so amounts are compared as text.
  await expect.poll(() => amountOf(phone, 'Vendas Hoje')).toBeDefined();
  const soldBefore = await amountOf(phone, 'Vendas Hoje');
  await portal.getByRole('searchbox').fill('5001');
  await portal.getByRole('button', { name: 'Adicionar Detergente Lavanda 500ml' }).click();
  await portal.getByRole('link', { name: 'Carrinho' }).click();
  await portal.getByRole('button', { name: 'Finalizar Pedido' }).click();
  await expect(portal).toHaveURL('/b2b/pedidos');
  // Nobody touches the salesperson's phone.
  await expect.poll(() => amountOf(phone, 'Vendas Hoje'), { timeout: 20_000 }).not.toBe(soldBefore);

  await openOrderFor(phone, CUSTOMER);
  const line = await addProduct(phone, '5001', '300');
  await line.getByRole('button', { name: /^Desc %/ }).click();
  await typeOnKeypad(phone, '11');
  // Read while the form is open, this text is what the phone's card, the portal, the leader's list
  // and the export must all repeat.
  const value = (await total(phone).locator('b').textContent())!;
  await phone.getByRole('button', { name: 'Aprovar', exact: true }).click();
  await phone.getByRole('button', { name: 'Enviar para Aprovação' }).click();
  const card = phone.getByRole('article').filter({ hasText: CUSTOMER }).first();
  await expect(card).toContainText('Aguarda aprovação');
  await expect(card).toContainText(value);
  // The number exists once the order is saved, and from here on it finds the same order on the
  // other screens.
  const [number] = (await card.textContent())!.match(/PED-\d+/)!;

  // The customer sees how his salesperson's order gets on, and never reloads.
  const placed = portal.getByRole('article').filter({ hasText: number });
  await expect(placed).toContainText('Em aprovação', { timeout: 20_000 });
  await expect(placed).toContainText(value);

  const leader = await openAs(browser, baseURL, 'lider@exemplo.com.br');
  await leader.goto('/aprovacao-pedidos');
  const held = leader.getByRole('button', { name: number });
  await expect(held).toContainText(value);
  await held.click();
  await leader.getByRole('button', { name: 'Aprovar' }).click();
  await leader.getByRole('button', { name: 'Confirmar Aprovação' }).click();
  await expect(placed).toContainText('Pendente', { timeout: 20_000 });

  await office.goto('/exportacao-erp');
  await expect(office.getByRole('row').filter({ hasText: number })).toContainText(value);
  await office.getByRole('checkbox', { name: `Selecionar pedido ${number}` }).check();
  // The 1 in the button's name confirms that no other order is selected with this one.
  await office.getByRole('button', { name: 'Enviar ao ERP (1)' }).click();
  await expect(placed).toContainText('Enviado ERP', { timeout: 20_000 });
  await expect(card).toContainText('Enviado ERP', { timeout: 20_000 });

  // The director's dashboard and the report count the same sales, once the report's saved figure has given way.
  await office.goto('/bi');
  await office.getByRole('button', { name: /^Vendas da distribuidora/ }).click();
  const counted = office.getByRole('region', { name: 'Vendas', exact: true });
  const sold = await counted.getByText(/^R\$/).textContent();
  await office.goto('/relatorios');
  // Polled because the report may first show a saved, older figure.
  await expect.poll(() => amountOf(office, 'Total Vendas')).toBe(sold);
});

test('an order keeps the price it was typed at though the office has just raised it, and later copies and orders have the new price', async ({
  page: phone,
  browser,
  baseURL,
}) => {
  test.setTimeout(180_000);
  await signIn(phone, 'vendedor@exemplo.com.br');
  await openOrderFor(phone, CUSTOMER);
  await addProduct(phone, '1147', '30');
  // From here on the device holds the old price.
  await waitForCatalog(phone);

  const office = await openAs(browser, baseURL, 'admin@exemplo.com.br');
  await office.goto('/admin?section=tabelas');
  await office.getByRole('button', { name: 'Gerenciar preços de Varejo' }).click();
  const prices = office.getByRole('dialog', { name: /^Preços por Produto/ });
  await prices.getByRole('searchbox').fill('1147');
  const raiseTo = async (price: string) => {
    await prices.getByRole('button', { name: /^Editar/ }).click();
    await prices.getByRole('textbox', { name: 'Preço Tabela' }).fill(price);
    await prices.getByRole('button', { name: /^Salvar preço/ }).click();
    // The field disappears once the price is saved; going on earlier could let the phone read the
    // old one.
    await expect(prices.getByRole('textbox', { name: 'Preço Tabela' })).toBeHidden();
  };
  const send = async () => {
    await phone.getByRole('button', { name: 'Salvar', exact: true }).click();
    await phone.getByRole('button', { name: 'Salvar e Enviar' }).click();
    await expect(phone.getByText('Pedido criado com sucesso!')).toBeVisible();
  };
  // By its value: for a moment the saved list shows the customer's earlier orders first.
  const copy = async (value: string) => {
    const card = phone.getByRole('article').filter({ hasText: CUSTOMER }).filter({ hasText: value }).first();
    await card.getByRole('button', { name: new RegExp(`^${CUSTOMER}`) }).click();
    await phone.getByRole('button', { name: 'Replicar pedido' }).click();
    await phone.getByRole('button', { name: 'Replicar', exact: true }).click();
  };

  // The form on the phone was filled in before this rise, so its order must still be saved at
  // 148,80, the value by which the next copy finds it.
  await raiseTo('6,00');
  await send();
  await phone.reload();
  await copy('148,80');
  // The total is 1% above the price typed by the office: 30 pieces at 6,06 make 181,80. After the
  // rise to 7,00, 30 at 7,07 make 212,10.
  await expect(total(phone)).toContainText('R$ 181,80');
  await send();

  // The app stays open, and still remembers what the last form has read.
  await raiseTo('7,00');
  // Ages what the app remembers by six minutes. Setting the system time fires no timers, so the
  // copy itself has to bring the new price.
  await phone.clock.setSystemTime(Date.now() + 6 * 60_000);
  await copy('181,80');
  await expect(total(phone)).toContainText('R$ 212,10');
  await send();

  // The commas are written as %2C because the pattern is compared with the address as sent. The
  // column list tells this read from others on the same table.
  const products = '**/rest/v1/produtos?select=id%2Ccodigo%2Cnome%2Cpreco_base*';
  await phone.reload();
  await (await phone.waitForResponse(products)).finished();
  await phone.getByRole('button', { name: 'Novo Pedido' }).first().click();
  await choose(phone, 'Cliente', CUSTOMER);
  await showTab(phone, 'Itens');
  await addProduct(phone, '1147', '30');
  await expect(total(phone)).toContainText('R$ 212,10');

  // A line that comes back has everything asked anew, and takes away no price that the form knows.
  await phone.getByRole('button', { name: /^Pesquisar produto/ }).click();
  await phone.getByRole('textbox', { name: 'Pesquisar produto' }).fill('1147');
  const listed = phone.getByRole('list', { name: 'Produtos' });
  await expect(listed).toContainText('R$ 7,07');
  // The mark is set the moment the price is missing and never taken off, so even a brief gap is
  // caught that a later look at the text would miss. Attributes are not observed, so setting the
  // mark does not call the observer again.
  await listed.evaluate((list) => {
    const look = () => list.textContent?.includes('7,07') || list.setAttribute('data-lost', '');
    new MutationObserver(look).observe(list, { subtree: true, childList: true, characterData: true });
  });
  // Set up before the signal drops, so that the read that follows the reconnection cannot slip by.
  const askedAnew = phone.waitForResponse(products);
  await phone.context().setOffline(true);
  await phone.context().setOffline(false);
  await askedAnew;
  await expect(listed).not.toHaveAttribute('data-lost');
  await phone.getByRole('button', { name: 'Fechar' }).last().click();
  await send();

  // A table without prices of its own goes by the base price, which takes a moment longer to come.
  await phone.reload();
  // The real product read of this load goes through first; the replaced answers below apply to
  // reads made after it.
  await phone.waitForResponse(products);
  await phone.route('**/rest/v1/precos_produto?select=produto_id*', (route) => route.fulfill({ json: [] }));
  await phone.route(products, async (route) => {
    // Both run side by side, so the answer takes as long as the slower of the two, at least one
    // second. The table without prices answers at once and the form has to wait for the base
    // price.
    const [response] = await Promise.all([route.fetch(), new Promise((done) => setTimeout(done, 1_000))]);
    const rows: object[] = await response.json();
    await route.fulfill({ response, json: rows.map((row) => ({ ...row, preco_base: 8 })) });
  });
  // Counted from the real time, not from the earlier jump, so it has to be more than six minutes
  // to move the phone's clock forward.
  await phone.clock.setSystemTime(Date.now() + 12 * 60_000);
  await copy('212,10');
  // With a base price of 8 and the same 1%, 30 pieces at 8,08 make 242,40. A total of 212,10 would
  // mean that the old table price was still used.
  await expect(total(phone)).toContainText('R$ 242,40');
  // A delayed answer may still be pending when the test ends; its errors are then ignored instead
  // of failing the test.
  await phone.unrouteAll({ behavior: 'ignoreErrors' });
});
