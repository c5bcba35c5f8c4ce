import { TextInput, type TextInputProps } from '@mantine/core';
import { useLayoutEffect, useRef } from 'react';
import {
  digitsOf,
  formatCep,
  formatCnpj,
  formatCpf,
  formatCpfOrCnpj,
  formatPhone,
  isValidCep,
  isValidCnpj,
  isValidCpf,
  isValidCpfOrCnpj,
  isValidPhone,
} from '@/shared/documents';

const masks = {
  cpf: { format: formatCpf, isValid: isValidCpf, example: '000.000.000-00', failure: 'CPF inválido' },
  cnpj: { format: formatCnpj, isValid: isValidCnpj, example: '00.000.000/0000-00', failure: 'CNPJ inválido' },
  cpfCnpj: {
    format: formatCpfOrCnpj,
    isValid: isValidCpfOrCnpj,
    example: 'CPF ou CNPJ',
    failure: 'CPF ou CNPJ inválido',
  },
  phone: {
    format: formatPhone,
    isValid: isValidPhone,
    example: '(00) 00000-0000',
    failure: 'Telefone incompleto',
  },
  cep: { format: formatCep, isValid: isValidCep, example: '00000-000', failure: 'CEP incompleto' },
};

export type MaskName = keyof typeof masks;

/** The text to show under the field, or null; an empty field is no fault here. */
export const maskError = (mask: MaskName, text: string) =>
  digitsOf(text) === '' || masks[mask].isValid(text) ? null : masks[mask].failure;

type Props = Omit<TextInputProps, 'value' | 'defaultValue' | 'onChange' | 'type'> & {
  mask: MaskName;
  /** With or without punctuation. */
  value: string;
  /** The text as shown, and its bare digits. */
  onChange: (text: string, digits: string) => void;
};

/** Puts the points and dashes of a document, telephone or postal code while it is typed. */
export function MaskedField({ mask, value, onChange, ...input }: Props) {
  const { format, example } = masks[mask];
  const field = useRef<HTMLInputElement>(null);
  const digitsBeforeCaret = useRef<number | null>(null);
  const text = format(value);

  // The browser puts the caret at the end of a text that was rewritten; bring it back to the same digit.
  useLayoutEffect(() => {
    const wanted = digitsBeforeCaret.current;
    digitsBeforeCaret.current = null;
    if (wanted === null || !field.current || document.activeElement !== field.current) return;
    let position = 0;
    for (let seen = 0; position < text.length && seen < wanted; position++) {
      if (/\d/.test(text[position]!)) seen++;
    }
    field.current.setSelectionRange(position, position);
  });

  return (
    <TextInput
      inputMode={mask === 'phone' ? 'tel' : 'numeric'}
      {...input}
      placeholder={input.placeholder ?? example}
      ref={field}
      value={text}
      onChange={(event) => {
        const { value: typed, selectionStart } = event.currentTarget;
        digitsBeforeCaret.current = digitsOf(typed.slice(0, selectionStart ?? typed.length)).length;
        const next = format(typed);
        onChange(next, digitsOf(next));
      }}
    />
  );
}
