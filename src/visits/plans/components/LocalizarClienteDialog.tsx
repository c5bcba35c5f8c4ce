/*
 * Lets the user set a customer's position by searching an address or clicking the map. Both ways
 * end in the same `pin` state, which drives the marker, the map's focus, the coordinates in the
 * text and whether saving is possible. Nothing is stored until the form is submitted, when the pin
 * goes to the save mutation with the customer's id.
 */
import { Button, TextInput } from '@mantine/core';
import { IconSearch } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { MapView } from '@/kit/map/MapView';
import { type Position, positionOf } from '@/shared/geo';
import { notice } from '@/shared/notices';
import { joinFilled } from '@/shared/text';
import { findPosition, useSaveClientePosition } from '../data/geolocation';
import { addressText } from '../rules/geocodeQuery';
import type { ClienteRoteiro } from '../rules/plan';
import styles from './plans.module.css';

type Props = { open: boolean; onOpenChange: (open: boolean) => void; cliente: ClienteRoteiro | null };

/** Puts a customer on the map by hand, where no address leads to him. */
export const LocalizarClienteDialog = ({ cliente, ...props }: Props) =>
  cliente && <PlacingForm key={`${cliente.id} ${props.open}`} {...props} cliente={cliente} />;

/**
 * Kept outside the component so that the map gets the same object on each render.
 */
const start = { position: { latitude: -27.6, longitude: -48.55 }, zoom: 12 };

/**
 * The key given by the wrapper joins the customer's id and the open flag, so opening, closing or
 * changing the customer mounts a new form. That is why the state below can be read from `cliente`
 * once, with no effect to reset it; without the key, an abandoned pin would still be there on the
 * next opening.
 */
function PlacingForm({ open, onOpenChange, cliente }: Props & { cliente: ClienteRoteiro }) {
  const [address, setAddress] = useState(() => addressText(cliente));
  // A customer who already has a position starts with his pin in place; otherwise this is null and
  // saving is disabled.
  const [pin, setPin] = useState<Position | null>(() => positionOf(cliente));
  const [isSearching, setIsSearching] = useState(false);
  const save = useSaveClientePosition();
  const close = () => onOpenChange(false);
  // Memoised on the pin so that typing in the address field does not hand the map a new list of
  // markers at each keystroke. The same holds for the focus below.
  const markers = useMemo(() => (pin ? [{ id: 'pin', position: pin, color: '#ef4444' }] : []), [pin]);
  const focus = useMemo(() => pin && { position: pin, zoom: 14 }, [pin]);

  async function search() {
    // The button is blocked during a search, but Enter in the field also leads here, so a second
    // search has to be stopped in the function itself.
    if (!address.trim() || isSearching) return;
    setIsSearching(true);
    const found = await findPosition(address);
    setIsSearching(false);
    // A search without a result leaves the earlier pin where it was.
    if (found) setPin(found);
    else notice.error('Endereço não encontrado');
  }

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title="Localizar Cliente Manualmente"
      size="lg"
      submitLabel="Salvar Localização"
      submitDisabled={!pin}
      changed={pin !== null && pin !== positionOf(cliente)}
      onSubmit={() => pin && closeWhenDone(save.mutateAsync({ id: cliente.id, position: pin }), close)}
    >
      <p className={styles.quiet}>
        <strong>{customerNameOf(cliente)}</strong> · {joinFilled([cliente.cidade, cliente.uf], ' - ')}
      </p>
      <div className={styles.base}>
        <TextInput
          label="Endereço"
          placeholder="Digite o endereço..."
          value={address}
          onChange={({ currentTarget }) => setAddress(currentTarget.value)}
          onKeyDown={(event) => {
            if (event.key !== 'Enter') return;
            // Enter in a text field can submit the form around it. Here it has to search, not save
            // the pin as it stands.
            event.preventDefault();
            void search();
          }}
        />
        <Button
          variant="default"
          leftSection={<IconSearch size={18} aria-hidden />}
          disabled={!address.trim()}
          loading={isSearching}
          onClick={search}
        >
          Buscar
        </Button>
      </div>
      <MapView
        label="Posição do cliente"
        height={350}
        markers={markers}
        focus={focus}
        start={start}
        fitMaxZoom={14}
        onMapClick={setPin}
      />
      <p className={styles.quiet} role="status">
        {pin
          ? `Lat: ${pin.latitude.toFixed(6)}, Lng: ${pin.longitude.toFixed(6)} — Clique no mapa para ajustar`
          : 'Busque o endereço ou clique no mapa para posicionar o pin'}
      </p>
    </FormDialog>
  );
}
