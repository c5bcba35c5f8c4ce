/*
 * Holds form pieces for a shop's settings: the input for its address, a row of colour inputs and
 * the definitions of the delivery fields. They keep no state; values come from the caller and
 * changes go back to it.
 */
import { ColorInput, SimpleGrid, TextInput } from '@mantine/core';
import type { RecordField } from '@/shared/recordForm';
import { typedSlug } from '../../rules/address';

type SlugProps = { label: string; value: string; onChange: (slug: string) => void; placeholder?: string };

/** The end of the shop's address; signs that no address can hold never appear. */
export const SlugField = ({ onChange, ...field }: SlugProps) => (
  <TextInput
    {...field}
    required
    autoCapitalize="none"
    leftSection="/loja/"
    leftSectionWidth={58}
    onChange={(event) => onChange(typedSlug(event.currentTarget.value))}
  />
);

type ColorsProps<Name extends string> = {
  colors: readonly (readonly [name: Name, label: string])[];
  values: Record<Name, string>;
  onChange: (changes: Partial<Record<Name, string>>) => void;
};

/**
 * Each input reports only its own colour, so the caller has to merge the change into its values.
 * TypeScript widens a computed key of a generic type, hence the cast. From the xs width on, all
 * colours share one row.
 */
export const ShopColors = <Name extends string>({ colors, values, onChange }: ColorsProps<Name>) => (
  <SimpleGrid cols={{ base: 1, xs: colors.length }}>
    {colors.map(([name, label]) => (
      <ColorInput
        key={name}
        label={label}
        value={values[name]}
        onChange={(color) => onChange({ [name]: color } as Partial<Record<Name, string>>)}
      />
    ))}
  </SimpleGrid>
);

type Delivery = { taxa_entrega: number | null; raio_entrega_km: number | null };

/**
 * The labels are the caller's, while the limits stay the same: the radius starts at 0 and takes
 * one decimal digit, such as 2.5.
 */
export const deliveryFields = (feeLabel: string, radiusLabel: string): RecordField<Delivery>[] => [
  { name: 'taxa_entrega', label: feeLabel, kind: 'money', half: true },
  { name: 'raio_entrega_km', label: radiusLabel, kind: 'decimal', min: 0, maxDigits: 1, half: true },
];
