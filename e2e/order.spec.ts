/*
 * Writes orders through the real form and follows them to the list, each walk with its own
 * sign-in. The walks cover plain, copied, discounted, refused and interrupted orders, on a touch
 * screen and by keyboard alone. Most start from an open form for one customer code, and that code
 * later finds the card in the list. Totals are read from the form before saving, because the form
 * is gone when the list is checked.
 */
import { expect, type Locator, type Page } from '@playwright/test';
import {
  addProduct,
  adjustWrittenLine,
  choose,
  openOrderFor,
  showTab,
  total,
  typeOnKeypad,
} from './orderForm';
import { waitForCatalog } from './ready';
import { signIn } from './signIn';
import { test } from './test';

/** Sends the order and finds it in the list, at the total that the form showed. */
async function sendAndFind(page: Page, customerCode: string): Promise<Locator> {
  // Kept as the text on the screen, so the card has to show the very same amount in the same
  // format.
  const value = await total(page).locator('b').textContent();
  await page.getByRole('button', { name: 'Salvar', exact: true }).click();
  await page.getByRole('button', { name: 'Salvar e Enviar' }).click();
  await expect(page.getByText('Pedido criado com sucesso!')).toBeVisible();
  // Waits until the form is closed, so that the card is looked for in the list behind it.
  await expect(page.getByRole('heading', { name: 'Novo Pedido' })).toHaveCount(0);
  const card = page.getByRole('article').filter({ hasText: customerCode }).first();
  await expect(card).toContainText(value!);
  // A locator is looked up anew at each use, so the caller sees later changes on the card through
  // it.
  return card;
}

/** One line in units and one in boxes. */
async function takePlainOrder(page: Page, customerCode: string): Promise<Locator> {
  await signIn(page, 'vendedor@exemplo.com.br');
  await openOrderFor(page, customerCode);
  await addProduct(page, '1060', '12');
  const rice = await addProduct(page, '1066', '3');
  // This is the total with three units of rice, kept to notice when the change to boxes has
  // arrived.
  const inUnits = await total(page).locator('b').textContent();
  await rice.getByRole('radio', { name: 'CX 6' }).click();
  // Three units have become three boxes. Without this wait the old total could be read and then
  // looked for on the card.
  await expect(total(page)).not.toContainText(inUnits!);
  return sendAndFind(page, customerCode);
}

test('a plain order in units and boxes is sent and changed', async ({ page, context }) => {
  const card = await takePlainOrder(page, '2073');
  // Wherever it is tapped: the button lies over the whole card, which a plain click would take for an obstacle.
  await card.getByRole('listitem').first().click({ force: true });
  await page.getByRole('button', { name: 'Editar pedido' }).click();
  await showTab(page, 'Itens');
  await page
    .getByRole('list', { name: 'Itens do pedido' })
    .getByRole('button', { name: /Arroz/ })
    .first()
    .click();
  await page.getByRole('button', { name: 'Aumentar quantidade' }).click();
  // The order was written with 3, so one press makes 4.
  await expect(page.getByRole('button', { name: 'Qtd 4' })).toBeVisible();
  // Read only after the new quantity shows, as this is what the card must hold at the end.
  const changed = await total(page).locator('b').textContent();
  await waitForCatalog(page);
  await page.getByRole('button', { name: 'Salvar', exact: true }).click();
  // The rules are read anew wherever the line comes and goes: the question outlasts that.
  await context.setOffline(true);
  // Both the loss and the return are awaited on the screen; otherwise the two switches could pass
  // before the app noticed either.
  await expect(page.getByText(/^Modo offline/)).toBeVisible();
  await context.setOffline(false);
  await expect(page.getByText(/^Modo offline/)).toHaveCount(0);
  await page.getByRole('button', { name: 'Confirmar' }).click();
  await expect(page.getByText('Pedido atualizado com sucesso!')).toBeVisible();
  await expect(card).toContainText(changed!);
});

