/*
 * Creates or edits a company, depending on whether a tenant is given. RecordDialog gets the
 * defaults, the stored record and the conversion to columns, and hands its form to the child
 * function, which draws the fields.
 */
import { Text } from '@mantine/core';
import type { Tenant } from '@/access/rules/tenant';
import { RecordDialog } from '@/kit/records/RecordDialog';
import { RecordFields } from '@/kit/records/RecordFields';
import { useCreateTenant, useUpdateTenant } from '../data/tenants';
import { tenantColumns, tenantDefaults, tenantFields } from '../rules/tenants';

/**
 * Holds the hooks themselves, uncalled, for RecordDialog to use. Standing outside the component,
 * the object is the same at every render.
 */
const writes = { useCreate: useCreateTenant, useUpdate: useUpdateTenant };

type Props = { open: boolean; onOpenChange: (open: boolean) => void; tenant: Tenant | null };

export const TenantDialog = ({ open, onOpenChange, tenant }: Props) => (
  <RecordDialog
    open={open}
    onOpenChange={onOpenChange}
    titles={['Novo Tenant', 'Editar Tenant']}
    fields={[]}
    checkedFields={tenantFields}
    defaults={tenantDefaults}
    stored={tenant}
    toColumns={tenantColumns}
    writes={writes}
  >
    {(form) => (
      <>
        <Text c="dimmed">
          {tenant
            ? 'Atualize as informações do tenant'
            : 'Crie um novo tenant para isolar dados entre empresas'}
        </Text>
        <RecordFields fields={tenantFields} {...form} />
      </>
    )}
  </RecordDialog>
);
