/*
 * Runs a small database server inside this process, in the role of a distributor's own system, and
 * keeps a stored connection to it. An outer TCP server listens on the loopback address from the
 * start. The first socket makes it build the database and an inner server, and every socket is
 * then piped to that inner server. The port is new at each start: addErpConnection stores a row
 * without one, and moveErp puts in the port it is given, finding the row by name and host.
 */
import { once } from 'node:events';
import { type AddressInfo, connect, createServer, type Socket } from 'node:net';
import { PGlite } from '@electric-sql/pglite';
import { PGLiteSocketServer } from '@electric-sql/pglite-socket';
import { freePort } from '../../scripts/freePort';
import type { Database } from '../server/database';
import { insertRows, type Writer } from './insertRows';

/** Everything is made by formulas, so that each start gives the same. */
const TABLES = `
  create table cad_vendedores (codigo integer primary key, nome text, celular text, email text, situacao char(1));
  insert into cad_vendedores values
    (101, 'Marisa Leal', '(19) 99811-2001', 'marisa.leal@exemplo.com.br', 'A'),
    (102, 'Tadeu Prado', '(19) 99811-2002', 'tadeu.prado@exemplo.com.br', 'A'),
    (103, 'Ivone Sales', '(19) 99811-2003', 'ivone.sales@exemplo.com.br', 'I');

  create table cad_tipos_cliente (codigo char(4) primary key, descricao text);
  insert into cad_tipos_cliente values ('MERC', 'Mercado de Bairro'), ('ATAC', 'Atacarejo'), ('FARM', 'Farmácia');

  create table cad_clientes (
    codigo integer primary key, razao_social text not null, nome_fantasia text, cnpj_cpf text, endereco text,
    numero text, bairro text, cidade text, uf char(2), cep text, telefone text, email text,
    limite_credito numeric(12, 2), cod_tipo char(4) references cad_tipos_cliente,
    cod_vendedor integer references cad_vendedores, situacao char(1), dt_cadastro date);
  insert into cad_clientes
  select 7000 + n, nome || ' ' || familia || ' ' || n || ' Ltda', nome || ' ' || familia || ' ' || n,
    to_char(11222333 + n * 7919, 'FM00000000') || '0001' || to_char(n % 100, 'FM00'), 'Rua ' || rua, (n * 13 % 900 + 10)::text,
    bairro, cidade, 'SP', '13' || to_char(n * 37 % 1000, 'FM000') || '-' || to_char(n * 11 % 1000, 'FM000'),
    '(19) 3' || to_char(200 + n % 700, 'FM000') || '-' || to_char(n * 71 % 10000, 'FM0000'), 'compras' || n || '@exemplo.com.br',
    500 * (n % 12 + 1), (array['MERC', 'ATAC', 'FARM'])[n % 3 + 1], 101 + n % 3, case when n % 17 = 0 then 'I' else 'A' end,
    date '2021-01-04' + n
  from generate_series(1, 240) n,
    lateral (select (array['Mercado', 'Empório', 'Armazém', 'Drogaria', 'Casa'])[n % 5 + 1] as nome,
      (array['Aurora', 'Ipê', 'Bom Preço', 'São Bento', 'Horizonte', 'Primavera', 'Alvorada'])[n % 7 + 1] as familia,
      (array['das Palmeiras', 'Sete de Setembro', 'do Comércio', 'Amazonas'])[n % 4 + 1] as rua,
      (array['Centro', 'Vila Nova', 'Jardim Europa'])[n % 3 + 1] as bairro,
      (array['Campinas', 'Limeira', 'Americana', 'Piracicaba'])[n % 4 + 1] as cidade) names;

  create table cad_grupos (codigo integer primary key, nome text);
  insert into cad_grupos values (71, 'Higiene'), (72, 'Limpeza'), (73, 'Descartáveis');

  create table cad_produtos (
    codigo integer primary key, nome text not null, unidade text, cod_grupo integer references cad_grupos,
    preco_base numeric(12, 2), custo numeric(12, 2), peso_liquido numeric(10, 3), saldo numeric(12, 3), ativo char(1));
  insert into cad_produtos
  select 5000 + n, nome || ' ' || linha || ' ' || tamanho, 'UN', 71 + n % 3, round(4.9 + n * 0.37, 2), round((4.9 + n * 0.37) * 0.68, 2),
    0.25 * (n % 8 + 1), n * 29 % 400, case when n % 19 = 0 then 'N' else 'S' end
  from generate_series(1, 120) n,
    lateral (select (array['Sabonete', 'Detergente', 'Copo Plástico', 'Shampoo', 'Desinfetante', 'Guardanapo'])[n % 6 + 1] as nome,
      (array['Neutro', 'Lavanda', 'Econômico', 'Premium', 'Coco'])[n % 5 + 1] as linha,
      (array['90g', '500ml', '1L', 'c/ 50', 'c/ 100', '2L', '300ml'])[n % 7 + 1] as tamanho) names;

  create table tab_precos (codigo integer primary key, nome text);
  insert into tab_precos values (81, 'Balcão'), (82, 'Rede');
  create table tab_precos_itens (
    cod_tabela integer references tab_precos, cod_produto integer references cad_produtos, preco numeric(12, 2),
    primary key (cod_tabela, cod_produto));
  insert into tab_precos_itens
  select t.codigo, p.codigo, round(p.preco_base * case t.codigo when 81 then 1 else 0.93 end, 2) from tab_precos t, cad_produtos p;

  create table fin_titulos (
    numero text primary key, cod_cliente integer references cad_clientes, emissao date, vencimento date, valor numeric(12, 2),
    pagamento date);
  insert into fin_titulos
  select 'T' || to_char(n, 'FM000000'), 7001 + n % 240, current_date - n % 60, current_date - n % 60 + 28, 120 + n * 3.5,
    case when n % 3 = 0 then current_date - n % 20 end
  from generate_series(1, 300) n;

  create view vw_estoque as select codigo, saldo as estoque_disponivel from cad_produtos;`;

