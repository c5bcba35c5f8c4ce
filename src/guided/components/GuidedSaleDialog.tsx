import type { GuidedSale } from '@/calls/guidedSale';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { joinFilled } from '@/shared/text';
import { CustomerIntelligencePanel, type Person } from './CustomerIntelligencePanel';
import styles from './GuidedSaleDialog.module.css';
import { PlaybookExecutionPanel } from './PlaybookExecutionPanel';

type Props = DialogState & {
  /** Nothing where no playbook fits (any more). */
  playbook: { id: string; nome: string } | undefined;
  sale: Omit<GuidedSale, 'playbookId'>;
  /** With the customer beside the run; what he lacks comes from this person. */
  customerOf?: Person | null;
};

/** The guided run over a page. */
export function GuidedSaleDialog({ open, onOpenChange, playbook, sale, customerOf }: Props) {
  const hasCustomer = customerOf !== undefined && sale.clienteId;
  return (
    <ViewDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title={joinFilled(['Venda Guiada', playbook?.nome], ' — ')}
      size={hasCustomer ? '64rem' : 'lg'}
    >
      {playbook && (
        <div className={hasCustomer ? styles.both : undefined}>
          <PlaybookExecutionPanel {...sale} playbookId={playbook.id} />
          {hasCustomer && <CustomerIntelligencePanel clienteId={hasCustomer} fallbackContact={customerOf} />}
        </div>
      )}
    </ViewDialog>
  );
}
