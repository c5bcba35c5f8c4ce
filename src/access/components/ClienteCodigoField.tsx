/*
 * Looks up a customer while its code or CNPJ is typed and shows the name found. The parent owns
 * the text; this field waits for a pause in typing, queries with the text and the company code,
 * and reports a find so that the parent can withdraw an earlier remark.
 */
import { Loader, TextInput } from '@mantine/core';
import { useDebouncedValue } from '@mantine/hooks';
import { IconCheck } from '@tabler/icons-react';
import { keepPreviousData } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { useQuery } from '@/backend/queries';
import { formatCnpj } from '@/shared/documents';
import { lookupCliente } from '../data/clienteLookup';
import { isTypedAsCnpj } from '../rules/authForm';
import styles from './ClienteCodigoField.module.css';

const TYPING_PAUSE_MS = 500;
/**
 * Shorter text sends no request and shows no name.
 */
const SHORTEST_SEARCH = 3;

type Props = {
  value: string;
  companyCode: string;
  error?: string;
  onChange: (value: string) => void;
  /** The customer exists after all: an earlier remark about the field no longer holds. */
  onFound: () => void;
};

/** Shows whose name stands behind a code or CNPJ while it is typed, so that nobody asks for the wrong customer. */
export function ClienteCodigoField({ value, companyCode, error, onChange, onFound }: Props) {
  const typed = value.trim();
  const [searched] = useDebouncedValue(typed, TYPING_PAUSE_MS);
  const [company] = useDebouncedValue(companyCode.trim(), TYPING_PAUSE_MS);
  const isCnpj = isTypedAsCnpj(typed);
  // Both settled texts are part of the key, so correcting the company code searches again for the
  // same customer.
  const lookup = useQuery({
    queryKey: ['lookup-cliente-b2b', searched, company],
    reads: [],
    queryFn: () => lookupCliente(searched, company),
    enabled: searched.length >= SHORTEST_SEARCH,
    retry: false,
    // A CNPJ is long: the name found for its first digits stays until the next answer.
    placeholderData: isCnpj ? keepPreviousData : undefined,
  });
  // A code must equal the searched text: going from C0001 to C00012 hides the old name at once. A
  // CNPJ keeps its name during the pause.
  const isCurrent = typed.length >= SHORTEST_SEARCH && (isCnpj || typed === searched);
  // After an error no name is shown, even if older data is still held.
  const cliente = isCurrent && !lookup.isError ? (lookup.data ?? null) : null;
  const clienteId = cliente?.id;

  // The parent passes a new onFound on each render. As an effect event it stays out of the
  // dependencies, so the effect runs when the id changes and not on every render.
  const tellFound = useEffectEvent(onFound);
  useEffect(() => {
    if (clienteId) tellFound();
  }, [clienteId]);

  const name = cliente && (cliente.nome_fantasia || cliente.razao_social);
  return (
    <div>
      <TextInput
        label="Código ou CNPJ do Cliente *"
        placeholder="Ex: C0001 ou 12.345.678/0001-90"
        name="clienteCodigo"
        autoComplete="off"
        autoCapitalize="characters"
        value={value}
        error={error}
        data-found={cliente && !error ? true : undefined}
        classNames={{ input: styles.input }}
        description={cliente || error ? undefined : 'Seu código ou CNPJ de cliente para compras'}
        inputWrapperOrder={['label', 'input', 'error', 'description']}
        onChange={({ currentTarget }) => {
          const next = currentTarget.value;
          // Counts digits without punctuation: "12" stays as typed, while "123" is formatted if it
          // reads as a CNPJ. Codes such as C0001 are meant to pass unchanged.
          const digits = next.replace(/\D/g, '').length;
          onChange(isTypedAsCnpj(next) && digits > 2 ? formatCnpj(next) : next);
        }}
        rightSection={
          lookup.isFetching ? (
            <Loader size={18} />
          ) : cliente ? (
            <IconCheck className={styles.check} size={20} />
          ) : null
        }
      />
      <div role="status">
        {cliente && (
          <div className={styles.found}>
            <strong>{name || 'Cliente encontrado'}</strong>
            {cliente.nome_fantasia && cliente.razao_social && <span>{cliente.razao_social}</span>}
          </div>
        )}
      </div>
    </div>
  );
}
