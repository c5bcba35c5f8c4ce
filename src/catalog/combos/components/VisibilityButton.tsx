/*
 * Puts an eye button in a combo's row and keeps the open state of the dialog it leads to. The dot
 * comes from a summary per scope, not from the rules of the single combo.
 */
import { ActionIcon, Indicator } from '@mantine/core';
import { IconEye } from '@tabler/icons-react';
import { useState } from 'react';
import { useComboVisibilidadeResumo } from '../data/comboVisibility';
import type { ComboScope } from '../rules/visibility';
import { ComboVisibilidadeDialog } from './ComboVisibilidadeDialog';

type Props = { combo: { id: string; nome: string }; escopo: ComboScope };

/** Opens the visibility rules of one combo; a dot says that it has some. */
export function VisibilityButton({ combo, escopo }: Props) {
  const [open, setOpen] = useState(false);
  // Rows of one scope share this query through its key. While it loads, or when the combo has no
  // entry, the dot stays hidden.
  const { data: counts } = useComboVisibilidadeResumo(escopo);
  return (
    <>
      <Indicator disabled={!counts?.[combo.id]} offset={10} size={8}>
        <ActionIcon
          title="Visibilidade"
          aria-label={`Visibilidade de ${combo.nome}`}
          onClick={() => setOpen(true)}
        >
          <IconEye size={19} aria-hidden />
        </ActionIcon>
      </Indicator>
      <ComboVisibilidadeDialog
        open={open}
        onOpenChange={setOpen}
        comboId={combo.id}
        comboNome={combo.nome}
        escopo={escopo}
      />
    </>
  );
}
