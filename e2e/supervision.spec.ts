/*
 * Covers two jobs of a supervisor, each from entry to exported document. An expense is entered
 * with its receipt, survives a failed upload, is approved and ends up in a PDF report. An
 * appointment is created, its questionnaire is answered in two sittings and signed, and the
 * answers are read back from the downloaded workbook. Both tests put the current time into a text
 * of their own, by which they find their record again among others.
 */
import { readFileSync } from 'node:fs';
import { read, utils } from '@e965/xlsx';
import { expect } from '@playwright/test';
import { signIn } from './signIn';
import { test } from './test';

const photo = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAoAAAAKCAIAAAACUFjqAAAAEklEQVR4nGNQmJCABzGMSmNDAEC2akF23fOaAAAAAElFTkSuQmCC',
  'base64',
);

test('an expense goes from the photographed receipt to the reimbursement, and a lost upload makes no second one', async ({
  page,
}) => {
  const supplier = `Posto ${Date.now()}`;
  await signIn(page, 'lider@exemplo.com.br');
  await page.goto('/lideranca/despesas/nova');
  await page.getByRole('radio', { name: 'Combustível' }).click();
  await page.getByRole('button', { name: /Toque para editar/ }).click();
  // The keypad fills the amount from the cents upwards, so the digits 1 2 3 4 5 become R$ 123,45,
  // which the expense page shows later.
  for (const digit of '12345') await page.getByRole('button', { name: digit, exact: true }).click();
  await page.getByRole('button', { name: 'Confirmar' }).click();
  await page.getByRole('radio', { name: 'PIX' }).click();
  await page.getByLabel('Fornecedor (opcional)').fill(supplier);
  const save = page.getByRole('button', { name: 'Criar Despesa' });
  // Every other entry is made by now, so the missing receipt is what still holds the button back.
  await expect(save).toBeDisabled();
  await page
    .getByLabel('Fotografar comprovante')
    .setInputFiles({ name: 'nota fiscal.png', mimeType: 'image/png', buffer: photo });

  // Just the file upload is cut off; other requests pass. The expense itself can thus be stored
  // while its receipt fails, which is the case where a second press of the button could create a
  // duplicate.
  await page.route('**/storage/v1/object/supervisor-files/**', (route) => route.abort());
  await save.click();
  await expect(page.getByText(/^Erro ao anexar comprovante/)).toBeVisible();
  await page.unroute('**/storage/v1/object/supervisor-files/**');
  await save.click();

  const card = page.getByRole('link', { name: new RegExp(supplier) });
  // The supplier's name is unique to this run, so a count of 1 proves that the retry went on with
  // the first expense.
  await expect(card).toHaveCount(1);
  await card.click();
  await expect(page.getByText('R$ 123,45').first()).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Comprovantes (1)' })).toBeVisible();
  await expect(page.getByText('Documento fiscal válido, sem itens proibidos.')).toBeVisible();
  await page.getByRole('button', { name: 'Enviar para Aprovação' }).click();
  await page.getByRole('button', { name: 'Aprovar' }).click();
  await expect(page.getByText('Despesa aprovada')).toBeVisible();

  await page.goto('/lideranca/despesas');
  await page.getByRole('button', { name: 'Gerar Relatório' }).click();
  const today = new Date().toLocaleDateString('pt-BR');
  await page.getByLabel('Data Inicial').fill(today);
  await page.getByLabel('Data Final').fill(today);
  // Leaving the field commits the typed date before the count of expenses is read.
  await page.getByLabel('Data Final').press('Tab');
  await expect(page.getByText('Despesas encontradas: 1')).toBeVisible();
  // The wait is started before the click and awaited after it; started later, it could miss a
  // download that begins at once.
  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Gerar PDF' }).click();
  expect((await download).suggestedFilename()).toMatch(/^relatorio_despesas_.*\.pdf$/);
  await page.getByRole('button', { name: 'Histórico de Relatórios' }).click();
  await expect(page.getByRole('dialog').getByText('1 despesa')).toBeVisible();
});

