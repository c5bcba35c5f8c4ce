/*
 * Follows an order from the salesperson's phone to the leader's desk and on to the ERP, with each
 * person in a browser context of their own. The note identifies the order until it has a number;
 * from then on the number finds it on the other desks. The phone stays open throughout, because
 * several checks are about changes that reach it without a reload. Two shorter tests cover the
 * ERP's token and the closed approval queue.
 */
import { type Browser, expect, type Page } from '@playwright/test';
import { adjustWrittenLine } from './orderForm';
import { waitForCatalog } from './ready';
import { signIn } from './signIn';
import { test } from './test';

/** A desk in the office, signed in beside the salesperson's phone. */
async function openOffice(browser: Browser, email: string): Promise<Page> {
  // A context has its own cookies and storage, so the office and the phone stay signed in as
  // different people at once.
  const context = await browser.newContext({ viewport: { width: 1440, height: 900 }, isMobile: false });
  const page = await context.newPage();
  await signIn(page, email);
  return page;
}

/**
 * Takes whatever comes first, so the test needs at least one option but no particular name.
 */
const firstOption = async (page: Page, field: string) => {
  await page.getByRole('combobox', { name: field }).click();
  await page.getByRole('option').first().click();
};

async function typeOnKeypad(page: Page, keys: string) {
  // The keypad is told from other dialogs by its confirm button. Names are matched exactly, as "1"
  // would otherwise also fit a longer name that contains it. For "20" it presses 2, then 0, then
  // confirms.
  const keypad = page.getByRole('dialog').filter({ has: page.getByRole('button', { name: 'Confirmar' }) });
  for (const key of keys) await keypad.getByRole('button', { name: key, exact: true }).click();
  await keypad.getByRole('button', { name: 'Confirmar' }).click();
}

/** Twenty boxes with a discount that the customer's state allows, but not the company without approval. */
async function takeCheapOrder(page: Page, note: string) {
  await page.getByRole('button', { name: 'Novo Pedido' }).click();
  await firstOption(page, 'Cliente');
  await firstOption(page, 'Filial');
  // The note is the one thing the test can recognise on the card later, since an order taken
  // offline has no number that the test knows.
  await page.getByLabel('Observações').fill(note);
  await page.getByRole('button', { name: /^Itens/ }).click();
  await page.getByRole('button', { name: /^Pesquisar produto/ }).click();
  await page.getByRole('list', { name: 'Produtos' }).getByRole('button', { name: /R\$/ }).first().click();
  await typeOnKeypad(page, '20');
  await adjustWrittenLine(page);
  await page.getByText(/^CX/).click();
  await page.getByRole('button', { name: /^Desc %/ }).click();
  await typeOnKeypad(page, '11');
  await page.getByRole('button', { name: 'Aprovar', exact: true }).click();
  await page.getByRole('button', { name: 'Enviar para Aprovação' }).click();
}

