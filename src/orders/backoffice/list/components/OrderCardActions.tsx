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
import { errorMessageOf } from '@/shared/errors';
import { notice } from '@/shared/notices';
import { orderDocuments } from '../../documents/components/useOrderDocuments';
import { WhatsAppShareDialog } from '../../documents/components/WhatsAppShareDialog';
import { whatsAppLink } from '../../documents/rules/whatsApp';
import { AbrirChamadoDialog } from '../../tickets/components/AbrirChamadoDialog';
import type { PedidoListRow } from '../rules/orderRow';
import styles from './orders.module.css';

type Prepared = { message: string; pdfUrl: string; telefone: string };

/** Browsers let a page write to the clipboard only right after a tap, so the text may still be on its way. */
async function copyWhenReady(text: Promise<string>): Promise<void> {
  if (typeof ClipboardItem !== 'function') return navigator.clipboard.writeText(await text);
  const blob = text.then((ready) => new Blob([ready], { type: 'text/plain' }));
  await navigator.clipboard.write([new ClipboardItem({ 'text/plain': blob })]);
}

const reasonOf = (error: unknown) => {
  const described = (error as { error_description?: unknown } | null)?.error_description;
  if (error instanceof Error && error.message) return error.message;
  return typeof described === 'string' ? described : errorMessageOf(error);
};

/** What can be done with an order without opening it. */
export function OrderCardActions({ order }: { order: PedidoListRow }) {
  const { id, numero, cliente_nome, cliente_id } = order;
  const [prepared, setPrepared] = useState<Prepared | null>(null);
  // Mounted from its first use on: a list of hundreds of cards would otherwise carry as many dialogs.
  const [ticket, setTicket] = useState<'unused' | 'open' | 'closed'>('unused');

  async function copyLink() {
    try {
      await copyWhenReady(orderDocuments().then(({ uploadOrderPDF }) => uploadOrderPDF(id, numero)));
      notice.success('Link do PDF copiado!');
    } catch (error) {
      console.error(error);
      notice.error('Erro ao copiar link do PDF');
    }
  }

  async function prepareMessage() {
    try {
      setPrepared(await (await orderDocuments()).prepareWhatsAppMessage(id));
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

  async function send(message: string, telefone: string) {
    (await orderDocuments()).openWhatsApp(whatsAppLink(message, telefone));
    setPrepared(null);
  }

  return (
    <div className={styles.actions}>
      <BusyIcon label="Copiar link do PDF" icon={IconLink} run={copyLink} />
      <BusyIcon label="Compartilhar via WhatsApp" icon={IconBrandWhatsapp} run={prepareMessage} />
      <BusyIcon label="Baixar PDF" icon={IconDownload} run={download} />
      <ActionIcon
        aria-label="Abrir chamado operacional"
        title="Abrir chamado operacional"
        onClick={() => setTicket('open')}
      >
        <IconTicket size={20} aria-hidden />
      </ActionIcon>
      <IconChevronRight size={18} className={styles.chevron} aria-hidden />
      {prepared && (
        <WhatsAppShareDialog open onOpenChange={() => setPrepared(null)} onSend={send} {...prepared} />
      )}
      {ticket !== 'unused' && (
        <AbrirChamadoDialog
          open={ticket === 'open'}
          onOpenChange={(open) => setTicket(open ? 'open' : 'closed')}
          defaultPedidoId={id}
          defaultPedidoNumero={numero}
          defaultPedidoClienteNome={cliente_nome}
          defaultClienteId={cliente_id ?? undefined}
        />
      )}
    </div>
  );
}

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