test('an order of five lines with a discount takes 27 taps at the customer’s door', async ({ page }) => {
  // Runs in each new document before the app's own scripts, so a full page load starts the count
  // at 0 again.
  await page.addInitScript(() => {
    const counter = window as unknown as { taps: number };
    counter.taps = 0;
    // Listens in the capture phase, where a tap is counted even if a handler further in stops the
    // event.
    window.addEventListener('pointerdown', () => counter.taps++, true);
  });
  const taps = () => page.evaluate(() => (window as unknown as { taps: number }).taps);
  await signIn(page, 'vendedor@exemplo.com.br');
  await page.goto('/roteiro');
  const visit = page
    .getByRole('list', { name: 'Visitas' })
    .getByRole('article')
    .filter({ has: page.getByRole('button', { name: 'Justificar' }) })
    .first();
  await expect(visit).toBeVisible();
  // Taken after the last page load, so only the taps from the visit onwards are counted.
  const before = await taps();

  await visit.getByRole('button', { name: 'Pedido' }).click();
  await page.getByRole('button', { name: /^Pesquisar produto/ }).click();
  for (const [code, quantity] of [
    ['1060', '12'],
    ['1061', '24'],
    ['1062', '6'],
    ['1066', '12'],
    ['1263', '24'],
  ] as const) {
    // Filling in the code raises no pointer event, so typing is not among the counted taps.
    await page.getByRole('textbox', { name: 'Pesquisar produto' }).fill(code);
    await page
      .getByRole('list', { name: 'Produtos' })
      .getByRole('button', { name: new RegExp(code) })
      .first()
      .click();
    // The search is open again after each quantity, which is why it was opened only once, before
    // the loop.
    await typeOnKeypad(page, quantity);
  }
  await adjustWrittenLine(page);
  // The line just written is open, so the discount goes on the last product, 1263, alone.
  await page.getByRole('button', { name: /^Desc %/ }).click();
  await typeOnKeypad(page, '2');
  await page.getByRole('button', { name: 'Salvar', exact: true }).click();
  await page.getByRole('button', { name: 'Salvar e Enviar' }).click();
  await expect(page.getByText('Pedido criado com sucesso!')).toBeVisible();
  // The walk has no tap to spare: 2 open the order and the search, 19 write the lines (5 products,
  // 9 digits, 5 confirmations), 1 goes back to the line, 3 give the discount and 2 save and send.
  // That makes 27.
  expect((await taps()) - before).toBeLessThanOrEqual(27);
});

test('Enter in the product search takes a product only when there is no doubt', async ({ page }) => {
  await signIn(page, 'vendedor@exemplo.com.br');
  await openOrderFor(page, '2081');
  await page.getByRole('button', { name: /^Pesquisar produto/ }).click();
  const search = page.getByRole('textbox', { name: 'Pesquisar produto' });
  // No product matches, so Enter has nothing to take and the search stays as it is.
  await search.fill('9999');
  await search.press('Enter');
  await expect(page.getByText('Nenhum produto encontrado')).toBeVisible();
  await search.fill('Arroz');
  await search.press('Enter');
  const first = page.getByRole('list', { name: 'Produtos' }).getByRole('button', { name: /Arroz/ }).first();
  // With a name that leaves a choice, the first Enter only moves to the first match; the second
  // one takes it and asks for the quantity.
  await expect(first).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(page.getByRole('dialog', { name: /^Quantidade — Arroz/ })).toBeVisible();
});

test('the reason that holds an order back opens what mends it', async ({ page }) => {
  // Nobody has sold yet: there is no branch to propose.
  await page.route(/rest\/v1\/pedidos\?select=cliente_id%2C\+?filial_id/, (route) =>
    route.fulfill({ json: [] }),
  );
  // The empty answer is set up before the sign-in, so that it also meets a query sent right after
  // it.
  await signIn(page, 'vendedor@exemplo.com.br');
  await page.goto('/pedidos');
  await page.getByRole('button', { name: 'Novo Pedido' }).first().click();
  // Only the customer is chosen. openOrderFor would choose the branch as well and take away the
  // reason this walk needs.
  await choose(page, 'Cliente', '2081');
  await showTab(page, 'Itens');
  await page.getByRole('button', { name: 'Falta: Filial' }).click();
  await page.getByRole('option').first().click();
  // With the branch mended, the next reason takes its place and leads to the search, ready for
  // typing.
  await page.getByRole('button', { name: 'Adicione produtos ao pedido' }).click();
  await expect(page.getByRole('textbox', { name: 'Pesquisar produto' })).toBeFocused();
});

