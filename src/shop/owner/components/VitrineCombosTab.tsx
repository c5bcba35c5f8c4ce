/*
 * Lists the combos of a shop in the common promotion frame, with the price, description and number
 * of items on each card. Creating and editing are left to ComboDialog, which gets the row from
 * PromotionList.
 */
import { Badge } from '@mantine/core';
import { IconPackages } from '@tabler/icons-react';
import { priceTag } from '../../rules/markup';
import { comboSaving } from '../../rules/promotions';
import { type Combo, useCombos, useDeleteCombo } from '../data/promotions';
import { ComboDialog } from './ComboDialog';
import { CardText, CardTitle, PromotionList } from './PromotionList';

export function VitrineCombosTab({ vitrineId }: { vitrineId: string }) {
  const combos = useCombos(vitrineId);
  const remove = useDeleteCombo();
  return (
    <PromotionList
      table="vitrine_combos"
      query={combos}
      description="Kits/combos com preço especial"
      newLabel="Novo combo"
      empty={{ icon: IconPackages, title: 'Nenhum combo criado', newLabel: 'Criar combo' }}
      nameOf={({ nome }) => nome}
      renderRow={(combo) => (
        <>
          <CardTitle title={combo.nome}>
            <ComboPrice {...combo} />
          </CardTitle>
          {combo.descricao && <CardText>{combo.descricao}</CardText>}
          <CardText>{combo.vitrine_combo_itens.length} itens</CardText>
        </>
      )}
      onRemove={(id) => remove.mutate(id)}
      dialog={(state) => <ComboDialog vitrineId={vitrineId} {...state} />}
    />
  );
}

function ComboPrice(combo: Pick<Combo, 'preco_combo' | 'preco_original'>) {
  const { preco_combo, preco_original } = combo;
  // Without a real saving only the combo price is shown. An original price of 50 against a combo
  // at 50 gives one plain price; 60 against 45 strikes out the 60 and adds the badge with the
  // percentage saved.
  if (preco_original <= preco_combo) return <span>{priceTag(preco_combo)}</span>;
  return (
    <>
      <s>{priceTag(preco_original)}</s>
      <span>{priceTag(preco_combo)}</span>
      <Badge color="green">-{comboSaving(combo)}%</Badge>
    </>
  );
}