/**
 * The database of a distributor's own system, to be imported from. It is made when somebody first connects, and is new
 * at every start. It takes any password.
 */
export async function serveErp(): Promise<{ port: number; close: () => Promise<void> }> {
  // Holds the promise and not its result, so that clients who connect while the database is being
  // built wait for the same one.
  let running: Promise<{ port: number; close: () => Promise<void> }> | undefined;
  const begin = async () => {
    const db = await PGlite.create();
    // Referenced tables are made and filled before those that refer to them, so keep the order.
    // Keys are computed to fit: titles use customer 7001 + n % 240, which stays within the 7001 to
    // 7240 created. Title dates count from current_date: title 3 was issued three days ago, is due
    // in 25 days and was paid three days ago.
    await db.exec(TABLES);
    const port = await freePort();
    const inner = new PGLiteSocketServer({ db, port, host: '127.0.0.1', maxConnections: 20 });
    await inner.start();
    // The inner server stops first, because it still uses the database.
    return { port, close: () => inner.stop().then(() => db.close()) };
  };
  // Needed for closing: server.close() takes no new connections but leaves the open ones alone.
  const open = new Set<Socket>();
  // A client may send its first bytes while the database is still being built. The socket starts
  // paused, and they wait until pipe sets it flowing.
  const server = createServer({ pauseOnConnect: true }, async (socket) => {
    open.add(socket);
    socket.on('close', () => open.delete(socket));
    // A socket error that nobody listens for would end the whole process.
    socket.on('error', () => socket.destroy());
    try {
      running ??= begin();
      // Each client gets its own connection to the inner server. The handlers below tie the two
      // together: an error on the inner side drops the client, and a client that leaves takes the
      // inner connection with it.
      const target = connect((await running).port, '127.0.0.1');
      target.on('error', () => socket.destroy());
      socket.on('close', () => target.destroy());
      socket.pipe(target).pipe(socket);
    } catch (error) {
      console.error('[ERP de exemplo]', error);
      socket.destroy();
    }
  });
  // Port 0 lets the system choose a free one. It is known only after 'listening', so reading
  // address() has to wait for that.
  await once(server.listen(0, '127.0.0.1'), 'listening');
  return {
    port: (server.address() as AddressInfo).port,
    async close() {
      // Clients are dropped first, so that nothing keeps the outer server open; then the inner
      // server and the database go. If nobody ever connected, `running` is undefined and there is
      // nothing more to close.
      for (const socket of open) socket.destroy();
      server.close();
      await (await running)?.close();
    },
  };
}

/**
 * Also the key by which moveErp finds the row. This name and the password are written straight
 * into its SQL text, so neither may contain a single quote.
 */
const CONNECTION = 'ERP de exemplo';
const PASSWORD = 'exemplo123';

/** A connection to it, ready to be tried. Its port is told at each start. */
export async function addErpConnection(db: Writer, tenantId: string): Promise<void> {
  // No port is given here, so the row is of use only after moveErp has run. Its name and host must
  // stay the same as in the condition there, or the update matches nothing.
  await insertRows(db, 'external_db_config', [
    {
      tenant_id: tenantId,
      nome: CONNECTION,
      host: '127.0.0.1',
      database_name: 'postgres',
      username: 'postgres',
      password: PASSWORD,
      ssl_mode: 'disable',
      ativo: true,
    },
  ]);
}

/** A password stays with the server that it was typed for, so it comes along. */
export const moveErp = (db: Database, port: number) =>
  db.query(
    `update external_db_config set port = $1, password = '${PASSWORD}'
     where nome = '${CONNECTION}' and host = '127.0.0.1'`,
    [port],
  );