test('an appointment goes from the agenda over its questionnaire and signature to the workbook', async ({
  page,
}) => {
  const agreed = `Combinado ${Date.now()}`;
  // The Swedish locale writes a date as year-month-day, such as 2024-03-09, which suits the
  // address. It uses the local day, where toISOString would give the UTC day and could be one off
  // near midnight.
  const today = new Date().toLocaleDateString('sv-SE');
  await signIn(page, 'lider@exemplo.com.br');
  await page.goto(`/lideranca/agenda/${today}`);
  await page.getByRole('button', { name: 'Novo', exact: true }).click();
  const dialog = page.getByRole('dialog', { name: 'Novo Compromisso' });
  await dialog.getByRole('button', { name: /Tipo de Compromisso/ }).click();
  await page.getByRole('option', { name: 'Acompanhamento de Vendedor' }).click();
  await dialog.getByRole('button', { name: 'Criar' }).click();
  // The first attempt leaves out the salesperson on purpose: the dialog must refuse it and stay
  // open for the rest of the entries.
  await expect(page.getByText('Este tipo de compromisso requer um vendedor')).toBeVisible();
  await dialog
    .getByRole('button', { name: /Vendedor/ })
    .last()
    .click();
  await page.getByRole('option', { name: /Fernanda Lima/ }).click();
  await dialog.getByLabel('Hora Início').fill('05:10');
  await dialog.getByLabel('Observações').fill(agreed);
  await dialog.getByRole('button', { name: 'Criar' }).click();

  // The locator is looked up anew at each use, so it still finds the card after the trips to the
  // questionnaire and back.
  const appointment = page.getByRole('article').filter({ hasText: agreed });
  await appointment.getByRole('button', { name: 'Iniciar' }).click();
  await appointment.getByRole('link', { name: 'Responder Questionário' }).click();
  const conclude = page.getByRole('button', { name: 'Concluir', exact: true });
  await expect(page.getByText('5 pergunta(s) obrigatória(s) ainda não respondida(s)')).toBeVisible();
  await expect(conclude).toBeDisabled();
  await page.getByRole('switch', { name: 'Saiu com a rota do dia planejada?' }).press('Space');
  // End moves the slider to its maximum, which the full score of 40/40 in the report depends on.
  await page.getByRole('slider', { name: 'Domínio das ofertas do mês' }).press('End');
  const notes = page.getByRole('textbox', { name: 'Observações de Conclusão' });
  await notes.fill('Voltar com a tabela nova');
  // Away and back again: nothing that was answered is lost.
  await page.goBack();
  // Going back with unsaved answers brings up a question instead of leaving; staying keeps them,
  // and the draft is then saved.
  await page.getByRole('button', { name: 'Continuar editando' }).click();
  await page.getByRole('button', { name: 'Salvar Rascunho' }).click();
  await expect(page.getByText('Respostas salvas!')).toBeVisible();

  await appointment.getByRole('link', { name: 'Responder Questionário' }).click();
  // Five required answers less the switch and the slider leave three. The notes do not count among
  // them.
  await expect(page.getByText('3 pergunta(s) obrigatória(s) ainda não respondida(s)')).toBeVisible();
  await expect(notes).toHaveValue('Voltar com a tabela nova');
  await page.getByRole('switch', { name: /Conferiu o estoque/ }).press('Space');
  await page.getByRole('button', { name: 'Exposição na gôndola' }).click();
  await page.getByRole('option', { name: 'Ótima' }).click();
  await page.getByRole('textbox', { name: 'Combinado com o vendedor' }).fill(agreed);
  const pad = page.getByRole('img', { name: /área para assinar/ });
  // With the last answer the page grows shorter, and may still be moving: the pen waits until it rests.
  await pad.hover({ position: { x: 30, y: 40 } });
  await page.mouse.down();
  // Hovering with the button held down draws the stroke, from (30, 40) to (150, 90) within the
  // pad. Without the movement between down and up there would be no line to save.
  await pad.hover({ position: { x: 150, y: 90 } });
  await page.mouse.up();
  await page.getByRole('button', { name: 'Salvar', exact: true }).click();
  await expect(page.getByText('✓ Assinatura registrada')).toBeVisible();
  await conclude.click();
  await expect(page.getByText('Atendimento concluído com sucesso!')).toBeVisible();
  // The app leads back to the agenda, and would break off what is opened meanwhile.
  await expect(appointment).toContainText('Concluída');

  await page.goto('/lideranca/relatorio-questionarios');
  // Earlier runs may have left the same result for this salesperson, hence the first match.
  await page
    .getByRole('button', { name: /Fernanda Lima.*40\/40 \(100%\).*Excelente/ })
    .first()
    .click();
  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Excel', exact: true }).click();
  // The path is handed over once the download has finished, so the workbook is read whole.
  const book = read(readFileSync(await (await download).path()));
  const answers = utils.sheet_to_json<{ Resposta: string }>(book.Sheets['Respostas Detalhadas']!);
  // The text was typed as an answer in the questionnaire, so its presence in this column shows
  // that this run's answers reached the export.
  expect(answers.map(({ Resposta }) => Resposta)).toContain(agreed);
});
