import { CloseButton, TextInput } from '@mantine/core';
import { IconSearch } from '@tabler/icons-react';
import { useEffect, useRef, useState } from 'react';
import { useTypedUpdate } from './useTypedUpdate';

type Props = {
  label?: string;
  value: string;
  onChange: (value: string) => void;
  placeholder?: string;
  autoFocus?: boolean;
  disabled?: boolean;
};

/**
 * Letters appear at once, however heavy the list that they filter: the list follows when there is time.
 * No timer needed around `onChange`.
 */
export function SearchField({
  label = 'Buscar',
  value,
  onChange,
  placeholder = label,
  autoFocus,
  disabled,
}: Props) {
  const [text, setText] = useState(value);
  const sent = useRef<string[]>([]);
  const update = useTypedUpdate();

  // A value that was not typed here (filters cleared, another address) replaces the text; an echo does not,
  // as more letters may have been typed since.
  useEffect(() => {
    const echo = sent.current.indexOf(value);
    if (echo >= 0) sent.current.splice(0, echo + 1);
    else {
      sent.current = [];
      setText(value);
    }
  }, [value]);

  function change(next: string) {
    sent.current.push(next);
    update(
      () => setText(next),
      () => onChange(next),
    );
  }

  return (
    <TextInput
      type="search"
      role="searchbox"
      aria-label={label}
      placeholder={placeholder}
      value={text}
      onChange={(event) => change(event.currentTarget.value)}
      autoFocus={autoFocus}
      disabled={disabled}
      autoComplete="off"
      enterKeyHint="search"
      leftSection={<IconSearch size={18} aria-hidden />}
      rightSection={text && <CloseButton size={32} aria-label="Limpar busca" onClick={() => change('')} />}
    />
  );
}
