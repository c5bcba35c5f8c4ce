/*
 * Draws the company's price, minimum order, delivery and instalment limits as four sections of one
 * form. CompanyForm gets the whole field list and the usual values, and hands a form object to the
 * function inside it. Each section spreads that same object into RecordFields with a single field,
 * so the four parts share their values. The hints beside the fields are worked out from those
 * values on each render.
 */
import { Alert, Badge, Group, Text } from '@mantine/core';
import { Section } from '@/kit/page/Section';
import { RecordFields } from '@/kit/records/RecordFields';
import { formatMoney } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import { HelpButton } from '../../components/HelpButton';
import {
  deliveryField,
  flexibilityField,
  instalmentField,
  minimumOrderField,
  priceLimitFields,
  usualLimits,
} from '../rules/priceLimits';
import { CompanyForm } from './CompanyForm';

/** How far a salesperson may go by himself, and what an order must reach. */
export const FlexibilidadeSection = () => (
  <CompanyForm fields={priceLimitFields} defaults={usualLimits}>
    {(form) => {
      // A null limit counts as 0 here, so the badges still get a number to show. With the usual
      // value of 10 the yellow badge ends at 10% and the red one begins above it.
      const limit = formatNumber(form.values.limite_flexibilidade_preco ?? 0, 2);
      // Null and 0 both mean no minimum, and the hint below is then left out. The comparison with
      // 0 matters: a bare number before && would make React print the 0 itself.
      const minimum = form.values.valor_minimo_pedido ?? 0;
      return (
        <>
          <Section title={<Title />}>
            <RecordFields fields={[flexibilityField]} {...form} />
            <Group gap="xs">
              <Badge color="green">✓ 0% = Preço de tabela</Badge>
              <Badge color="yellow">⚠ 1-{limit}% = Permitido</Badge>
              <Badge color="red">✕ &gt;{limit}% = Requer aprovação</Badge>
            </Group>
          </Section>
          <Section title="Valor Mínimo de Pedido">
            <RecordFields fields={[minimumOrderField]} {...form} />
            {minimum > 0 && (
              <Text c="dimmed" size="sm">
                Pedidos abaixo de {formatMoney(minimum)} não poderão ser finalizados.
              </Text>
            )}
          </Section>
          <Section title="Prazo de Entrega">
            <RecordFields fields={[deliveryField]} {...form} />
            <Text c="dimmed" size="sm">
              Exemplo: D+1 significa que a data mínima de entrega é o próximo dia útil.
            </Text>
          </Section>
          <Section title="Validação de Parcelas">
            <RecordFields fields={[instalmentField]} {...form} />
            {form.values.validar_valor_minimo_parcela && (
              <Alert color="yellow">
                <strong>Ativo:</strong> Se a condição de pagamento tiver um valor mínimo por parcela definido,
                o pedido só poderá ser salvo se (Valor Total ÷ Número de Parcelas) for maior ou igual ao valor
                mínimo.
              </Alert>
            )}
          </Section>
        </>
      );
    }}
  </CompanyForm>
);

/**
 * Defined after the section that uses it, which works because the name is first read when the
 * section renders, and by then the module has been run. The span keeps the group valid as text
 * inside a heading.
 */
const Title = () => (
  <Group gap={4} component="span" wrap="nowrap">
    Flexibilidade de Preços
    <HelpButton
      question="O que é Flexibilidade de Preços?"
      answer="Define quanto o vendedor pode reduzir o preço de tabela sem precisar de aprovação do coordenador."
      points={[
        ['Verde:', 'Preço no valor ou acima da tabela'],
        ['Amarelo:', 'Dentro do limite de flexibilidade'],
        ['Vermelho:', 'Acima do limite, requer aprovação'],
      ]}
      advice="Use para controlar a margem mínima enquanto dá autonomia ao vendedor."
    />
  </Group>
);