test('an order goes its whole road: without signal, approved live, as a document, to the ERP, with a ticket', async ({
  page: phone,
  browser,
}) => {
  test.setTimeout(120_000);
  // The time sets this order apart from those that earlier runs left behind.
  const note = `Portão lateral ${Date.now()}`;
  await signIn(phone, 'rafael@exemplo.com.br');
  // The order is taken without signal, so the products have to be on the phone before the
  // connection goes.
  await waitForCatalog(phone);
  await phone.getByRole('link', { name: 'Pedidos' }).first().click();
  await expect(phone.getByRole('heading', { name: 'Vendas de Hoje' })).toBeVisible();

  await phone.context().setOffline(true);
  await takeCheapOrder(phone, note);
  // The counter shows that the order waits on the device; without this check, one sent straight
  // away would pass for one taken offline.
  await expect(phone.getByRole('button', { name: /^Pedidos pendentes de envio 1/ })).toBeVisible();
  await phone.context().setOffline(false);
  const card = phone.getByRole('article').filter({ hasText: note });
  // Nobody presses send: the app has to notice the signal by itself, hence the long wait.
  await expect(card).toContainText('Aguardando', { timeout: 45_000 });
  await expect(phone.getByText('Pedidos pendentes de envio')).toBeHidden();
  // Cuts the bare number out of the card's text. The desks, the file name and the ticket all use
  // it from here on.
  const number = (await card.getByText(/^PED-\d+/).textContent())!.match(/PED-\d+/)![0];

  await card.getByRole('button').first().click();
  const detail = phone.getByRole('dialog', { name: 'Detalhes do Pedido' });
  // The dialog stays open on purpose while the leader decides, so the same one can show the
  // decision arriving.
  await expect(detail).toContainText('cabe a um líder ou administrador');

  const leader = await openOffice(browser, 'lider@exemplo.com.br');
  await leader.goto('/aprovacao-pedidos');
  await leader.getByRole('button', { name: number }).click();
  await expect(leader.getByText('Itens com Preço Flexionado')).toBeVisible();
  await leader.getByRole('button', { name: 'Aprovar' }).click();
  await leader.getByLabel('Justificativa (opcional)').fill('Cliente antigo');
  await leader.getByRole('button', { name: 'Confirmar Aprovação' }).click();
  await expect(leader.getByText('Pedido aprovado com sucesso!')).toBeVisible();
  await expect(leader.getByRole('button', { name: number })).toBeHidden();
  await expect(leader.getByRole('button', { name: 'Aprovar' })).toBeHidden();

  // Nobody touches the phone: the decision arrives by itself.
  await expect(detail).toContainText('Motivo: Cliente antigo', { timeout: 20_000 });
  await expect(detail.getByRole('button', { name: 'Aprovado' })).toBeVisible();
  await phone.keyboard.press('Escape');

  // The wait for the download is set up before the click that causes it, as the event isn't kept
  // for late listeners.
  const download = phone.waitForEvent('download');
  await card.getByRole('button', { name: 'Baixar PDF' }).click();
  expect((await download).suggestedFilename()).toBe(`pedido-${number}.pdf`);
  await card.getByRole('button', { name: 'Compartilhar via WhatsApp' }).click();
  const sharing = phone.getByRole('dialog', { name: 'Compartilhar via WhatsApp' });
  const message = await sharing.getByLabel('Mensagem').inputValue();
  expect(message).toContain(`*Pedido ${number}*`);
  // Follows the first link in the message, as the customer would. A PDF file begins with the five
  // bytes "%PDF-", so an error page behind the link fails here even if it answers normally.
  const document = await phone.request.get(message.match(/https?:\S+/)![0]);
  expect((await document.body()).subarray(0, 5).toString()).toBe('%PDF-');
  await sharing.getByRole('button', { name: 'Cancelar' }).click();

  await card.getByRole('button', { name: 'Abrir chamado operacional' }).click();
  await phone.getByLabel('Título').fill(`Entrega de ${number}`);
  await phone.getByRole('button', { name: 'Classificar com IA' }).click();
  // The sector appears once the classification has come back; opening the ticket earlier would
  // send it without that result.
  await expect(phone.getByRole('button', { name: /Setor destino.*Logística/ })).toBeVisible();
  await phone.getByRole('button', { name: 'Abrir chamado', exact: true }).click();
  await expect(phone.getByText('Chamado aberto com sucesso')).toBeVisible();

  const admin = await openOffice(browser, 'admin@exemplo.com.br');
  await admin.goto('/exportacao-erp');
  // The order is picked by its number, and the (1) on the button confirms that no other is sent
  // along.
  await admin.getByRole('checkbox', { name: `Selecionar pedido ${number}` }).check();
  await admin.getByRole('button', { name: 'Enviar ao ERP (1)' }).click();
  await expect(admin.getByText('Envio concluído: 1 ok / 0 erro')).toBeVisible();
  // The card on the phone is still the one found by its note; its new state has to arrive there
  // without a reload.
  await expect(card).toContainText('Enviado ERP', { timeout: 20_000 });

  await admin.goto('/operacoes');
  // The title given on the phone carries the order's number, which leads the administrator to this
  // ticket and not to one of an earlier run.
  await admin.getByRole('button', { name: `Entrega de ${number}` }).click();
  await admin.getByPlaceholder(/^Escreva uma mensagem/).fill('Sai amanhã cedo.');
  await admin.getByRole('button', { name: 'Enviar', exact: true }).click();
  await expect(admin.getByRole('list', { name: 'Histórico do chamado' })).toContainText('Sai amanhã cedo.');
});

test("the ERP's token is saved, and removed again", async ({ page }) => {
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/exportacao-erp?aba=agendamento');
  const field = page.getByLabel('Token de Autenticação');
  for (const token of ['segredo', '']) {
    await field.fill(token);
    await page.getByRole('button', { name: 'Salvar' }).click();
    await expect(page.getByText('Configuração de agendamento salva')).toBeVisible();
    // The button is free again once saving is over, so the reload doesn't cut it short.
    await expect(page.getByRole('button', { name: 'Salvar' })).toBeEnabled();
    // After a reload the field shows what was stored, not what was typed. It also clears the
    // success message, so the second round can't take the first one's for its own.
    await page.reload();
    await expect(field).toHaveValue(token);
  }
});

test('a salesperson finds no approval queue', async ({ page }) => {
  await signIn(page, 'fernanda@exemplo.com.br');
  // The address is opened directly, so the page itself has to refuse; a link missing from the menu
  // wouldn't be enough.
  await page.goto('/aprovacao-pedidos');
  await expect(page.getByRole('heading', { name: 'Acesso Negado' })).toBeVisible();
});
