/*
 * Plays a small customer API that integrations can be tried against. A sign-in hands out a token,
 * the customer list asks for it as a Bearer header and answers in pages, and a third address
 * serves an HTML page. The customers are built once, when the module loads, so each page is cut
 * from the same list.
 */
import type { EdgeFunction } from '../server/functionRoutes';
import { companyOf } from './shared/sampleAddresses';
import { webhookSenderPage } from './shared/webhookSenderPage';

/** An outside system to try integrations with: an API with sign-in and pages, and a page that sends webhooks. */
export const isStandIn = true;

/** Has a sign-in of its own, as an outside system would. */
export const isOpen = true;

const LOGIN = { usuario: 'integracao', senha: 'exemplo123' };
const TOKEN = 'token-da-api-de-exemplo';
const CUSTOMERS = 45;
const PAGE_SIZE = 20;

/**
 * Built from the index alone, so ids and values stay the same after a restart. Index 0 becomes
 * API-001 with vendedor 2 and limite 1000; index 10 becomes API-011 with vendedor 3 and limite
 * 1500.
 */
const customers = Array.from({ length: CUSTOMERS }, (_, index) => {
  const { razao_social, nome_fantasia, cnpj, municipio, uf, ...company } = companyOf(
    String(31_415_926_000_100 + index * 7_919),
  )!;
  return {
    id: `API-${String(index + 1).padStart(3, '0')}`,
    razao_social: `${razao_social} ${index + 1}`,
    fantasia: nome_fantasia,
    cnpj,
    endereco: {
      rua: company.logradouro,
      numero: company.numero,
      bairro: company.bairro,
      cidade: municipio,
      uf,
      cep: company.cep,
    },
    telefone: company.telefone,
    vendedor: String((index % 3) + 2),
    limite: 1_000 + (index % 9) * 500,
  };
});

const sampleApi: EdgeFunction = async (request) => {
  const url = new URL(request.url);
  // What follows the function's name picks the answer: a path ending in /sample-api/login gives
  // /login.
  const place = url.pathname.split('/sample-api')[1] ?? '';
  if (place === '/login') {
    const body = await request.json().catch(() => null);
    return body?.usuario === LOGIN.usuario && body?.senha === LOGIN.senha
      ? Response.json({ data: { token: TOKEN } })
      : Response.json({ error: 'Usuário ou senha incorretos' }, { status: 401 });
  }
  if (place === '/clientes') {
    if (request.headers.get('authorization') !== `Bearer ${TOKEN}`)
      return Response.json({ error: 'Token ausente ou inválido' }, { status: 401 });
    // A missing, zero or unreadable page becomes 1, and so does a negative one. With 45 customers
    // in pages of 20, page 3 holds the last 5, and page 4 is an empty list rather than an error.
    const page = Math.max(1, Number(url.searchParams.get('page')) || 1);
    return Response.json({
      data: { items: customers.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE) },
      pagination: { page, total_pages: Math.ceil(CUSTOMERS / PAGE_SIZE), total: CUSTOMERS },
    });
  }
  if (place === '/enviar')
    return new Response(webhookSenderPage, { headers: { 'Content-Type': 'text/html; charset=utf-8' } });
  return Response.json({ error: 'Endereço desconhecido' }, { status: 404 });
};
export default sampleApi;
