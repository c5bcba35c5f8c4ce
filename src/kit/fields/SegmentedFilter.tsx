/*
 * Draws a controlled segmented control: the caller holds the chosen value, and a press only hands
 * the new one to onChange. On a phone the control takes the full width even when fullWidth is left
 * out, and its labels get less side padding.
 */
import { SegmentedControl } from '@mantine/core';
import type { ReactNode } from 'react';
import { useIsPhone } from '../page/useIsPhone';

type Props<Value extends string> = {
  label: string;
  options: readonly { value: Value; label: ReactNode }[];
  value: Value;
  onChange: (value: Value) => void;
  fullWidth?: boolean;
};

/** Two to four views of the same thing, one always chosen. */
export function SegmentedFilter<Value extends string>({
  label,
  options,
  value,
  onChange,
  fullWidth,
}: Props<Value>) {
  // Width, alignment and padding hang on this one reading, so they change together.
  const isPhone = useIsPhone();
  return (
    <SegmentedControl<Value>
      aria-label={label}
      data={[...options]}
      value={value}
      onChange={onChange}
      fullWidth={fullWidth || isPhone}
      size="md"
      radius="md"
      transitionDuration={120}
      styles={{
        root: { alignSelf: fullWidth || isPhone ? 'stretch' : 'flex-start' },
        label: {
          fontSize: '0.9375em',
          minHeight: 38,
          display: 'grid',
          placeItems: 'center',
          ...(isPhone && { paddingInline: 6 }),
        },
      }}
    />
  );
}
