/**
 * Serves one fixed HTML page whose inline script chats with the address it was loaded from, so the
 * same route must also answer its reads and posts. Each second `refresh` fetches the messages and
 * line mode for the number typed, and redraws only when the JSON differs from `shown`; a failed
 * fetch leaves the list as it was. Sending posts JSON with any file as base64, built before the
 * form is reset because the reset clears the inputs it reads. Inside this template literal a
 * backslash must be doubled: `\\D` reaches the browser as `\D`, which turns "55 19" into "5519".
 */
const page = `<!doctype html>
<html lang="pt-BR"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>Telefone do cliente</title>
<style>
  body { margin: 0; font: 16px system-ui, sans-serif; background: #efe9e1; color: #222 }
  main { display: flex; flex-direction: column; height: 100dvh; max-width: 480px; margin: auto; background: #fff }
  header, form { display: flex; flex-wrap: wrap; gap: 8px; padding: 12px; background: #f4f4f2 }
  input, select, button { font: inherit; padding: 8px; min-width: 0; border: 1px solid #bbb; border-radius: 8px; background: #fff }
  header input { flex: 1 }
  ol { flex: 1; overflow: auto; margin: 0; padding: 12px; list-style: none }
  li { width: fit-content; max-width: 75%; margin: 0 0 8px; padding: 8px 12px; border-radius: 12px; background: #eee; white-space: pre-wrap; overflow-wrap: anywhere }
  li.mine { margin-left: auto; background: #d5f0cd }
  li img { display: block; max-width: 100% }
  #texto { flex: 1 }
</style></head>
<body><main>
  <header>
    <input id="nome" aria-label="Nome" placeholder="Nome">
    <input id="numero" aria-label="Telefone" placeholder="5519999990000" inputmode="numeric">
    <select id="modo" aria-label="Linha da empresa">
      <option value="conectado">Linha conectada</option><option value="desconectado">Desconectada</option>
      <option value="recusa">Recusa mensagens</option><option value="lento">Lenta</option>
    </select>
  </header>
  <ol aria-label="Mensagens"></ol>
  <form>
    <input id="texto" aria-label="Mensagem" placeholder="Mensagem para a empresa" autocomplete="off">
    <input id="arquivo" type="file" aria-label="Arquivo" style="width: 100%">
    <button>Enviar</button>
  </form>
</main>
<script>
  const [nome, numero, modo, texto, arquivo] = ['nome', 'numero', 'modo', 'texto', 'arquivo'].map((id) => document.getElementById(id));
  const list = document.querySelector('ol');
  const given = new URLSearchParams(location.search);
  numero.value = given.get('numero') || '5519999990000';
  nome.value = given.get('nome') || '';
  const address = () => '?numero=' + numero.value.replace(/\\D/g, '');
  const post = (body) => fetch(address(), { method: 'POST', body: JSON.stringify(body) });
  let shown = '';
  async function refresh() {
    const found = await fetch(address() + '&mensagens').then((answer) => answer.json()).catch(() => null);
    if (!found || JSON.stringify(found) === shown) return;
    shown = JSON.stringify(found);
    modo.value = found.modo;
    list.replaceChildren(...found.mensagens.map(({ mine, text, file }) => {
      const item = document.createElement('li');
      item.className = mine ? 'mine' : '';
      if (file && file.mimetype.startsWith('image/')) {
        const picture = document.createElement('img');
        picture.src = 'data:' + file.mimetype + ';base64,' + file.base64;
        picture.alt = 'Imagem';
        item.append(picture);
      } else if (file) item.append('📎 ' + (file.fileName || file.mimetype) + ' ');
      item.append(text);
      return item;
    }));
    list.scrollTop = list.scrollHeight;
  }
  const read = (file) => new Promise((done) => {
    const reader = new FileReader();
    reader.onload = () => done({ base64: reader.result.split(',')[1], mimetype: file.type || 'application/octet-stream', fileName: file.name });
    reader.readAsDataURL(file);
  });
  document.querySelector('form').onsubmit = async (event) => {
    event.preventDefault();
    const file = arquivo.files[0];
    if (!texto.value.trim() && !file) return;
    const body = { nome: nome.value, texto: texto.value, arquivo: file && await read(file) };
    event.target.reset();
    await post(body);
    refresh();
  };
  modo.onchange = () => post({ modo: modo.value });
  numero.onchange = refresh;
  setInterval(refresh, 1000);
  refresh();
</script></body></html>`;

/** A customer's telephone in a browser window of its own, to try out a talk from both ends. */
export const phonePage = () =>
  new Response(page, { headers: { 'Content-Type': 'text/html; charset=utf-8' } });
