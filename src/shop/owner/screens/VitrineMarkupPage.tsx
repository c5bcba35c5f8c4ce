/*
 * Shows the markup rules of a shop, with dialogs to add or edit them and a button that applies
 * them to the prices on demand. The shared promotion list does the layout, the dialogs' state and
 * the removal question, while this page supplies the query, the writes and how a row looks.
 * Applying sends the rules just as they were last read.
 */
import { Badge, Button } from '@mantine/core';
import { IconPercentage, IconRefresh } from '@tabler/icons-react';
import { PageFrame } from '@/kit/page/PageFrame';
import { formatNumber } from '@/shared/numbers';
import { markupRuleKinds, markupRuleScopeLabel } from '../../rules/markup';
import { MarkupRuleDialog } from '../components/MarkupRuleDialog';
import { CardText, CardTitle, PromotionList } from '../components/PromotionList';
import { VitrineLayout } from '../components/VitrineLayout';
import { useApplyMarkup } from '../data/goods';
import { markupRuleWrites, useMarkupRules, useProductGroups } from '../data/promotions';

export const VitrineMarkupPage = () => (
  <VitrineLayout>{({ id }) => <MarkupRules vitrineId={id} />}</VitrineLayout>
);

function MarkupRules({ vitrineId }: { vitrineId: string }) {
  const rules = useMarkupRules(vitrineId);
  // Undefined until the groups are read. The page doesn't wait for them: the scope label is given
  // whatever is there.
  const groups = useProductGroups().data;
  const apply = useApplyMarkup(vitrineId);
  const remove = markupRuleWrites.useDelete();
  // Applying is disabled while the rules are unread or empty, which is why `rules.data!` holds
  // when the button is pressed. A rule with a `tipo_filtro` that has no entry in markupRuleKinds
  // shows the raw value. The priority appears only above zero: 2 gives " · Prioridade 2", 0 gives
  // nothing.
  return (
    <PageFrame title="Regras de Markup">
      <PromotionList
        table="vitrine_regras_markup"
        query={rules}
        description="Defina margens automáticas por categoria, grupo ou faixa de preço"
        newLabel="Nova regra"
        actions={
          <Button
            variant="default"
            leftSection={<IconRefresh size={18} aria-hidden />}
            loading={apply.isPending}
            disabled={!rules.data?.length}
            onClick={() => apply.mutate(rules.data!)}
          >
            Aplicar agora
          </Button>
        }
        empty={{
          icon: IconPercentage,
          title: 'Nenhuma regra de markup configurada',
          text: 'Crie regras para calcular automaticamente os preços de venda',
          newLabel: 'Criar primeira regra',
        }}
        nameOf={({ nome }) => nome}
        renderRow={(rule) => (
          <>
            <CardTitle title={rule.nome}>
              <Badge>+{formatNumber(rule.markup_percentual)}%</Badge>
              <Badge variant="outline" color="gray">
                {markupRuleKinds[rule.tipo_filtro as keyof typeof markupRuleKinds] ?? rule.tipo_filtro}
              </Badge>
            </CardTitle>
            <CardText>
              {markupRuleScopeLabel(rule, groups)}
              {rule.prioridade > 0 && ` · Prioridade ${rule.prioridade}`}
            </CardText>
          </>
        )}
        onRemove={(id) => remove.mutate(id)}
        dialog={(state) => <MarkupRuleDialog vitrineId={vitrineId} {...state} />}
      />
    </PageFrame>
  );
}
