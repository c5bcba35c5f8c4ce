/*
 * Builds the examples for the public API as titled texts, five curl commands and one Python
 * script, from a single address and key. Without a key of its own a caller gets a placeholder that
 * begins with `KEY_START`, as a real key does.
 */
import { KEY_START } from './apiKey';

/** As they can be pasted: only the key is missing. `functions` is the address under which the functions answer. */
export function apiDocSamples(functions: string, key = `${KEY_START}SUA_CHAVE`) {
  const address = `${functions}/public-api`;
  // The escapes give a backslash and a line break, which the shell reads as one command. The
  // quotes keep each `&` of the query from ending it.
  const curl = (query: string) => `curl -H "X-API-Key: ${key}" \\\n  "${address}?${query}"`;
  return [
    { title: 'Listar tabelas disponíveis', code: curl('action=tables') },
    {
      title: 'Consultar clientes (paginado)',
      code: curl('action=query&table=clientes&limit=50&offset=0'),
    },
    {
      title: 'Filtrar pedidos confirmados',
      code: curl('action=query&table=pedidos&filters=status:eq:confirmed'),
    },
    { title: 'Contar registros', code: curl('action=count&table=produtos') },
    { title: 'Ver colunas de uma tabela', code: curl('action=columns&table=clientes') },
    {
      title: 'Python - Listar clientes',
      code: `import requests

resposta = requests.get(
    "${address}",
    headers={"X-API-Key": "${key}"},
    params={"action": "query", "table": "clientes", "limit": 100},
)
dados = resposta.json()
print("Total:", dados["pagination"]["total"])
for cliente in dados["data"]:
    print(cliente["razao_social"])`,
    },
  ];
}