test.describe('at a desk', () => {
  // Without touch and on a wide screen, the quantity is a text field to type in, not a button that
  // opens the keypad.
  test.use({ viewport: { width: 1440, height: 900 }, hasTouch: false, isMobile: false });

  test('an order is written without touching the mouse', async ({ page }) => {
    await signIn(page, 'vendedor@exemplo.com.br');
    await page.goto('/pedidos');
    // Pressing a key on a locator focuses it first, so no click is needed to begin.
    await page.getByRole('button', { name: 'Novo Pedido' }).first().press('Enter');
    const customer = page.getByRole('combobox', { name: 'Cliente', exact: true });
    await expect(customer).toBeFocused();
    await page.keyboard.press('Enter');
    // The keys go one by one, as a hand would type them, into the field that choosing opened.
    await page.getByRole('combobox', { name: 'Buscar em Cliente' }).pressSequentially('2081');
    await page.keyboard.press('Enter');
    // The focus has to come back here, because the next keys count their way from this field.
    await expect(customer).toBeFocused();
    // One step back from the customer lie the tabs; the arrow moves to the next tab, and Tab then
    // goes on into its content.
    await page.keyboard.press('Shift+Tab');
    await page.keyboard.press('ArrowRight');
    await expect(page.getByRole('tab', { name: 'Itens (0)' })).toBeFocused();
    await page.keyboard.press('Tab');

    for (const [code, quantity] of [
      ['1061', '10'],
      ['1062', '24'],
    ] as const) {
      // In the second round this also proves that Enter in the quantity brought the focus back to
      // the search.
      await expect(page.getByRole('button', { name: /^Pesquisar produto/ })).toBeFocused();
      await page.keyboard.press('Enter');
      await page.getByRole('textbox', { name: 'Pesquisar produto' }).pressSequentially(code);
      // A full code leaves a single match, so one Enter takes the product.
      await page.keyboard.press('Enter');
      const field = page.getByRole('group').filter({ hasText: code }).getByRole('textbox', { name: 'Qtd' });
      await expect(field).toBeFocused();
      await page.keyboard.type(quantity);
      await page.keyboard.press('Enter');
      // The typed number must replace what stood there: a 1 left in front would make 110 out of
      // 10.
      await expect(field).toHaveValue(quantity);
    }

    // A letter in the price gives nothing away.
    await page.getByRole('textbox', { name: 'Preço' }).first().press('x');
    await page.keyboard.press('Tab');
    await expect(page.getByRole('textbox', { name: /^Desc/ }).first()).toHaveValue('0,00');

    const save = page.getByRole('button', { name: 'Salvar Pedido' });
    await save.press('Enter');
    await expect(page.getByRole('button', { name: 'Salvar e Enviar' })).toBeFocused();
    // Leaves the question without an answer, so this order is never sent. The focus must return to
    // the button that opened it.
    await page.keyboard.press('Escape');
    await expect(save).toBeFocused();
  });
});

test('a copied order costs the same and is an order of its own', async ({ page }) => {
  const card = await takePlainOrder(page, '2061');
  // The price on the card of the first order is what the copy must cost before it is saved.
  const value = await card.getByText(/^R\$/).first().textContent();
  await card.getByRole('button', { name: /^2061/ }).click();
  await page.getByRole('button', { name: 'Replicar pedido' }).click();
  await page.getByRole('button', { name: 'Replicar', exact: true }).click();
  // The two lines are those of takePlainOrder, 1060 and 1066.
  await expect(page.getByText('Pedido replicado com 2 item(ns) — revise e salve')).toBeVisible();
  await expect(total(page)).toContainText(value!);
  // Counted before the copy is saved. One more afterwards shows that the original stayed and that
  // the copy did not replace it.
  const orders = await page.getByRole('article').filter({ hasText: '2061' }).count();
  await sendAndFind(page, '2061');
  await expect(page.getByRole('article').filter({ hasText: '2061' })).toHaveCount(orders + 1);
});

