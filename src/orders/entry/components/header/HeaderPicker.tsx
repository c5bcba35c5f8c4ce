/*
 * Draws a labelled choice that opens a searchable list, fitted to the width of the window. The
 * chosen value belongs to the caller and comes back as a prop after onPick; only the open state
 * lives here. The optional query does not supply the options, it just tells an empty list apart
 * from one that is loading or could not be read. The field also marks itself as an obstacle while
 * its value is missing or refused, which is how the hint about the order's first obstacle finds
 * it.
 */
import { Input } from '@mantine/core';
import { useId } from '@mantine/hooks';
import { type ReactNode, useState } from 'react';
import { useIsBelowDesktop } from '@/kit/page/useIsBelowDesktop';
import { ListFailure } from '@/kit/pickers/ListFailure';
import { PickerPanel } from '@/kit/pickers/PickerPanel';
import type { PickerOption } from '@/kit/pickers/pickerOptions';
import { ResponsiveCombobox } from '@/kit/pickers/ResponsiveCombobox';
import type { QueryLike } from '@/shared/queryLike';
import styles from './header.module.css';

type Props = {
  /**
   * Also the mark by which ObstacleHint finds this field: it looks for the label inside the
   * obstacle's text, respecting case, and presses the first button here. A label reworded on one
   * side alone breaks that link.
   */
  label: string;
  required?: boolean;
  /** What is chosen here, with its article: "a tabela". */
  noun: `${'a' | 'o'} ${string}`;
  /** In the sheet's title, where it has more room. */
  longNoun?: string;
  /**
   * An empty string means that nothing is chosen.
   */
  value: string;
  /** What is chosen, in words. */
  text: string | null;
  searchPlaceholder?: string;
  emptyText?: string;
  options: readonly PickerOption[];
  /** Where the options come from: while they are missing, the list says why. */
  read?: QueryLike<unknown>;
  onPick: (value: string) => void;
  disabled?: boolean;
  /** What is chosen may not stay so. */
  isRefused?: boolean;
  note?: ReactNode;
};

/** One choice of the order's header. */
export function HeaderPicker({
  label,
  required,
  noun,
  longNoun,
  value,
  text,
  searchPlaceholder,
  emptyText,
  options,
  read,
  onPick,
  disabled,
  isRefused,
  note,
}: Props) {
  // Drops the article and the space: "a tabela" gives "tabela". The article itself still picks the
  // gender of the default text for an empty list.
  const name = noun.slice(2);
  const id = useId();
  const isCompact = useIsBelowDesktop();
  const [opened, setOpened] = useState(false);
  // Without a query the options count as read. Data that is already there keeps the list usable
  // even if a later refresh fails.
  const isUnread = read !== undefined && read.data === undefined;
  // A paused query is waiting for the network and reports no error, so without this case the list
  // would show as loading for as long as the device is offline.
  const isFailed = isUnread && (read.isError || read.fetchStatus === 'paused');
  return (
    <Input.Wrapper
      id={id}
      label={label}
      withAsterisk={required}
      labelElement="div"
      labelProps={{ id: `${id}-label` }}
      // Nothing here may stay open.
      data-obstacle={!value || isRefused ? label : undefined}
    >
      <ResponsiveCombobox
        id={id}
        aria-labelledby={`${id}-label ${id}`}
        compact={isCompact}
        open={opened}
        onOpenChange={setOpened}
        title={`Selecionar ${longNoun ?? name}`}
        disabled={disabled}
        label={<span className={text ? undefined : styles.prompt}>{text || `Selecione ${noun}`}</span>}
      >
        <PickerPanel
          label={label}
          options={options}
          selected={value ? [value] : []}
          onPick={(option) => {
            setOpened(false);
            // Picking the current value again just closes the list, so the caller does not handle
            // a change that is none.
            if (option.value !== value) onPick(option.value);
          }}
          isLoading={isUnread && !isFailed}
          emptyText={
            isFailed ? (
              <ListFailure query={read} />
            ) : (
              (emptyText ??
              (noun.startsWith('a') ? `Nenhuma ${name} encontrada.` : `Nenhum ${name} encontrado.`))
            )
          }
          searchPlaceholder={searchPlaceholder ?? `Pesquisar ${name}...`}
          inSheet={isCompact}
        />
      </ResponsiveCombobox>
      {note}
    </Input.Wrapper>
  );
}
