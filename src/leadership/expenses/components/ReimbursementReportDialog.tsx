/*
 * Gathers the expenses of a period, optionally of one supervisor, and makes a reimbursement PDF of
 * them. The chosen dates and supervisor form the filters, these drive the query, and its rows
 * serve both as preview and as the content of the report. On submit the PDF is built, the report
 * is recorded with the ids of the same expenses, and only then is the file given to the user.
 */
import { Text } from '@mantine/core';
import { useState } from 'react';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { DateField } from '@/kit/fields/DateField';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { SelectField } from '@/kit/pickers/SelectField';
import { type DayKey, formatDate } from '@/shared/dates';
import type { VendedorId } from '@/shared/ids';
import { formatMoney } from '@/shared/money';
import { saveFile } from '@/shared/saveFile';
import { reimbursementPdf } from '../data/reimbursementPdf';
import { useCreateExpenseReport, useExpensesForReport, useReportSupervisors } from '../data/reports';
import { sumOf } from '../rules/expense';

export function ReimbursementReportDialog({ open, onOpenChange }: DialogState) {
  // Both dates start empty, and no list or total appears until both are chosen. The end field
  // takes the start date as its minimum.
  const [startDate, setStartDate] = useState<DayKey | null>(null);
  const [endDate, setEndDate] = useState<DayKey | null>(null);
  // Null means no restriction to one supervisor, as the placeholder of the field says.
  const [supervisorId, setSupervisorId] = useState<VendedorId | null>(null);
  // One missing date makes the whole filter null, which is the single sign used below for an
  // unfinished choice.
  const filters = startDate && endDate ? { startDate, endDate, supervisorId } : null;
  // Called on every render, even with null, because hooks may not be skipped.
  const expenses = useExpensesForReport(filters);
  const supervisors = useReportSupervisors();
  const create = useCreateExpenseReport();
  // Tied to the filters as well as to the data, so rows cannot count while a date is missing. An
  // empty list disables the submit button, hence no report without expenses.
  const listed = filters ? (expenses.data ?? []) : [];

  async function generate() {
    // Also narrows the type, so the filters are known to be complete for the PDF and the record.
    if (!filters) return;
    // Written first and handed over last: whoever holds the paper can be sure that it was recorded.
    const { blob, name } = await reimbursementPdf(listed, filters);
    try {
      // Records exactly the rows that were put into the PDF, taken from the same `listed`, so
      // paper and record cover the same expenses.
      await create.mutateAsync({ expenseIds: listed.map(({ id }) => id), filters });
    } catch (error) {
      // Leaves before the file is handed over. The dialog stays open with its choices, and the
      // user can submit again.
      return console.error('Error generating report:', error);
    }
    await saveFile(blob, name, 'Relatório de Reembolso');
    // Closing and clearing happen only after the file was handed over. The state is reset by hand
    // since closing merely changes `open` and need not unmount the component; otherwise the next
    // opening could start with the old period.
    onOpenChange(false);
    setStartDate(null);
    setEndDate(null);
    setSupervisorId(null);
  }

  return (
    <FormDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title="Gerar Relatório de Reembolso"
      submitLabel="Gerar PDF"
      submitDisabled={listed.length === 0}
      changed={false}
      onSubmit={generate}
    >
      <Text size="sm" c="dimmed">
        Selecione o período e filtros para gerar o relatório. Apenas despesas aprovadas que ainda não foram
        incluídas em relatórios anteriores serão listadas.
      </Text>
      <DateField label="Data Inicial" placeholder="Selecionar" value={startDate} onChange={setStartDate} />
      <DateField
        label="Data Final"
        placeholder="Selecionar"
        value={endDate}
        min={startDate ?? undefined}
        onChange={setEndDate}
      />
      <SelectField
        label="Supervisor"
        placeholder="Todos os supervisores"
        clearable
        query={supervisors}
        toOption={({ id, nome, codigo }) => ({ value: id, label: `${nome} (${codigo})` })}
        value={supervisorId}
        onChange={(id) => setSupervisorId(id as VendedorId | null)}
      />
      {filters && (
        <QueryState
          query={expenses}
          empty={{ title: 'Nenhuma despesa aprovada encontrada para este período' }}
        >
          {(rows) => (
            <div>
              <div className={parts.line} data-spread>
                Despesas encontradas: <strong>{rows.length}</strong>
              </div>
              <div className={parts.line} data-spread>
                Total para reembolso: <strong>{formatMoney(sumOf(rows))}</strong>
              </div>
              <div style={{ maxHeight: 200, overflowY: 'auto', marginTop: 8 }}>
                {rows.map((expense) => (
                  <div key={expense.id} className={parts.line} data-spread>
                    <span>
                      {expense.category_name}
                      <p className={parts.quiet}>
                        {formatDate(expense.expense_date)} • {expense.supervisor_name}
                      </p>
                    </span>
                    <span data-figures>{formatMoney(expense.amount)}</span>
                  </div>
                ))}
              </div>
            </div>
          )}
        </QueryState>
      )}
    </FormDialog>
  );
}
