/*
 * Links one given person to a superior chosen from a list. The parent decides who the person is
 * and whether the dialog is open; the choice of superior and link type is held here. People and
 * links together yield the options, and submitting runs the mutation, which closes and resets the
 * dialog when it succeeds.
 */
import { Text } from '@mantine/core';
import { useState } from 'react';
import { useArvoreHierarquica, useHierarquiaComercial, useVendedoresComCargo } from '@/access/data/hierarchy';
import { useLinkSuperior } from '@/access/data/hierarchyWrites';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { SelectField } from '@/kit/pickers/SelectField';
import { asVendedorId, type VendedorId } from '@/shared/ids';
import { cargoLabelOf, tipoVinculoOptions } from '../rules/cargoLook';

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /**
   * Null as long as the parent has picked nobody; submit then does nothing.
   */
  vendedorId: VendedorId | null;
  vendedorNome: string;
};

export function VincularSuperiorDialog({ open, onOpenChange, vendedorId, vendedorNome }: Props) {
  // A plain string as the select field gives it; submit turns it into a VendedorId.
  const [superiorId, setSuperiorId] = useState<string | null>(null);
  const [tipoVinculo, setTipoVinculo] = useState<string>('direto');
  const { data: people = [] } = useVendedoresComCargo();
  const { data: links = [] } = useHierarquiaComercial();
  const team = useArvoreHierarquica();
  const link = useLinkSuperior();
  // The superiors this person has already. The options leave them out, along with the person and
  // anybody inactive.
  const current = new Set(
    links.filter((each) => each.vendedor_id === vendedorId).map((each) => each.superior_id),
  );

  // Used for cancelling and after success alike. The dialog stays mounted between uses, so without
  // the reset the next person would start with the last choice.
  function close() {
    setSuperiorId(null);
    setTipoVinculo('direto');
    onOpenChange(false);
  }

  function submit() {
    if (!vendedorId || !superiorId) return;
    // Closing hangs on success: after a failed save the dialog stays open with the choice intact,
    // ready for another try.
    link.mutate({ vendedorId, superiorId: asVendedorId(superiorId), tipoVinculo }, { onSuccess: close });
  }

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title="Vincular a Superior"
      submitLabel={link.isPending ? 'Vinculando...' : 'Vincular'}
      submitDisabled={!superiorId}
      busy={link.isPending}
      changed={false}
      onSubmit={submit}
    >
      <Text>
        Selecione o superior para vincular <b>{vendedorNome}</b>.
      </Text>
      <SelectField
        label="Superior"
        placeholder="Selecione um superior..."
        query={team}
        emptyText="Nenhum superior disponível para vincular."
        value={superiorId}
        onChange={setSuperiorId}
        options={people
          // Without the links, those who are superiors already would be offered again.
          .filter(({ id, ativo }) => team.data && ativo && id !== vendedorId && !current.has(id))
          .map(({ id, nome, cargo }) => ({ value: id, label: nome, description: cargoLabelOf(cargo) }))}
      />
      <SelectField
        label="Tipo de Vínculo"
        value={tipoVinculo}
        onChange={(tipo) => tipo && setTipoVinculo(tipo)}
        options={tipoVinculoOptions}
        description={tipoVinculoOptions.find(({ value }) => value === tipoVinculo)?.help}
      />
    </FormDialog>
  );
}