test('a combo, a campaign gift, a volume discount and a bonus find their way into one order', async ({
  page,
}) => {
  await signIn(page, 'vendedor@exemplo.com.br');
  await openOrderFor(page, '2005');
  const beer = await addProduct(page, '1263', '48');
  // Nobody types this discount: it has to come from the 48 units alone.
  await expect(beer.getByRole('button', { name: 'Desc % 4,00' })).toBeVisible();
  await addProduct(page, '1137', '40');
  const gift = page.getByRole('listitem').filter({ has: page.getByLabel('Campanha #1') });
  // The gift is a line that the campaign adds by itself for the 40 units of 1137.
  await expect(gift).toContainText('2 UN');

  await showTab(page, 'Combos');
  await page.getByRole('button', { name: 'Adicionar Combo' }).click();
  // The path climbs to the nearest block that has an "Adicionar" button, so the press stays with
  // this kit and not with another combo. It is pressed twice to check that a hasty hand adds it
  // once.
  await page
    .getByText('Kit Churrasco')
    .locator('xpath=ancestor::div[.//button[.="Adicionar"]][1]')
    .getByRole('button', { name: 'Adicionar' })
    .dblclick();
  await expect(page.getByText('Economia em combos')).toBeVisible();
  // The second press meets a dialog that is closing.
  await expect(page.getByText(/já está no pedido/)).toHaveCount(0);
  await page.getByRole('button', { name: /^Cervejas: compre e ganhe/ }).click();
  await page
    .getByRole('textbox', { name: /^Quantidade de Cerveja/ })
    .first()
    .fill('2');
  await page.getByRole('button', { name: 'Aplicar bonificação' }).click();
  await expect(page.getByText('Cervejas: compre e ganhe aplicado!')).toBeVisible();
  await sendAndFind(page, '2005');
});

