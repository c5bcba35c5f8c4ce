/*
 * Turns the name of the next missing piece of setup into an alert with a sentence and a link to
 * the screen where it is filled in. `useNextStep` decides which step is due; this code only looks
 * up its words and target, and adds a second link to the file import where the step allows it.
 */
import { Alert, Anchor } from '@mantine/core';
import { IconRoute } from '@tabler/icons-react';
import { Link } from 'react-router';
import { useNextStep } from '@/access/data/nextStep';

/**
 * Without `canImport` the alert has a single link. With it, the same import link follows for
 * whichever step is shown.
 */
type Step = { text: string; link: string; to: string; canImport?: boolean };

/**
 * Keyed by the step names that `useNextStep` returns; the order of the entries has no effect. For
 * example, `produtos` leads to `/estoque` and also offers the import, while `carteira` leads only
 * to the client list.
 */
const steps: { readonly [step: string]: Step } = {
  empresa: {
    text: 'Antes de tudo, os dados da empresa: com eles são criadas a filial e a operação que todo pedido leva.',
    link: 'Preencher os dados da empresa',
    to: '/admin?section=empresa',
  },
  vendedores: {
    text: 'Comece pela equipe: quem vende e quem lidera.',
    link: 'Cadastrar vendedores',
    to: '/admin?section=vendedores',
    canImport: true,
  },
  tabelas: {
    text: 'A equipe está cadastrada. Agora, por qual tabela ela vende?',
    link: 'Criar uma tabela de preço',
    to: '/admin?section=tabelas',
    canImport: true,
  },
  condicoes: {
    text: 'Sem condição de pagamento, nenhum pedido pode ser salvo.',
    link: 'Cadastrar condições de pagamento',
    to: '/admin?section=condicoes',
    canImport: true,
  },
  formas: {
    text: 'Falta a forma de pagamento: boleto, PIX, dinheiro…',
    link: 'Cadastrar formas de pagamento',
    to: '/admin?section=formas',
    canImport: true,
  },
  produtos: {
    text: 'Ainda não há produtos para vender.',
    link: 'Cadastrar produtos',
    to: '/estoque',
    canImport: true,
  },
  clientes: {
    text: 'Ainda não há clientes para atender.',
    link: 'Cadastrar clientes',
    to: '/clientes',
    canImport: true,
  },
  carteira: {
    text: 'Nenhum cliente tem vendedor ainda, e sem isso a equipe não os vê. Use o botão de vínculo ao lado de cada um.',
    link: 'Dizer quem atende cada cliente',
    to: '/clientes?ver=list',
  },
  metas: {
    text: 'Tudo pronto para vender. Falta dizer aonde a equipe deve chegar.',
    link: 'Definir as metas do mês',
    to: '/admin?section=metas',
  },
};

/** Leads the administrator of a new company to what is missing next, wherever its lack is felt. */
export function NextStep() {
  const step = steps[useNextStep().data ?? ''];
  // The type promises a step for any string, but the lookup finds none while the query has no data
  // or when it names a step without an entry. The alert then stays away.
  if (!step) return null;
  return (
    <Alert icon={<IconRoute size={20} aria-hidden />} title="Próximo passo" ta="left">
      {step.text}{' '}
      <Anchor component={Link} to={step.to}>
        {step.link}
      </Anchor>
      {step.canImport && (
        <>
          {' ou '}
          <Anchor component={Link} to="/external-db?aba=files">
            importar de um arquivo
          </Anchor>
        </>
      )}
    </Alert>
  );
}
