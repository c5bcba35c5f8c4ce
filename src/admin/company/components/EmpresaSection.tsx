/*
 * Puts together the company page: the code for joining, the import of a backup, the logo and the
 * company's data. Only the data are inside CompanyForm and saved by its button; logo and import
 * stand outside it and work on their own. `companyFields` goes both to CompanyForm, which checks
 * and saves by it, and to RecordFields, which draws the inputs, so the two must keep getting the
 * same list.
 */
import { Button, Group, Text } from '@mantine/core';
import { IconFileImport } from '@tabler/icons-react';
import { useState } from 'react';
import { useTenant } from '@/access/data/TenantProvider';
import { CopyTextButton } from '@/kit/marks/CopyTextButton';
import { Section } from '@/kit/page/Section';
import { RecordFields } from '@/kit/records/RecordFields';
import { JsonBackupImportDialog } from '../../backup/components/JsonBackupImportDialog';
import { companyFields, emptyCompany } from '../rules/companyData';
import { CompanyForm } from './CompanyForm';
import styles from './EmpresaSection.module.css';
import { LogoPicker } from './LogoPicker';

/** Who the company is, how its people join it, and where its data come from. */
export function EmpresaSection() {
  // The section with the joining code is left out while there is no tenant, or when its slug is
  // empty.
  const { tenant } = useTenant();
  // Opens and closes the import dialog. The dialog stays mounted while closed and resets its own
  // step on closing, so this flag is all the page has to keep.
  const [isImporting, setIsImporting] = useState(false);
  return (
    <>
      {tenant?.slug && (
        <Section title="Código para Auto-Cadastro">
          <Group gap="xs">
            <code className={styles.code}>{tenant.slug}</code>
            <CopyTextButton
              text={tenant.slug}
              label="Copiar código"
              success="Código copiado!"
              failure="Erro ao copiar"
            />
          </Group>
          <Text c="dimmed" size="sm">
            Compartilhe este código com vendedores e clientes B2B para que possam se cadastrar na sua empresa.
          </Text>
        </Section>
      )}
      <Section title="Importar Dados">
        <Group gap="sm">
          <Button
            variant="default"
            leftSection={<IconFileImport size={18} aria-hidden />}
            onClick={() => setIsImporting(true)}
          >
            Importar JSON (Dump)
          </Button>
          <Text c="dimmed" size="sm">
            Importe produtos e clientes de um arquivo JSON de backup
          </Text>
        </Group>
      </Section>
      <Section title="Logo da Empresa">
        <LogoPicker />
      </Section>
      <CompanyForm fields={companyFields} defaults={emptyCompany}>
        {(form) => (
          <Section title="Dados da Empresa">
            <RecordFields fields={companyFields} {...form} />
          </Section>
        )}
      </CompanyForm>
      <JsonBackupImportDialog open={isImporting} onOpenChange={setIsImporting} />
    </>
  );
}
