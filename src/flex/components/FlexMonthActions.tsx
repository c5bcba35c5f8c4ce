/*
 * Offers the deeds for one month of FLEX: an open month can be closed, a closed one reopened or
 * reprocessed, and either can be exported once it has closing rows. Reopening and reprocessing ask
 * for confirmation and then start a mutation, while closing goes through a form dialog that also
 * takes notes. The month's state and figures come in as props, and nothing here changes them
 * directly. The two exports share one busy flag, so they can't run side by side.
 */
import { Button, Group, Stack, Text, Textarea } from '@mantine/core';
import { IconFileTypeCsv, IconFileTypePdf, IconLock, IconLockOpen, IconRefresh } from '@tabler/icons-react';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { confirmAction } from '@/kit/dialogs/confirmAction';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { todayKey } from '@/shared/dates';
import { notice } from '@/shared/notices';
import { saveCloseCsv, saveClosePdf } from '../data/closeFiles';
import {
  type FlexClose,
  type FlexMonthSummary,
  useCloseFlexMonth,
  useReopenFlexMonth,
  useReprocessFlexMonth,
} from '../data/monthClose';
import { monthNameOf } from '../rules/months';
import styles from './flex.module.css';

/**
 * The month is a year and month key such as "2025-03": its first four characters are shown as the
 * year, and the whole is compared with the first seven of today's key.
 */
type ActionsProps = {
  month: string;
  isClosed: boolean;
  /** Unknown while it can't be read. */
  people: number | undefined;
  /**
   * The rows that go into both reports. With an empty list both export buttons are disabled.
   */
  closes: readonly FlexClose[];
  /**
   * Needed by the PDF alone, so while it is missing the CSV can still be exported.
   */
  summary?: FlexMonthSummary;
};

/** Closes, reopens and takes anew the figures of a month, and hands out its report. */
export function FlexMonthActions({ month, isClosed, people, closes, summary }: ActionsProps) {
  const [isClosing, setIsClosing] = useState(false);
  // One flag for both formats: while either file is being made, both buttons are disabled.
  const [isExporting, setIsExporting] = useState(false);
  const reopen = useReopenFlexMonth();
  const reprocess = useReprocessFlexMonth();
  // Used in the two confirmation messages, so the reader sees which month is meant before
  // agreeing.
  const named = `${monthNameOf(month)}/${month.slice(0, 4)}`;

  // Takes the saving as a function, not as a running promise, so that it starts after the busy
  // flag is set and a failure lands in the catch below, even one thrown before the first await.
  async function exportAs(type: 'CSV' | 'PDF', save: () => Promise<unknown>) {
    setIsExporting(true);
    try {
      await save();
      notice.success(`${type} exportado com sucesso`);
    } catch (error) {
      console.error(error);
      notice.error(`Erro ao exportar ${type}`);
    }
    // Reached after success and failure alike, because the catch doesn't throw again. Without it
    // the buttons would stay disabled after an export.
    setIsExporting(false);
  }
  async function askToReopen() {
    const isSure = await confirmAction({
      title: 'Reabrir Mês?',
      message: `Isso permitirá novas movimentações em ${named}. Os dados de fechamento serão removidos até o próximo fechamento.`,
      confirmLabel: 'Reabrir Mês',
      danger: true,
    });
    // A refusal ends here with nothing changed. The mutation isn't awaited: its pending state
    // shows as loading on the button.
    if (isSure) reopen.mutate(month);
  }
  async function askToReprocess() {
    const isSure = await confirmAction({
      title: 'Reprocessar Fechamento?',
      message: `Isso irá recalcular todos os saldos de ${named} com base nas transações atuais de todos os usuários. Útil caso haja correções retroativas.`,
      confirmLabel: 'Reprocessar',
    });
    if (isSure) reprocess.mutate(month);
  }

  // The non-null assertion on the summary in the PDF button holds because that button is disabled
  // without one. The close dialog stands outside the choice between open and closed months, so it
  // stays mounted when a month changes from one to the other.
  return (
    <div className={styles.deeds}>
      {isClosed ? (
        <>
          <Button
            variant="default"
            leftSection={<IconLockOpen size={18} aria-hidden />}
            loading={reopen.isPending}
            onClick={askToReopen}
          >
            Reabrir Mês
          </Button>
          <Button
            variant="default"
            leftSection={<IconRefresh size={18} aria-hidden />}
            loading={reprocess.isPending}
            onClick={askToReprocess}
          >
            Reprocessar
          </Button>
        </>
      ) : (
        <Button leftSection={<IconLock size={18} aria-hidden />} onClick={() => setIsClosing(true)}>
          Fechar Mês
        </Button>
      )}
      <Button
        variant="default"
        leftSection={<IconFileTypeCsv size={18} aria-hidden />}
        disabled={isExporting || closes.length === 0}
        onClick={() => exportAs('CSV', () => saveCloseCsv(month, closes))}
      >
        Exportar CSV
      </Button>
      <Button
        variant="default"
        leftSection={<IconFileTypePdf size={18} aria-hidden />}
        disabled={isExporting || closes.length === 0 || !summary}
        onClick={() => exportAs('PDF', () => saveClosePdf(month, closes, summary!))}
      >
        Exportar PDF
      </Button>
      <CloseDialog month={month} people={people} opened={isClosing} onClose={() => setIsClosing(false)} />
    </div>
  );
}

/**
 * Asks for the confirmation of a closing and sends the month with its notes. A closing in the
 * running month is allowed, but a hint is added: on 2025-03-14 today's key is cut to "2025-03",
 * which matches that month and no earlier one.
 */
function CloseDialog({
  month,
  people,
  opened,
  onClose,
}: {
  month: string;
  people: number | undefined;
  opened: boolean;
  onClose: () => void;
}) {
  // Kept outside the form dialog's children, so notes typed before a cancel are still there on
  // reopening.
  const [notes, setNotes] = useState('');
  const close = useCloseFlexMonth();
  return (
    <FormDialog
      opened={opened}
      onClose={onClose}
      title={
        <Group gap="xs" wrap="nowrap">
          <IconLock size={20} aria-hidden />
          Fechar Mês {monthNameOf(month)}/{month.slice(0, 4)}
        </Group>
      }
      submitLabel="Confirmar Fechamento"
      changed={false}
      onSubmit={() =>
        closeWhenDone(close.mutateAsync({ month, notes }), () => {
          // Cleared in the callback given to closeWhenDone rather than on submit, so that the
          // notes don't pass into the next closing.
          setNotes('');
          onClose();
        })
      }
    >
      <Stack gap="md">
        <Text>
          Esta ação irá consolidar as movimentações FLEX de todos os {people} usuários com verba. Após o
          fechamento, novas movimentações serão registradas no próximo mês.
        </Text>
        {month === todayKey().slice(0, 7) && (
          <Text c="dimmed" fz="sm">
            Este mês ainda está em curso. Para que ele inclua o que vier até o fim, feche-o só depois, ou use
            “Reabrir Mês” e feche-o de novo.
          </Text>
        )}
        <Textarea
          label="Observações (opcional)"
          placeholder="Adicione observações sobre este fechamento..."
          rows={3}
          maxLength={2000}
          value={notes}
          onChange={(event) => setNotes(event.currentTarget.value)}
        />
      </Stack>
    </FormDialog>
  );
}
