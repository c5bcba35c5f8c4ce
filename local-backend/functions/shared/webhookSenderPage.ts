/** Posts records to a webhook from the browser, as an outside system would from its server. */
export const webhookSenderPage = `<!doctype html>
<html lang="pt-BR"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>Sistema externo</title>
<style>
  body { max-width: 640px; margin: auto; padding: 16px; font: 16px system-ui, sans-serif; color: #222 }
  form { display: grid; gap: 12px }
  label { display: grid; gap: 4px }
  input, textarea, button { font: inherit; padding: 8px; border: 1px solid #999; border-radius: 8px; background: #fff }
  textarea, output { font-family: monospace }
  output { white-space: pre-wrap; overflow-wrap: anywhere }
</style></head>
<body><h1>Sistema externo</h1>
<form>
  <label>URL do webhook <input name="url" type="url" required></label>
  <label>Registros (JSON) <textarea name="records" rows="10">[
  { "codigo": "WH-1", "nome": "Padaria do Porto" },
  { "codigo": "WH-2", "nome": "Mercado Boa Vista" }
]</textarea></label>
  <button>Enviar</button>
  <output></output>
</form>
<script>
  const form = document.querySelector('form');
  form.addEventListener('submit', async (event) => {
    event.preventDefault();
    const output = form.querySelector('output');
    output.textContent = 'Enviando…';
    try {
      const answer = await fetch(form.url.value, {
        method: 'POST', headers: { 'Content-Type': 'application/json' }, body: form.records.value,
      });
      output.textContent = answer.status + ' ' + JSON.stringify(await answer.json(), null, 2);
    } catch (error) {
      output.textContent = String(error);
    }
  });
</script></body></html>`;
