/*
 * Turns addresses into coordinates and stores them, for a salesperson's starting point and for
 * customers. Single saves go through `useWrite`, which is given the messages and the changed
 * tables. The run over many customers keeps its own progress, writes customer by customer and
 * refreshes `clientes` once at its end.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useEmpresaConfig } from '@/access/data/companySettings';
import { refreshTables } from '@/backend/queries';
import { updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { geocodeAddress, placeCliente, tellPlaced } from '@/customers/geocoding/data/geocode';
import { getGeocodingDelay } from '@/customers/geocoding/rules/providers';
import type { Position } from '@/shared/geo';
import type { VendedorId } from '@/shared/ids';
import { beginLongOperation, endLongOperation } from '@/shared/longOperation';
import { notice } from '@/shared/notices';
import { geocodeQueryOf } from '../rules/geocodeQuery';
import type { ClienteRoteiro } from '../rules/plan';

/** Null for an address that nobody knows. */
export async function findPosition(address: string): Promise<Position | null> {
  // The country is added to whatever was typed, so "Rua A, 10 " is looked up as "Rua A, 10,
  // Brasil".
  const found = await geocodeAddress(`${address.trim()}, Brasil`);
  return found ? { latitude: found.lat, longitude: found.lon } : null;
}

export const useSaveBase = () =>
  useWrite({
    write: async ({ id, address }: { id: VendedorId; address: string }) => {
      const position = await findPosition(address);
      // An address that was not found is a result and not an error: the row stays untouched, and
      // `success` chooses the message by this false.
      if (!position) return false;
      await updateRow('vendedores', id, {
        base_latitude: position.latitude,
        base_longitude: position.longitude,
        base_endereco: address.trim(),
      });
      return true;
    },
    success: (isFound) => {
      if (!isFound) notice.error('Não foi possível localizar o endereço base');
      return isFound ? 'Ponto de partida salvo com sucesso!' : null;
    },
    failure: 'Erro ao salvar ponto de partida',
    changes: ['vendedores'],
  });

export const useSaveClientePosition = () =>
  useWrite({
    write: ({ id, position }: { id: string; position: Position }) => updateRow('clientes', id, position),
    success: 'Localização salva com sucesso!',
    failure: 'Erro ao salvar localização',
    changes: ['clientes'],
  });

/**
 * Zero counts as missing, like null, but a single coordinate other than zero is enough to leave
 * the customer out.
 */
export const isToBeLocated = ({ latitude, longitude, cidade }: ClienteRoteiro) =>
  !latitude && !longitude && Boolean(cidade);

type LocatingProgress = { total: number; done: number; success: number };

/** Looks up customers one after another, at the pace of the service; goes on when the screen is left. */
export function useLocateClientes() {
  const queryClient = useQueryClient();
  const provider = useEmpresaConfig().data?.geocoding_provider;
  const [progress, setProgress] = useState<LocatingProgress | null>(null);

  async function locate(clientes: readonly ClienteRoteiro[]) {
    const pause = getGeocodingDelay(provider);
    let success = 0;
    setProgress({ total: clientes.length, done: 0, success });
    beginLongOperation();
    try {
      for (const [index, cliente] of clientes.entries()) {
        const address = geocodeQueryOf(cliente);
        if (address) {
          // The pause comes before each lookup, the first one included. Customers without an
          // address skip it, as they ask nothing of the service.
          await new Promise((done) => setTimeout(done, pause));
          if (await placeCliente(cliente.id, address)) success += 1;
        }
        // Customers without an address count as done too, so the progress reaches its total: of 3
        // customers, one without an address and one not found, it ends at done 3, success 1.
        setProgress({ total: clientes.length, done: index + 1, success });
      }
      await refreshTables(queryClient, 'clientes');
      tellPlaced(success, clientes.length);
    } finally {
      // Runs after a failure as well, so that the long operation is ended and the progress
      // disappears; the error still reaches the caller.
      endLongOperation();
      setProgress(null);
    }
  }
  return { progress, locate };
}
