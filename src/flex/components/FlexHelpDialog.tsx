/*
 * Puts a help icon on the page and, when it is clicked, a dialog that explains the FLEX balance to
 * the reader. One open flag drives both: the icon sets it, while closing the dialog or pressing
 * the button at its end clears it. The content is fixed text, apart from the sentence on who gives
 * credit, which comes from the settings rules, and the tutorial, which is a component of its own.
 * No balance or company setting is read here, so the wording has to hold for companies with
 * different settings.
 */
import { Accordion, ActionIcon, Alert, Button, Group, List, Stack, Tooltip } from '@mantine/core';
import { IconHelpCircle, IconWallet } from '@tabler/icons-react';
import { useState } from 'react';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { KpiTile } from '@/kit/marks/KpiTile';
import { whoGivesCredit } from '../rules/settings';
import { FlexVisualTutorial } from './FlexVisualTutorial';

/**
 * Serves both as the tooltip and as the accessible name of the icon button, which has no visible
 * text of its own.
 */
const QUESTION = 'Como funciona o FLEX?';

/**
 * Pairs of question and answer, with "as const" keeping each pair a tuple so that it can be
 * destructured in the list below. The questions double as React keys and, with dashes for spaces,
 * as accordion values, so no two may be alike: "O saldo FLEX expira?" becomes
 * "O-saldo-FLEX-expira?". The second answer quotes the labels of a switch and a checkbox in
 * FlexSettingsSection, and must follow when those are reworded.
 */
const faqs = [
  [
    'O que acontece se meu saldo FLEX ficar negativo?',
    'Depende das configurações da sua empresa: pedidos que deixariam o saldo negativo podem ser bloqueados. Seu gestor sabe se essa regra está ativa.',
  ],
  [
    'Por que alguns itens não afetam o saldo FLEX?',
    'Combos e promoções MIX ficam de fora automaticamente, para que as promoções não penalizem o cliente. Descontos por volume só ficam de fora quando a empresa liga “Excluir itens com política comercial” e marca “Política de Desconto”.',
  ],
  [
    'Quando meu crédito FLEX fica disponível?',
    'Os créditos são confirmados somente após o faturamento do pedido. Até lá, aparecem como “pendentes” no extrato.',
  ],
  [
    'Como é calculada a margem de tolerância?',
    'É um percentual definido pela empresa: um desconto dentro dele não consome FLEX. Com margem de 2%, um produto de R$ 100 pode ser vendido por até R$ 98 sem usar saldo.',
  ],
  [
    'Posso usar crédito FLEX para pagar pedidos?',
    'Não. O FLEX compensa automaticamente as variações de preço; não é um vale nem um desconto direto.',
  ],
  [
    'O saldo FLEX expira?',
    'Por padrão, não. A empresa pode fazer fechamentos mensais que consolidam os valores.',
  ],
] as const;

/** The small question mark beside a title, and what it explains. */
export function FlexHelpDialog() {
  // Lives here rather than with the caller, so a title can hold the icon without keeping any state
  // for it.
  const [isOpen, setIsOpen] = useState(false);
  // Shared by the dialog's own closing and the "Entendi" button, so both ways out do the same.
  const close = () => setIsOpen(false);
  // The worked example in the text follows the margin rule and is typed in, not calculated. A base
  // price of R$ 100 with 2% gives a floor of R$ 98. A sale at R$ 110 earns the full R$ 10 above
  // the base price, one at R$ 95 costs 98 - 95 = R$ 3 rather than 5, and one at R$ 99 falls
  // between floor and base and changes nothing. If the rule changes, these numbers and the FAQ
  // answer on the margin have to be changed by hand.
  return (
    <>
      <Tooltip label={QUESTION}>
        <ActionIcon aria-label={QUESTION} onClick={() => setIsOpen(true)}>
          <IconHelpCircle size={20} />
        </ActionIcon>
      </Tooltip>
      <ViewDialog
        opened={isOpen}
        onClose={close}
        title={
          <Group gap="xs" wrap="nowrap">
            <IconWallet size={20} aria-hidden />O que é o FLEX?
          </Group>
        }
      >
        <Stack gap="lg">
          <div>
            <strong>Entenda como funciona a conta corrente comercial</strong>
            <p>
              O FLEX é uma conta corrente comercial que funciona como um “banco de créditos” para cada
              cliente. Ele equilibra as variações de preço: recompensa quem paga mais e compensa quem paga
              menos.
            </p>
          </div>
          <FlexVisualTutorial />
          <Stack gap="xs">
            <strong>Como funciona?</strong>
            <KpiTile
              title="Venda acima do preço base"
              tone="success"
              value="Gera crédito"
              subtitle="O cliente ganha crédito FLEX, acumulado na conta"
            />
            <KpiTile
              title="Venda abaixo do preço base"
              tone="danger"
              value="Usa crédito"
              subtitle="O cliente usa o crédito FLEX que possui"
            />
            <KpiTile
              title="Venda dentro da margem de tolerância"
              value="Sem efeito"
              subtitle="Nenhum impacto no saldo FLEX"
            />
          </Stack>
          <div>
            <strong>Regras importantes</strong>
            <List mt="xs" spacing={4}>
              <List.Item>{whoGivesCredit}</List.Item>
              <List.Item>Créditos são confirmados somente após o faturamento do pedido</List.Item>
              <List.Item>Débitos são descontados assim que o pedido é emitido</List.Item>
              <List.Item>
                Uma margem de tolerância configurável permite pequenos descontos sem consumir FLEX
              </List.Item>
              <List.Item>
                Itens com políticas comerciais (combos, promoções, descontos por volume) podem ficar fora do
                cálculo
              </List.Item>
            </List>
          </div>
          <div>
            <strong>Exemplo prático</strong>
            <p>
              Produto com preço base de <strong>R$ 100</strong> e margem de tolerância de <strong>2%</strong>:
            </p>
            <List spacing={4}>
              <List.Item>
                Vendido por R$ 110: <strong>+R$ 10 de crédito</strong>
              </List.Item>
              <List.Item>
                Vendido por R$ 95: <strong>-R$ 3 do saldo</strong> (abaixo de R$ 98)
              </List.Item>
              <List.Item>
                Vendido por R$ 99: <strong>Sem impacto</strong> (dentro da margem)
              </List.Item>
            </List>
          </div>
          <Alert color="blue">
            💡 <strong>Dica:</strong> acompanhe o saldo FLEX dos clientes no dashboard para identificar
            oportunidades de negociação.
          </Alert>
          <div>
            <strong>Perguntas Frequentes</strong>
            <Accordion mt="xs">
              {faqs.map(([question, answer]) => (
                // Ids are made of it, and they take no spaces.
                <Accordion.Item key={question} value={question.replaceAll(' ', '-')}>
                  <Accordion.Control>{question}</Accordion.Control>
                  <Accordion.Panel>{answer}</Accordion.Panel>
                </Accordion.Item>
              ))}
            </Accordion>
          </div>
          <Button onClick={close}>Entendi</Button>
        </Stack>
      </ViewDialog>
    </>
  );
}
