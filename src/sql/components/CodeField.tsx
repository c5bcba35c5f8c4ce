/*
 * Wraps a CodeMirror editor for PostgreSQL as a controlled React field with suggestions for tables
 * and columns. The editor is made once per mount; later callbacks and catalogs reach it through a
 * ref, and a new value through an effect. Typing travels the other way, from the update listener
 * to onChange.
 */
import {
  acceptCompletion,
  autocompletion,
  type CompletionContext,
  type CompletionResult,
  completionKeymap,
  completionStatus,
  startCompletion,
} from '@codemirror/autocomplete';
import { history, historyKeymap, standardKeymap } from '@codemirror/commands';
import { PostgreSQL, sql } from '@codemirror/lang-sql';
import { HighlightStyle, syntaxHighlighting } from '@codemirror/language';
import { EditorState, Prec } from '@codemirror/state';
import { EditorView, keymap, placeholder as placeholderText } from '@codemirror/view';
import { tags } from '@lezer/highlight';
import { useEffect, useLayoutEffect, useRef } from 'react';
import type { SqlCatalog, TableColumn } from '../rules/biReply';
import { columnsStartingWith, quotedName, wantedAt } from '../rules/completion';
import styles from './CodeField.module.css';

type Props = {
  /**
   * Read only when the editor is made, like the placeholder; a later change does not reach it.
   */
  label: string;
  value: string;
  onChange: (text: string) => void;
  placeholder?: string;
  minHeight: number;
  isInvalid: boolean;
  catalog: SqlCatalog;
  /**
   * Without it, Mod-Enter is left unhandled by the run binding.
   */
  onRun?: () => void;
};

const colors = HighlightStyle.define([
  { tag: tags.keyword, color: 'var(--accent-ink)', fontWeight: '600' },
  { tag: [tags.string, tags.special(tags.string)], color: 'var(--success)' },
  { tag: [tags.number, tags.bool, tags.null], color: 'var(--purple)' },
  { tag: tags.comment, color: 'var(--ink-quiet)', fontStyle: 'italic' },
]);

/** Reads each list once; one that came back empty may have failed, and is asked for again. */
function suggestionsFrom(catalog: () => SqlCatalog) {
  // Both lists live as long as the editor, because the source is created once with it.
  let tables: readonly string[] = [];
  const columns = new Map<string, readonly TableColumn[]>();
  return async (context: CompletionContext): Promise<CompletionResult | null> => {
    // The table names must come first: wantedAt needs them to tell what is being typed.
    if (tables.length === 0) tables = (await catalog().listTables()).map(({ table_name }) => table_name);
    const wanted = wantedAt(context.state.doc.toString(), context.pos, tables);
    if (!wanted) return null;
    // Start of the piece to be replaced: with the cursor at 20 and "cli" typed, it is 17.
    const from = context.pos - wanted.partial.length;
    // The names are already narrowed, so CodeMirror's own filter is off. The list shows the plain
    // name, but the quoted one is inserted.
    if (wanted.kind === 'tables')
      return {
        from,
        filter: false,
        options: wanted.names.map((label) => ({ label, apply: quotedName(label), type: 'class' })),
      };
    const known = columns.get(wanted.table) ?? (await catalog().getColumns(wanted.table));
    if (known.length > 0) columns.set(wanted.table, known);
    return {
      from,
      filter: false,
      options: columnsStartingWith(known, wanted.partial).map(({ column_name, data_type }) => ({
        label: column_name,
        apply: quotedName(column_name),
        detail: data_type,
        type: 'property',
      })),
    };
  };
}

export function CodeField({ value, minHeight, isInvalid, ...props }: Props) {
  const box = useRef<HTMLDivElement>(null);
  const editor = useRef<EditorView>(null);
  // The editor's extensions keep the functions of the first render, so they look here for the
  // current props.
  const latest = useRef(props);
  // Has no dependency list, so it runs after each render, and before the effect that makes the
  // editor.
  useLayoutEffect(() => {
    latest.current = props;
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: the editor is made once and then told what changes
  useEffect(() => {
    const view = new EditorView({
      parent: box.current!,
      state: EditorState.create({
        doc: value,
        extensions: [
          history(),
          sql({ dialect: PostgreSQL }),
          syntaxHighlighting(colors),
          EditorView.lineWrapping,
          EditorView.contentAttributes.of({ 'aria-label': props.label, 'aria-multiline': 'true' }),
          // Escape closes the list first: the dialog around it listens earlier than the editor.
          EditorView.contentAttributes.of(({ state }) =>
            completionStatus(state) ? { 'data-mantine-stop-propagation': 'true' } : null,
          ),
          placeholderText(props.placeholder ?? ''),
          autocompletion({
            override: [suggestionsFrom(() => latest.current.catalog)],
            interactionDelay: 0,
            icons: false,
          }),
          Prec.highest(
            keymap.of([
              { key: 'Tab', run: acceptCompletion },
              { key: 'Mod-Enter', run: acceptCompletion },
            ]),
          ),
          keymap.of([
            {
              key: 'Mod-Enter',
              // Comes after the bindings of highest precedence: with a list open, Mod-Enter
              // accepts the suggestion, and only when that declines the key does the query run.
              run: () => {
                latest.current.onRun?.();
                return !!latest.current.onRun;
              },
            },
            ...completionKeymap,
            ...historyKeymap,
            ...standardKeymap,
          ]),
          EditorView.domEventHandlers({
            click: (_event, clicked) => {
              startCompletion(clicked);
            },
          }),
          EditorView.updateListener.of(({ docChanged, state }) => {
            // Moving the cursor also causes updates, hence the check.
            if (docChanged) latest.current.onChange(state.doc.toString());
          }),
        ],
      }),
    });
    editor.current = view;
    return () => view.destroy();
  }, []);

  // Text typed here comes back as value and is equal, so nothing happens. Without that check each
  // echo would replace the whole document and disturb the cursor.
  useEffect(() => {
    const view = editor.current;
    if (!view || view.state.doc.toString() === value) return;
    view.dispatch({ changes: { from: 0, to: view.state.doc.length, insert: value } });
  }, [value]);

  return (
    <div ref={box} className={styles.code} data-invalid={isInvalid || undefined} style={{ minHeight }} />
  );
}
