/*
 * Draws the closed field of a picker and places its list. The trigger is a button that shows
 * `text` or the placeholder, and the width of the screen decides whether `PickerOverlay` opens as
 * a dropdown or a sheet. Whether it is open, what is chosen and how the list looks come from the
 * caller; a click only asks for a change through `onOpenedChange`.
 */
import { CloseButton, InputBase, Text } from '@mantine/core';
import { useId } from '@mantine/hooks';
import { IconChevronDown } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import type { QueryLike } from '@/shared/queryLike';
import { useIsPhone } from '../page/useIsPhone';
import { ListFailure } from './ListFailure';
import { PickerOverlay } from './PickerOverlay';
import styles from './picker.module.css';

export type PickerFieldProps = {
  label: string;
  description?: ReactNode;
  error?: ReactNode;
  placeholder?: string;
  required?: boolean;
  disabled?: boolean;
  /** For a filter row, where the placeholder already says what it is. */
  hideLabel?: boolean;
};

type Props = PickerFieldProps & {
  opened: boolean;
  onOpenedChange: (opened: boolean) => void;
  /** What is chosen, in words; empty for nothing. */
  text: string;
  /**
   * With it a cross takes the place of the arrow as long as there is a text and the field is
   * enabled.
   */
  onClear?: () => void;
  /** The query behind the options, when it could not be read. */
  failed?: QueryLike<unknown>;
  /**
   * Called at each render, open or not, with true for the sheet, so it should only build elements.
   */
  children: (inSheet: boolean) => ReactNode;
};

/** The field that opens a dropdown on a desk and a sheet from below on a phone. */
export function PickerShell({
  label,
  description,
  error,
  placeholder = 'Selecione',
  required,
  disabled,
  hideLabel,
  opened,
  onOpenedChange,
  text,
  onClear,
  failed,
  children,
}: Props) {
  // The ids of label and value are made from this one, so that `aria-labelledby` reads the name of
  // the field and then the choice.
  const id = useId();
  const isPhone = useIsPhone();
  const field = (
    <InputBase
      component="button"
      type="button"
      id={id}
      label={hideLabel ? undefined : label}
      description={description}
      error={error}
      withAsterisk={required}
      disabled={disabled}
      pointer
      aria-haspopup="dialog"
      aria-expanded={opened}
      aria-labelledby={hideLabel ? undefined : `${id}-label ${id}-value`}
      aria-label={hideLabel ? `${label} ${text}`.trim() : undefined}
      classNames={{ input: styles.trigger }}
      onClick={() => onOpenedChange(!opened)}
      rightSectionPointerEvents={onClear && text ? 'all' : 'none'}
      rightSection={
        onClear && text && !disabled ? (
          <CloseButton size={32} aria-label={`Limpar ${label}`} onClick={onClear} />
        ) : (
          <IconChevronDown size={18} aria-hidden />
        )
      }
    >
      <span id={`${id}-value`} className={text ? undefined : styles.placeholder}>
        {text || placeholder}
      </span>
    </InputBase>
  );

  const picker = (
    <PickerOverlay
      {...{ opened, onOpenedChange }}
      title={label}
      trigger={field}
      asSheet={isPhone}
      sheetHeight="85dvh"
      minWidth={240}
    >
      {children(isPhone)}
    </PickerOverlay>
  );
  // A failed query is told under the field even while the list is closed, so nobody has to open it
  // to find out.
  return (
    <div>
      {picker}
      {failed && (
        <Text component="div" size="sm" c="var(--danger)" mt={4}>
          <ListFailure query={failed} />
        </Text>
      )}
    </div>
  );
}
