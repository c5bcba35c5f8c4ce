/*
 * Edits a text that its owner holds and helps to put `{{key}}` marks into it. On each change or
 * click `follow` looks for open braces just before the caret, keeps what was typed after them in
 * `begun` and opens or closes the list, which shows the placeholders that match it. An option of
 * that list and a button under the text both end in `insert`, which writes the mark and sets the
 * caret behind it.
 */
import { Button, Combobox, Text, Textarea, useCombobox } from '@mantine/core';
import { type ReactNode, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { matchesSearch } from '@/shared/text';
import { useMarkChanged } from '../dialogs/formChanges';

export type PlaceholderGroup = { label: string; placeholders: readonly { key: string; label: string }[] };

type Props = {
  label: string;
  value: string;
  onChange: (value: string) => void;
  groups: readonly PlaceholderGroup[];
  rows?: number;
  maxRows?: number;
  /** One line, such as a subject, without the buttons that stand under a text. */
  isLine?: boolean;
  placeholder?: string;
  description?: ReactNode;
  error?: ReactNode;
  required?: boolean;
  disabled?: boolean;
};

/** What stands between the last open braces and the caret, while it may still become a placeholder. */
const begunAt = (text: string, caret: number) => /\{\{([\w.]*)$/.exec(text.slice(0, caret));

/** A text with places for names and figures: two braces list them, and a tap puts one at the caret. */
export function PlaceholderTextarea({
  value,
  onChange,
  groups,
  rows = 5,
  maxRows = 14,
  isLine,
  placeholder,
  ...field
}: Props) {
  const list = useCombobox();
  const input = useRef<HTMLTextAreaElement>(null);
  // Null means that no placeholder is begun; an empty string means that the braces stand there
  // with nothing after them yet, and the whole list fits.
  const [begun, setBegun] = useState<string | null>(null);
  const markChanged = useMarkChanged();
  // Both key and label are searched, and a group with no match goes, so that no heading stands
  // alone.
  const fitting = groups
    .map((group) => ({
      ...group,
      placeholders: group.placeholders.filter(({ key, label }) =>
        matchesSearch(`${key} ${label}`, begun ?? ''),
      ),
    }))
    .filter(({ placeholders }) => placeholders.length > 0);

  // Takes the text as an argument because `value` is still the former one while a change is being
  // handled.
  function follow(text: string, caret: number) {
    const found = begunAt(text, caret);
    setBegun(found ? found[1]! : null);
    if (found) {
      list.openDropdown();
      // Tab or Enter can then take the first match without an arrow key.
      list.selectFirstOption();
    } else list.closeDropdown();
  }

  // With "Oi {{no}} tudo" and the caret after "no", `from` is 3 and `rest` loses its braces. The
  // key "nome" gives "Oi {{nome}} tudo" with the caret at 11. Selected text after the start of the
  // selection is replaced.
  function insert(key: string) {
    const area = input.current!;
    const caret = area.selectionStart ?? value.length;
    // From a button there may be no open braces: the mark then goes in at the caret itself.
    const from = begunAt(value, caret)?.index ?? caret;
    // Closing braces that already stand there would be doubled.
    const rest = value.slice(area.selectionEnd ?? caret).replace(/^\}\}/, '');
    const before = `${value.slice(0, from)}{{${key}}}`;
    // The new text must stand in the textarea before the caret is set below; with an ordinary,
    // later update the caret would be placed in the old text and lost when the new one is written.
    flushSync(() => {
      markChanged();
      onChange(before + rest);
      setBegun(null);
    });
    list.closeDropdown();
    area.focus();
    area.setSelectionRange(before.length, before.length);
  }

  return (
    <div>
      <Combobox store={list} onOptionSubmit={insert} withinPortal>
        <Combobox.Target>
          <Textarea
            {...field}
            ref={input}
            autosize
            minRows={isLine ? 1 : rows}
            maxRows={maxRows}
            placeholder={placeholder}
            value={value}
            onChange={({ currentTarget }) => {
              // Each line break becomes one space, also in pasted text, so the length and the
              // caret position that `follow` gets still hold.
              onChange(isLine ? currentTarget.value.replace(/\n/g, ' ') : currentTarget.value);
              follow(currentTarget.value, currentTarget.selectionStart);
            }}
            onClick={({ currentTarget }) => follow(value, currentTarget.selectionStart)}
            onKeyDown={(event) => {
              // Tab takes the marked option only while the list has something to offer; otherwise,
              // and with Shift, it leaves the field as usual.
              if (event.key === 'Tab' && !event.shiftKey && list.dropdownOpened && fitting.length > 0) {
                event.preventDefault();
                list.clickSelectedOption();
              }
              // Escape closes the list, not the dialog around it.
              if (event.key === 'Escape' && list.dropdownOpened) {
                // Only while the list is open: the next Escape goes on to whatever is around the
                // field.
                event.stopPropagation();
                list.closeDropdown();
              }
            }}
            onBlur={() => list.closeDropdown()}
          />
        </Combobox.Target>
        <Combobox.Dropdown hidden={begun === null || fitting.length === 0}>
          <Combobox.Options mah={240} style={{ overflowY: 'auto' }}>
            {fitting.map(({ label, placeholders }) => (
              <Combobox.Group key={label} label={label}>
                {placeholders.map(({ key, label: name }) => (
                  <Combobox.Option key={key} value={key}>
                    {name} <Text span size="xs" c="dimmed">{`{{${key}}}`}</Text>
                  </Combobox.Option>
                ))}
              </Combobox.Group>
            ))}
          </Combobox.Options>
        </Combobox.Dropdown>
      </Combobox>
      {(isLine ? [] : groups).map(({ label, placeholders }) => (
        <div
          key={label}
          style={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 6, marginTop: 8 }}
        >
          {groups.length > 1 && (
            <Text span size="sm" c="dimmed">
              {label}:
            </Text>
          )}
          {placeholders.map(({ key, label: name }) => (
            <Button
              key={key}
              size="compact-sm"
              variant="default"
              disabled={field.disabled}
              title={`{{${key}}}`}
              onMouseDown={(event) => event.preventDefault()}
              onClick={() => insert(key)}
            >
              {name}
            </Button>
          ))}
        </div>
      ))}
    </div>
  );
}
