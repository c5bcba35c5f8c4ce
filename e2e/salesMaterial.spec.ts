/*
 * Downloads the presentation and a proposal without signing in, and looks into the first file. The
 * listener is in place before the first press, so the list at the end shows that each double click
 * gave a single file.
 */
import { readFile } from 'node:fs/promises';
import { expect } from '@playwright/test';
import { test } from './test';

test('somebody without a login takes the presentation and a proposal along, one file for each double tap', async ({
  page,
}) => {
  const files: string[] = [];
  page.on('download', (file) => files.push(file.suggestedFilename()));
  await page.goto('/demo');
  await page.route('**/apresentacao/bi.png', (route) => route.abort());
  // The wait has to start together with the press, as a download that began earlier would be
  // missed.
  const [pdf] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('button', { name: 'Baixar PDF' }).dblclick(),
  ]);
  await expect(page.getByText('1 imagem não pôde ser carregada')).toBeVisible();
  // 'latin1' turns each byte into one character, so binary parts don't disturb the search. The
  // `\b` leaves out '/Type /Pages', which marks the page tree and not a page. The image that was
  // cut off must not cost a page.
  const pages = (await readFile(await pdf.path(), 'latin1')).match(/\/Type \/Page\b/g);
  expect(pages).toHaveLength(20);

  await page.goto('/proposta-comercial');
  await page.getByLabel('Nome do cliente').fill('Distribuidora ABC Ltda');
  await page.getByRole('button', { name: 'Gerar Proposta DOCX' }).dblclick();
  await expect(page.getByText('Proposta gerada com sucesso!')).toBeVisible();
  expect(files).toEqual([
    'Korvalo_Apresentacao_Comercial.pdf',
    expect.stringMatching(/^Proposta_Comercial_Distribuidora_ABC_Ltda_\d{4}-\d\d-\d\d\.docx$/),
  ]);
});
