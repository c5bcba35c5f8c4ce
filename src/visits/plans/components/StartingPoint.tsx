/*
 * Edits the address from which a salesperson sets out and saves it through `useSaveBase`, by
 * button or by Enter. The text is local until then. The pill depends on `isPlaced`, which the
 * caller derives from the stored coordinates and not from what is being typed.
 */
import { ActionIcon, Button, TextInput } from '@mantine/core';
import { IconHome } from '@tabler/icons-react';
import { useState } from 'react';
import type { Vendedor } from '@/access/data/vendedores';
import { StatusPill } from '@/kit/marks/StatusPill';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { useSaveBase } from '../data/geolocation';
import { addressText } from '../rules/geocodeQuery';
import styles from './plans.module.css';

/** Where the salesperson's days begin and end. Mounted anew for each salesperson. */
export function StartingPoint({ vendedor, isPlaced }: { vendedor: Vendedor; isPlaced: boolean }) {
  // Read once, on mounting, so a later refresh of the record does not overwrite typing. An empty
  // base address falls back to the text made from the salesperson's own address.
  const [address, setAddress] = useState(() => vendedor.base_endereco || addressText(vendedor));
  const save = useSaveBase();
  const isPhone = useIsPhone();
  const submit = () => {
    // Enter bypasses the button's disabled and loading states, so blank text and a save in
    // progress are checked here too.
    if (address.trim() && !save.isPending) save.mutate({ id: vendedor.id, address });
  };
  // Shared by the icon button on phones and the labelled one elsewhere, so both follow the same
  // conditions.
  const button = {
    variant: 'default',
    disabled: !address.trim(),
    loading: save.isPending,
    onClick: submit,
  };
  return (
    <div className={styles.base}>
      <TextInput
        label={
          <span className={styles.baseLabel}>
            Ponto de Partida
            {isPlaced && <StatusPill size="sm" tone="success" label="✓ Localizado" />}
          </span>
        }
        placeholder="Endereço base do vendedor (ex: Rua X, 100, Cidade, UF)"
        value={address}
        onChange={({ currentTarget }) => setAddress(currentTarget.value)}
        onKeyDown={({ key }) => key === 'Enter' && submit()}
      />
      {isPhone ? (
        <ActionIcon {...button} size={44} aria-label="Salvar Base">
          <IconHome size={20} aria-hidden />
        </ActionIcon>
      ) : (
        <Button {...button} leftSection={<IconHome size={18} aria-hidden />}>
          Salvar Base
        </Button>
      )}
    </div>
  );
}
