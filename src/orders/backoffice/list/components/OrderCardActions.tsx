/*
 * Gives each order card its buttons for copying a PDF link, preparing a WhatsApp message,
 * downloading the PDF and opening a ticket. The first three get their functions from
 * orderDocuments when tapped, report failures as notices and show a busy state through BusyIcon.
 * The message and the ticket continue in dialogs that belong to the surrounding OrderCardDialogs,
 * so this component throws without it.
 */
import { ActionIcon } from '@mantine/core';
import {
  IconBrandWhatsapp,
  IconChevronRight,
  IconDownload,
  IconLink,
  IconTicket,
  type TablerIcon,
} from '@tabler/icons-react';
import { useState } from 'react';
import { NeedsNetwork } from '@/offline/components/NeedsNetwork';
import { errorMessageOf } from '@/shared/errors';
import { notice } from '@/shared/notices';
import { orderDocuments } from '../../documents/components/useOrderDocuments';
import type { PedidoListRow } from '../rules/orderRow';
import { useOrderCardDialogs } from './OrderCardDialogs';
import styles from './orders.module.css';

/** Browsers let a page write to the clipboard only right after a tap, so the text may still be on its way. */
async function copyWhenReady(text: Promise<string>): Promise<void> {
  // Without ClipboardItem a promise cannot be handed over, so the text has to be complete before
  // the write starts.
  if (typeof ClipboardItem !== 'function') return navigator.clipboard.writeText(await text);
  // Not awaited on purpose: write() is called while the text is still being made. If the text
  // fails, the write fails too, and copyLink reports it.
  const blob = text.then((ready) => new Blob([ready], { type: 'text/plain' }));
  await navigator.clipboard.write([new ClipboardItem({ 'text/plain': blob })]);
}

const reasonOf = (error: unknown) => {
  // The optional chaining covers a thrown null or undefined. A message of a real Error comes
  // first, then a textual error_description, then whatever errorMessageOf makes of the rest.
  const described = (error as { error_description?: unknown } | null)?.error_description;
  if (error instanceof Error && error.message) return error.message;
  return typeof described === 'string' ? described : errorMessageOf(error);
};

/** What can be done with an order without opening it. */
export function OrderCardActions({ order }: { order: PedidoListRow }) {
  const { id, numero } = order;
  const { openTicket, share } = useOrderCardDialogs();

  async function copyLink() {
    try {
      // The promise itself is passed on, because awaiting the upload here would move the clipboard
      // write away from the tap.
      await copyWhenReady(orderDocuments().then(({ uploadOrderPDF }) => uploadOrderPDF(id, numero)));
      notice.success('Link do PDF copiado!');
    } catch (error) {
      console.error(error);
      notice.error('Erro ao copiar link do PDF');
    }
  }

  async function prepareMessage() {
    try {
      share(await (await orderDocuments()).prepareWhatsAppMessage(id));
    } catch (error) {
      console.error('[shareWhatsApp] erro:', error);
      notice.error(`Erro ao preparar mensagem: ${reasonOf(error)}`);
    }
  }

  async function download() {
    try {
      const outcome = await (await orderDocuments()).generateOrderPDF(id);
      notice.success(
        outcome === 'compartilhado' ? 'PDF pronto — escolha como abrir ou enviar' : 'PDF gerado com sucesso!',
      );
    } catch (error) {
      console.error(error);
      notice.error('Erro ao gerar PDF');
    }
  }

  return (
    <div className={styles.actions}>
      <NeedsNetwork>
        <BusyIcon label="Copiar link do PDF" icon={IconLink} run={copyLink} />
        <BusyIcon label="Compartilhar via WhatsApp" icon={IconBrandWhatsapp} run={prepareMessage} />
        <BusyIcon label="Baixar PDF" icon={IconDownload} run={download} />
        <ActionIcon
          aria-label="Abrir chamado operacional"
          title="Abrir chamado operacional"
          onClick={() => openTicket(order)}
        >
          <IconTicket size={20} aria-hidden />
        </ActionIcon>
      </NeedsNetwork>
      <IconChevronRight size={18} className={styles.chevron} aria-hidden />
    </div>
  );
}

/**
 * A run function must handle its own errors: BusyIcon catches nothing, so a rejection would skip
 * the reset and leave the button loading.
 */
type BusyProps = { label: string; icon: TablerIcon; run: () => Promise<void> };

function BusyIcon({ label, icon: Icon, run }: BusyProps) {
  const [isBusy, setIsBusy] = useState(false);
  return (
    <ActionIcon
      aria-label={label}
      title={label}
      loading={isBusy}
      onClick={async () => {
        setIsBusy(true);
        await run();
        setIsBusy(false);
      }}
    >
      <Icon size={20} aria-hidden />
    </ActionIcon>
  );
}