test('a low price needs approval, and the FLEX budget stops an order that it cannot carry', async ({
  page,
}) => {
  await signIn(page, 'vendedor@exemplo.com.br');
  await openOrderFor(page, '2037');
  const rice = await addProduct(page, '1066', '60');
  await rice.getByRole('button', { name: /^Desc %/ }).click();
  // With 11 percent off, the form offers "Aprovar" and sends the order on to the coordinator.
  await typeOnKeypad(page, '11');
  await page.getByRole('button', { name: 'Aprovar', exact: true }).click();
  await page.getByRole('button', { name: 'Enviar para Aprovação' }).click();
  await expect(page.getByText(/^Pedido enviado para aprovação do coordenador/)).toBeVisible();

  await openOrderFor(page, '2037');
  // 9000 units with 10 percent off give away the price of 900 units, more than the balance
  // carries. Sending is closed then, but a draft can still be kept.
  const more = await addProduct(page, '1060', '9000');
  await more.getByRole('button', { name: /^Desc %/ }).click();
  await typeOnKeypad(page, '10');
  await expect(page.getByRole('button', { name: /Saldo FLEX insuficiente/ })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Salvar', exact: true })).toBeDisabled();
  await page.getByRole('button', { name: 'Rascunho' }).click();
  await expect(page.getByText('Rascunho salvo com sucesso!')).toBeVisible();

  // Asked to go while it can't, it waits to be asked again once it can.
  const card = page.getByRole('article').filter({ hasText: '2037' }).filter({ hasText: 'Rascunho' });
  // The customer has two orders by now, and the word "Rascunho" tells the draft from the one
  // waiting for approval.
  await card.getByRole('button').first().click();
  await page.getByRole('button', { name: 'Editar pedido' }).click();
  await page.getByRole('button', { name: 'Salvar rascunho' }).click();
  await page.getByRole('button', { name: 'Desativar rascunho e enviar' }).click();
  await showTab(page, 'Itens');
  await page.getByRole('list', { name: 'Itens do pedido' }).getByRole('button').first().click();
  await page.getByRole('button', { name: 'Qtd 9000' }).click();
  // The discount stays at 10 percent, but on 90 units it gives away the price of 9 and not of 900,
  // so the order can be saved.
  await typeOnKeypad(page, '90');
  await page.getByRole('button', { name: 'Salvar', exact: true }).click();
  await page.getByRole('button', { name: 'Confirmar' }).click();
  await expect(page.getByText('Pedido atualizado com sucesso!')).toBeVisible();
});

test('an order goes on without a network and through a restart, and is sent when the signal is back', async ({
  page,
  context,
}) => {
  await signIn(page, 'vendedor@exemplo.com.br');
  // Must come before the signal goes, since one product is added without it and has to be found on
  // the device.
  await waitForCatalog(page);
  await openOrderFor(page, '2289');
  // The time in the note makes it unique, so the card can be found among other orders of the same
  // customer.
  const note = `Entregar pela manhã ${Date.now()}`;
  await showTab(page, 'Capa');
  await page.getByLabel('Observações').fill(note);
  await showTab(page, 'Itens');
  await addProduct(page, '1061', '24');

  await context.setOffline(true);
  await expect(page.getByText(/^Modo offline/)).toBeVisible();
  await addProduct(page, '1062', '10');
  // Loading the page again throws away what was only in memory; the order has to come back from
  // the device.
  await page.reload();
  await page.getByRole('button', { name: 'Novo Pedido' }).first().click();
  await page.getByRole('button', { name: 'Continuar pedido' }).click();
  // One line was written with a signal and one without, and both must have outlived the restart.
  await expect(page.getByRole('list', { name: 'Itens do pedido' }).getByRole('listitem')).toHaveCount(2);
  const value = await total(page).locator('b').textContent();
  await page.getByRole('button', { name: 'Salvar', exact: true }).click();
  await page.getByRole('button', { name: 'Salvar e Enviar' }).click();
  await expect(page.getByText('Pedido salvo localmente')).toBeVisible();

  // Whoever signed out now would not get in again before the signal is back.
  await page.getByRole('button', { name: /^Menu de/ }).click();
  await page.getByRole('button', { name: 'Sair', exact: true }).click();
  const question = page.getByRole('dialog', { name: 'Sair sem conexão?' });
  // The walk stays signed in, so the waiting order can still go out under the same session.
  await question.getByRole('button', { name: 'Cancelar' }).click();

  await context.setOffline(false);
  const card = page.getByRole('article').filter({ hasText: note });
  // Nothing is pressed after the signal returns: the app has to send the order by itself, and this
  // is the time it gets.
  await expect(card).toContainText(value!, { timeout: 45_000 });
  // Exactly one card, so a repeated sending would show here.
  await expect(card).toHaveCount(1);
});

test('an order that arrived while the app was being closed is not offered as unsaved', async ({
  page,
  context,
}) => {
  await signIn(page, 'vendedor@exemplo.com.br');
  await openOrderFor(page, '2097');
  await addProduct(page, '1263', '48');
  const arrived = new Promise<void>((done) =>
    context.route('**/rpc/create_pedido_com_itens', async (route) => {
      // The backend has the order once this returns, but the page gets neither an answer nor an
      // error, as if it were closed in between.
      await route.fetch();
      done();
    }),
  );
  await page.getByRole('button', { name: 'Salvar', exact: true }).click();
  await page.getByRole('button', { name: 'Salvar e Enviar' }).click();
  // Closing earlier could stop the request on its way, and then there would be no saved order to
  // recognise.
  await arrived;
  await page.close();

  // The new page shares its storage with the closed one, so it finds whatever the form left
  // behind.
  const nextStart = await context.newPage();
  await nextStart.goto('/pedidos');
  await nextStart.getByRole('button', { name: 'Novo Pedido' }).first().click();
  await expect(nextStart.getByText('O último pedido foi salvo')).toBeVisible();
  // Offering it again would invite the salesperson to send the same order twice.
  await expect(nextStart.getByRole('button', { name: 'Continuar pedido' })).toHaveCount(0);
});
