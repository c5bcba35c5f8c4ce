/*
 * Explains in plain Portuguese how product suggestions are worked out, in a dialog that reads no
 * settings and saves nothing. The caller owns the open state. Closing the dialog and pressing
 * "Entendi" both end in onOpenChange(false), so the caller has one path to handle. The body is a
 * row of chapters with fixed text, and only the criteria list is drawn from an array.
 */
import { Button } from '@mantine/core';
import { IconBulb, IconChartBar, IconEye, IconTrendingUp, type TablerIcon } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import styles from './mixAdmin.module.css';

/**
 * The number is part of each title, so moving or removing an entry means renumbering the rest by
 * hand. The sentence above the list also says "Cinco critérios" in words and does not follow the
 * length of this array. Titles serve as React keys and must stay different from each other.
 */
const criteria = [
  ['1. Histórico do Cliente', 'O que ele já comprou; quanto mais vezes, maior o peso.'],
  ['2. Reativação', 'O que ele deixou de comprar há mais dias do que os definidos na aba "Motor".'],
  ['3. Clientes Similares', 'O que compram os clientes do mesmo tipo.'],
  ['4. Venda Casada (Cross-Sell)', 'O que costuma ser comprado com os produtos que já estão no carrinho.'],
  ['5. Produtos Recomendados', 'Os que você escolheu na aba "Produtos".'],
];

/**
 * The settings, tab names and the "Copiar" button are quoted as plain text, so renaming one on the
 * screen does not change it here. The up-sell example is fixed too: 5 kg plus 10% is 5 + 0.5 = 5.5
 * kg. A change to how quantities are worked out needs this text changed with it.
 */
export const MotorSugestoesHelpDialog = ({ open, onOpenChange }: DialogState) => (
  <ViewDialog
    opened={open}
    onClose={() => onOpenChange(false)}
    title="Como funciona o Motor de Sugestões?"
    size="lg"
  >
    <div className={styles.guide}>
      <Chapter icon={IconEye} title="Visão Geral">
        <p>
          O motor olha o perfil de cada cliente e recomenda produtos que fazem sentido para ele enquanto o
          pedido é digitado. Assim o vendedor oferece mais, sem precisar lembrar de tudo.
        </p>
      </Chapter>
      <Chapter icon={IconChartBar} title="Como as Sugestões são Calculadas">
        <p>Cinco critérios formam as sugestões, cada um com o peso que você definir:</p>
        <dl>
          {criteria.map(([title, text]) => (
            <div key={title}>
              <dt>{title}</dt>
              <dd>{text}</dd>
            </div>
          ))}
        </dl>
      </Chapter>
      <Chapter title="Configurações Disponíveis">
        <dl>
          <div>
            <dt>Aba "Linhas"</dt>
            <dd>
              A distribuição ideal por linha. Produtos das linhas com maior percentual ganham prioridade.
            </dd>
          </div>
          <div>
            <dt>Aba "Produtos"</dt>
            <dd>Produtos sempre sugeridos para este tipo de cliente, cada um com seu motivo.</dd>
          </div>
          <div>
            <dt>Aba "Motor"</dt>
            <dd>
              <ul>
                <li>Modo de sugestão</li>
                <li>Quantidade de sugestões por pedido</li>
                <li>Dias de histórico analisados</li>
                <li>Dias sem compra até a reativação</li>
                <li>Pesos dos critérios</li>
              </ul>
            </dd>
          </div>
        </dl>
      </Chapter>
      <Chapter icon={IconTrendingUp} title="Up-Sell: Aumentando o Volume de Vendas">
        <ol>
          <li>O motor parte da quantidade média que o cliente compra.</li>
          <li>Soma o percentual de up-sell que você configurou.</li>
          <li>Se quiser, ajusta a quantidade na proporção do ticket médio.</li>
          <li>Produtos da aba "Produtos" com quantidade definida mantêm essa quantidade.</li>
        </ol>
        <p>
          <em>Exemplo: com média de 5 kg e 10% de up-sell, a sugestão é de 5,5 kg.</em>
        </p>
      </Chapter>
      <Chapter icon={IconBulb} title="Dicas de Uso" isTinted>
        <ul>
          <li>Comece com os valores padrão e ajuste aos poucos.</li>
          <li>Use a aba "Produtos" para que itens estratégicos sejam sempre sugeridos.</li>
          <li>Para clientes fiéis, aumente o peso do histórico; para novos, o dos clientes similares.</li>
          <li>Copie as configurações de um tipo de cliente para outro com o botão "Copiar".</li>
        </ul>
      </Chapter>
      <Button onClick={() => onOpenChange(false)}>Entendi</Button>
    </div>
  </ViewDialog>
);

/**
 * Without an icon the heading shows its title alone, as "Configurações Disponíveis" does.
 */
type ChapterProps = { icon?: TablerIcon; title: string; isTinted?: boolean; children: ReactNode };

/**
 * React writes data-tinted={false} into the page as the text "false", which a selector on the mere
 * presence of the attribute would still match. Turning false into undefined leaves the attribute
 * out. The icon prop is renamed to Icon because JSX takes a lower-case tag for an HTML element.
 * Being a const below its user is no problem, since it is first read when the dialog renders,
 * after the module has loaded.
 */
const Chapter = ({ icon: Icon, title, isTinted, children }: ChapterProps) => (
  <section data-tinted={isTinted || undefined}>
    <h3>
      {Icon && <Icon size={19} aria-hidden />} {title}
    </h3>
    {children}
  </section>
);
