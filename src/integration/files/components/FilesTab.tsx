/*
 * Shows the section whose button opens the CSV import dialog. Only whether the dialog is open is
 * held here; the setter goes down with it, so that the dialog can close itself. The file, the
 * mapping and the progress are not kept in this component.
 */
import { Button, Text } from '@mantine/core';
import { IconUpload } from '@tabler/icons-react';
import { useState } from 'react';
import { Section } from '@/kit/page/Section';
import { CsvImportDialog } from './CsvImportDialog';

export function FilesTab() {
  const [isImporting, setIsImporting] = useState(false);
  return (
    <Section
      title="Importar Arquivos CSV/TXT"
      description="Faça upload de arquivos CSV com mapeamento de campos para importar dados diretamente"
    >
      <Text>
        Selecione um arquivo CSV ou TXT, configure o mapeamento dos campos e importe os dados nas tabelas do
        sistema.
      </Text>
      <Button
        leftSection={<IconUpload size={18} aria-hidden />}
        style={{ alignSelf: 'flex-start' }}
        onClick={() => setIsImporting(true)}
      >
        Importar Arquivo CSV
      </Button>
      <CsvImportDialog open={isImporting} onOpenChange={setIsImporting} />
    </Section>
  );
}
