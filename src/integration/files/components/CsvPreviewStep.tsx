/*
 * Shows how the first records will look once mapped, and warns before anything is written of
 * doubtful numbers, empty required fields and repeated records. The sample is mapped here from
 * `parsed.preview`, while the warnings come ready from `checked`. The checkbox decides whether
 * lines with errors are left out or stop the whole import, and the warning about them changes its
 * wording to match.
 */
import { Alert, Checkbox, Text } from '@mantine/core';
import { useMemo } from 'react';
import { formatNumber } from '@/shared/numbers';
import { countOf } from '@/shared/text';
import { RowsTable } from '../../components/RowsTable';
import { tableLabel } from '../../rules/tables';
import type { DoubtfulNumbers } from '../rules/checkCsv';
import { fieldPlaces, mapCsvRow, numberDoubt } from '../rules/mapCsvRow';
import { skippedLines } from '../rules/skippedLines';
import type { CsvImportState } from './useCsvImport';

/**
 * A `point` doubt concerns a cell that can be read as a number, with the point taken as the
 * thousands separator: "1.500" is announced as one thousand five hundred, not one and a half. The
 * other kind is no number at all and will be stored empty.
 */
const doubtText = ({ field, kind, count, line, cell, value }: DoubtfulNumbers) =>
  kind === 'point'
    ? `${field}: o ponto separa milhares, e "${cell}" (linha ${line}) será gravado como ${formatNumber(Number(value))}. ${countOf(count, 'número está assim', 'números estão assim')}. Se for um decimal, use vírgula no arquivo.`
    : `${field}: "${cell}" (linha ${line}) não é um número e ficará vazio. ${countOf(count, 'valor está assim', 'valores estão assim')}.`;

export function CsvPreviewStep({ csv }: { csv: CsvImportState }) {
  const { parsed, mapping, checked, skipInvalid } = csv;
  // Rows, columns and doubt marks come from the same `fields`, so a mark cannot land on another
  // column than its value.
  const { rows, columns, isDoubtful } = useMemo(() => {
    const fields = fieldPlaces(parsed?.headers ?? [], mapping);
    const shown = parsed?.preview ?? [];
    const placeOf = new Map(fields.map(({ field, place }) => [field, place]));
    return {
      rows: checked ? shown.map((cells) => mapCsvRow(checked.table, cells, fields)) : [],
      columns: fields.map(({ field }) => field),
      // Judges the cell as it stands in the file, since the mapped value no longer shows how the
      // number was written. `row` indexes `shown`, which works because `rows` is mapped from it
      // one to one. An unknown column gets place -1 and so, like a missing cell, counts as empty
      // text.
      isDoubtful: (row: number, column: string) =>
        numberDoubt(column, shown[row]?.[placeOf.get(column) ?? -1] ?? '') !== null,
    };
  }, [parsed, mapping, checked]);
  // Stands after the hook, which must run on every render, and is the reason `rows` may be empty
  // above.
  if (!parsed || !checked) return null;
  return (
    <>
      <Text fw={600}>Visualização dos primeiros {rows.length} registros após mapeamento</Text>
      <RowsTable label="Registros após mapeamento" rows={rows} columns={columns} isDoubtful={isDoubtful} />
      {checked.doubts.length > 0 && (
        <Alert color="yellow" title="Confira os números">
          {checked.doubts.map((doubt) => (
            <div key={`${doubt.field} ${doubt.kind}`}>{doubtText(doubt)}</div>
          ))}
        </Alert>
      )}
      {checked.invalid.length > 0 && (
        <Alert color="yellow">
          {skipInvalid
            ? skippedLines(checked.invalid, true)[0]!.replace('ignoradas', 'a ignorar')
            : `${countOf(checked.invalid.length, 'linha tem', 'linhas têm')} campos obrigatórios vazios: nada será importado.`}
        </Alert>
      )}
      {checked.repeated > 0 && (
        <Alert color="yellow">
          {countOf(checked.repeated, 'linha repete', 'linhas repetem')} um registro do arquivo: vale a última.
        </Alert>
      )}
      <Text>
        Total de {formatNumber(parsed.count)} registros serão importados para {tableLabel(checked.table)}
      </Text>
      <Checkbox
        label="Ignorar linhas com erros e continuar importação"
        checked={skipInvalid}
        onChange={({ currentTarget }) => csv.change({ skipInvalid: currentTarget.checked })}
      />
    </>
  );
}
