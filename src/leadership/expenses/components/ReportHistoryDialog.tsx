/*
 * Lists the reports made so far, lets the user search them and download any of them again as a
 * PDF. No finished file is fetched: `download` loads the expenses of the report and builds the
 * document anew with the same function that the creation dialog uses. Search text and the running
 * download are the only local state, and the list itself comes from the history query.
 */
import { Badge, Button, Group, Stack } from '@mantine/core';
import { IconDownload } from '@tabler/icons-react';
import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { SearchField } from '@/kit/fields/SearchField';
import { DataList } from '@/kit/lists/DataList';
import parts from '@/kit/look/parts.module.css';
import { Section } from '@/kit/page/Section';
import { formatDate, formatShortDate, formatTime } from '@/shared/dates';
import { explainFailure } from '@/shared/errors';
import { formatMoney } from '@/shared/money';
import { notice } from '@/shared/notices';
import { saveFile } from '@/shared/saveFile';
import { countOf, matchesSearch } from '@/shared/text';
import { reimbursementPdf } from '../data/reimbursementPdf';
import { type ExpenseReport, reportExpensesQuery, useExpenseReportHistory } from '../data/reports';

export function ReportHistoryDialog({ open, onOpenChange }: DialogState) {
  const history = useExpenseReportHistory();
  const queryClient = useQueryClient();
  // Filters the loaded reports on the client, by supervisor, by author and by both ends of the
  // period. Dates are compared in their formatted form, so the user searches for them as written,
  // not as stored.
  const [search, setSearch] = useState('');
  // Holds one id, so one download runs at a time: the button of that report shows the loader while
  // the buttons of all reports are disabled.
  const [pendingId, setPendingId] = useState<string | null>(null);

  // Handles its own failures, so the button can call it without waiting for the result.
  async function download(report: ExpenseReport) {
    setPendingId(report.id);
    try {
      // Fetched on demand through the query client, because a hook cannot be called from a click.
      // The result also lands in the query cache under this report's key.
      const expenses = await queryClient.fetchQuery(reportExpensesQuery(report.id));
      // A report can outlive its expenses. Throwing here leads to the catch below, so the user
      // gets this explanation instead of an empty PDF.
      if (expenses.length === 0) throw new Error('As despesas deste relatório não existem mais.');
      // The period comes from the stored report, so the document names the dates chosen back then,
      // even if the expenses cover fewer days.
      const period = { startDate: report.period_start, endDate: report.period_end };
      const { blob, name } = await reimbursementPdf(expenses, period);
      await saveFile(blob, name, 'Relatório de Reembolso');
      // Told only after `saveFile` has finished; a failure in any step before skips it and ends in
      // the error notice.
      notice.success('PDF baixado com sucesso');
    } catch (error) {
      console.error('Error generating PDF:', error);
      // Covers loading, building and saving alike, with the reason added to the same opening
      // words.
      notice.error(`Erro ao gerar PDF: ${explainFailure(error)}`);
    } finally {
      // Runs after success and failure, since otherwise every download button would stay disabled.
      setPendingId(null);
    }
  }

  return (
    <ViewDialog opened={open} onClose={() => onOpenChange(false)} title="Histórico de Relatórios">
      <Stack>
        <SearchField value={search} onChange={setSearch} placeholder="Buscar por supervisor, período..." />
        <DataList
          query={history}
          items={(reports) =>
            reports.filter((report) =>
              matchesSearch(
                [
                  report.supervisor_name,
                  report.generated_by_name,
                  formatDate(report.period_start),
                  formatDate(report.period_end),
                ],
                search,
              ),
            )
          }
          itemKey={({ id }) => id}
          empty={{ title: 'Nenhum relatório encontrado' }}
          renderItem={(report) => (
            <Section>
              <Group gap="xs">
                <Badge variant="outline">
                  {formatShortDate(report.period_start)} - {formatShortDate(report.period_end)}
                </Badge>
                {report.supervisor_name && <Badge tt="none">{report.supervisor_name}</Badge>}
              </Group>
              <div className={parts.line} data-spread>
                <span>
                  {countOf(report.expense_count, 'despesa', 'despesas')} •{' '}
                  <strong>{formatMoney(report.total_amount)}</strong>
                  <p className={parts.quiet}>
                    Gerado por {report.generated_by_name} em {formatDate(report.created_at)} às{' '}
                    {formatTime(report.created_at)}
                  </p>
                </span>
                <Button
                  variant="default"
                  style={{ flex: 'none' }}
                  leftSection={<IconDownload size={18} aria-hidden />}
                  loading={pendingId === report.id}
                  disabled={pendingId !== null}
                  onClick={() => download(report)}
                >
                  PDF
                </Button>
              </div>
            </Section>
          )}
        />
      </Stack>
    </ViewDialog>
  );
}
