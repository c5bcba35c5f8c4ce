/*
 * Puts label, description and error around the code field and loads the editor only when one is
 * first drawn. Until then a skeleton of the same minimum height holds its place. Edits are marked
 * as form changes on their way to the caller.
 */
import { Input, Skeleton } from '@mantine/core';
import { lazy, Suspense, useId } from 'react';
import { useMarkChanged } from '@/kit/dialogs/formChanges';
import { useBiQuery } from '../data/useBiQuery';
import type { SqlCatalog } from '../rules/biReply';

/**
 * lazy expects a default export, so the named one is wrapped as such.
 */
const CodeField = lazy(async () => ({ default: (await import('./CodeField')).CodeField }));

type Props = {
  label: string;
  hideLabel?: boolean;
  description?: string;
  error?: string;
  value: string;
  onChange: (text: string) => void;
  placeholder?: string;
  minHeight?: number;
  /** The company's own tables by default. */
  catalog?: SqlCatalog;
  /** Ctrl+Enter, or Cmd+Enter. */
  onRun?: () => void;
};

/** A field for SQL that knows the tables, their columns and the aliases typed. */
export function SqlEditor({ label, hideLabel, description, error, minHeight = 120, ...field }: Props) {
  const id = useId();
  // Called even when a catalog is given, as hooks may not be conditional; it sends nothing until
  // asked.
  const own = useBiQuery();
  const markChanged = useMarkChanged();
  return (
    <Input.Wrapper
      label={hideLabel ? undefined : label}
      labelElement="div"
      description={description}
      error={error}
      id={id}
    >
      <Suspense fallback={<Skeleton height={minHeight} />}>
        <CodeField
          {...field}
          label={label}
          minHeight={minHeight}
          isInvalid={!!error}
          catalog={field.catalog ?? own}
          onChange={(text) => {
            // This handler stands after the spread props and so replaces the caller's onChange,
            // which it then calls itself.
            markChanged();
            field.onChange(text);
          }}
        />
      </Suspense>
    </Input.Wrapper>
  );
}
