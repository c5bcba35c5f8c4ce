/*
 * Walks the CRM from leads to messages. In the first walk three proposed customers are saved as
 * leads, a campaign goes to two recipients, and two of the three leads become deals after the
 * third is deleted. The codes collected in found tie the start of that walk to its end. The second
 * walk writes an e-mail from a template and follows it to the list of sent ones.
 */
import { expect } from '@playwright/test';
import { signIn } from './signIn';
import { test } from './test';

test('customers who stopped buying become leads, read a campaign and turn into deals', async ({ page }) => {
  // Five screens in a row: half a minute on a busy machine.
  test.slow();
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/crm/leads');
  await page.getByRole('button', { name: 'Gerar Leads' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Gerar Leads' }).click();
  const proposed = page.getByRole('dialog', { name: 'Leads Gerados' });
  // The proposals are cleared first, so that exactly the three ticked below are saved and the
  // button can be found by its number.
  await proposed.getByLabel('Selecionar todos').uncheck();
  const found: string[] = [];
  // Row 0 is the header, so the places start at 1.
  for (const place of [1, 2, 3]) {
    const row = proposed.getByRole('row').nth(place);
    await row.getByRole('checkbox').check();
    // The first four digits in a row are taken as the customer's code, which finds the same
    // customer in the list of leads later.
    found.push((await row.textContent())!.match(/\d{4}/)![0]);
  }
  await proposed.getByRole('button', { name: 'Salvar 3 Leads' }).click();
  await expect(page.getByText('3 leads salvos com sucesso!')).toBeVisible();

  await page.goto('/crm/campaigns');
  await page.getByRole('button', { name: 'Enviar Campanha' }).click();
  const campaign = page.getByRole('dialog', { name: 'Enviar Campanha' });
  await campaign.getByLabel('Nome da Campanha').fill('Volte a comprar');
  await campaign.getByRole('button', { name: /^Template/ }).click();
  await page.getByRole('option', { name: 'Reposição de estoque' }).click();
  await campaign.getByRole('checkbox').first().check();
  await expect(campaign.getByText('{{lead.cliente_cidade}}: ')).toBeVisible();
  await campaign.getByText('Leads', { exact: true }).first().click();
  // Here the places start at 0, as these are the checkboxes themselves and no rows with a header.
  // Two ticks must give a button for 2 recipients.
  for (const place of [0, 1]) await campaign.getByRole('checkbox').nth(place).check();
  await campaign.getByRole('button', { name: 'Enviar para 2 destinatários' }).click();
  const sent = page.getByRole('row').filter({ hasText: 'Volte a comprar' });
  await expect(sent.getByText('Concluído')).toBeVisible();

  await page.goto('/crm/leads');
  // Of the customers just found: the others may belong to somebody whose talk another walk opens.
  const leads = found.map((code) =>
    page
      .getByRole('row')
      .filter({ hasText: `${code} •` })
      // On some days the sample has a lead of the same customer, too, which may be over.
      .filter({ has: page.getByText('Novo', { exact: true }) })
      .first(),
  );
  await leads[0]!.click();
  const comment = page.getByPlaceholder('Adicionar comentário...');
  await comment.fill('Ligar à tarde');
  // The comment isn't saved yet, so leaving for a new deal must bring up a question first. Going
  // on with the editing has to keep the text.
  await page.getByRole('button', { name: 'Criar Oportunidade' }).click();
  await page.getByRole('button', { name: 'Continuar editando' }).click();
  await expect(comment).toHaveValue('Ligar à tarde');
  await page.getByRole('button', { name: 'Salvar Alterações' }).click();
  // Waits until the lead's form is gone, since the checkboxes of the list are used next.
  await expect(comment).toHaveCount(0);
  for (const lead of leads) await lead.getByRole('checkbox').check();
  // The third lead is deleted while it is ticked. It has to drop out of the selection as well, or
  // the button would speak of 3 deals and not of 2.
  await leads[2]!.getByRole('button', { name: /^Ações de/ }).click();
  await page.getByRole('menuitem', { name: 'Excluir' }).click();
  await page.getByRole('button', { name: 'Criar 2 Oportunidades' }).click();
  await expect(page.getByText('2 oportunidades criadas com sucesso!')).toBeVisible();
  await page.goto('/crm/pipeline');
  await expect(page.getByText(/Lead Automático/).first()).toBeVisible();
});

test('an e-mail is written from a template, and leaves with the contact’s names', async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/crm/emails');
  await page.getByRole('button', { name: 'Compor E-mail' }).click();
  const email = page.getByRole('dialog', { name: 'Compor E-mail' });
  await email.getByRole('button', { name: /^Template/ }).click();
  await page.getByRole('option', { name: 'Retomada de contato' }).click();
  // The template is chosen before the contact, so its placeholders have nothing to be filled from
  // yet and the form must say so.
  await expect(email.getByText('Faltam dados')).toBeVisible();
  await email.getByRole('button', { name: /^Contato/ }).click();
  await page.getByRole('option', { name: 'Beatriz Moura' }).click();
  await expect(email.getByText('Olá, Beatriz Moura!')).toBeVisible();
  await email.getByRole('button', { name: 'Enviar E-mail' }).click();
  await expect(page.getByText('E-mail enviado com sucesso!')).toBeVisible();
  // The subject in the list holds the contact's name, so the placeholders were filled in what was
  // sent and not just in the preview.
  const sent = page.getByRole('row').filter({ hasText: 'Beatriz Moura, vamos repor o estoque?' });
  await expect(sent.getByText('Enviado')).toBeVisible();
});
