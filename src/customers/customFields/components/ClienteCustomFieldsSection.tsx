import { Stack, Title } from '@mantine/core';
import { IconListDetails } from '@tabler/icons-react';
import type { Json } from '@/backend/types';
import { QueryState } from '@/kit/lists/QueryState';
import { useCustomFields } from '../data/customFields';
import { type CustomFieldValues, camposToCustomFieldValues, storedObject } from '../rules/customField';
import { CustomFieldInput } from './CustomFieldInput';

type Props = {
  /** What the customer's row holds; none for a new customer. */
  stored?: Json;
  /** What was typed, by field id; it stands over the stored values. */
  values: CustomFieldValues;
  onChange: (fieldId: string, value: unknown) => void;
};

/** The company's own fields in the customer's form; nothing at all where there are none. */
export function ClienteCustomFieldsSection({ stored, values, onChange }: Props) {
  const query = useCustomFields('cliente');
  // Nor how old the copy on the device is.
  if (query.data?.length === 0) return null;
  return (
    <QueryState query={query} loading={<span />}>
      {(fields) => {
        const shown = { ...camposToCustomFieldValues(fields, storedObject(stored)), ...values };
        return (
          <Stack gap="md">
            <Title order={3} size="h4" style={{ display: 'flex', alignItems: 'center', gap: 8 }}>
              <IconListDetails size={20} aria-hidden />
              Campos Personalizados
            </Title>
            {fields.map((field) => (
              <CustomFieldInput
                key={field.id}
                field={field}
                value={shown[field.id]}
                onChange={(value) => onChange(field.id, value)}
              />
            ))}
          </Stack>
        );
      }}
    </QueryState>
  );
}
