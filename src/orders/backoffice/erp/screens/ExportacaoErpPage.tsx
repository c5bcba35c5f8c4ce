/*
 * Lays out the ERP export as three tabs for sending, scheduling and history. Only the sending tab
 * depends on the company configuration loaded here, and QueryState hands it the row. The other two
 * tabs get nothing from the page.
 */
import { useState } from 'react';
import { useEmpresaConfig } from '@/access/data/companySettings';
import { QueryState } from '@/kit/lists/QueryState';
import { AddressTabs } from '@/kit/page/AddressTabs';
import { AppPage } from '@/shell/components/AppPage';
import { ErpExportHistory } from '../components/ErpExportHistory';
import { ErpExportSettings } from '../components/ErpExportSettings';
import { newSendDraft, type SendDraft, SendOrdersTab } from '../components/SendOrdersTab';

/** Where administrators hand orders over to the company's ERP. */
export function ExportacaoErpPage() {
  const config = useEmpresaConfig();
  // Held by the page and not by the tab, so the draft outlasts a tab whose content is unmounted.
  const [draft, setDraft] = useState(newSendDraft);
  // Merges into the latest draft, so two changes made in the same event both survive.
  const change = (changes: Partial<SendDraft>) => setDraft((before) => ({ ...before, ...changes }));
  return (
    <AppPage title="Exportação ERP" subtitle="Envia pedidos diretamente para a API do ERP (Mobiletec)">
      <AddressTabs
        label="Exportação ERP"
        tabs={[
          {
            id: 'enviar',
            label: 'Enviar pedidos',
            content: (
              <QueryState query={config}>
                {(row) => <SendOrdersTab config={row} draft={draft} change={change} />}
              </QueryState>
            ),
          },
          { id: 'agendamento', label: 'Agendamento', content: <ErpExportSettings /> },
          { id: 'historico', label: 'Histórico', content: <ErpExportHistory /> },
        ]}
      />
    </AppPage>
  );
}
