/*
 * A controlled text input with two ways to a quick reply: suggestions that appear while the text
 * starts with a slash, and a searchable list behind a button. The caller owns the text; only the
 * open state of the two lists is kept here. Both ways end in choose, which replaces the whole text
 * by the reply's title, closes both lists and returns the focus to the input.
 */
import { ActionIcon, Combobox, Popover, TextInput, Tooltip, useCombobox } from '@mantine/core';
import { IconMessage2Bolt } from '@tabler/icons-react';
import { useMemo, useRef, useState } from 'react';
import { useMarkChanged } from '@/kit/dialogs/formChanges';
import { usePopoverLayer } from '@/kit/dialogs/layers';
import { PickerPanel } from '@/kit/pickers/PickerPanel';
import { matchesSearch } from '@/shared/text';

type Props = {
  label: string;
  value: string;
  onChange: (text: string) => void;
  /**
   * The title is the reply itself: it is what is searched, shown and put into the field. The id
   * serves as key. When the list is empty, the button is not shown.
   */
  quickReplies: readonly { id: string; title: string }[];
  placeholder?: string;
  required?: boolean;
  error?: string;
};

/** A line of text that a slash, or the button beside it, fills with one of the company's quick replies. */
export function QuickReplyInput({ value, onChange, quickReplies, ...field }: Props) {
  const suggestions = useCombobox();
  const [listed, setListed] = useState(false);
  const layer = usePopoverLayer();
  const input = useRef<HTMLInputElement>(null);
  const markChanged = useMarkChanged();
  const options = useMemo(
    () => quickReplies.map(({ id, title }) => ({ value: id, label: title })),
    [quickReplies],
  );
  // "/pre" looks for "pre" and a lone "/" for an empty string, while "pre" gives null. Null must
  // stay distinct from the empty string: it means that no reply is being looked for, so nothing is
  // suggested.
  const wanted = value.startsWith('/') ? value.slice(1) : null;
  const fitting = wanted === null ? [] : quickReplies.filter(({ title }) => matchesSearch(title, wanted));

  // Takes the title, since that is the value of each suggestion and the label of each list entry.
  // The slash and the search text go with the old value. The change is marked here because the
  // text is set by code and not typed.
  function choose(title: string) {
    markChanged();
    onChange(title);
    suggestions.closeDropdown();
    setListed(false);
    input.current?.focus();
  }

  // The default placeholder stands before the spread, so one given by the caller wins. The
  // dropdown can be open in its store and still hidden because no reply fits; the Escape handler
  // checks both, so in that case the key goes on to the surrounding dialog.
  return (
    <Combobox store={suggestions} onOptionSubmit={choose} withinPortal>
      <Combobox.Target>
        <TextInput
          ref={input}
          placeholder='Digite "/" para respostas rápidas'
          {...field}
          autoComplete="off"
          value={value}
          onChange={({ currentTarget }) => {
            onChange(currentTarget.value);
            // The slash counts at the very start alone: "a/b" opens nothing, and deleting the
            // leading slash closes the suggestions.
            if (currentTarget.value.startsWith('/')) suggestions.openDropdown();
            else suggestions.closeDropdown();
          }}
          onKeyDown={(event) => {
            // Escape closes the suggestions, not the dialog around them.
            if (event.key === 'Escape' && suggestions.dropdownOpened && fitting.length > 0)
              event.stopPropagation();
          }}
          rightSection={
            options.length > 0 && (
              <Popover
                {...layer}
                opened={listed}
                onChange={setListed}
                position="bottom-end"
                width={290}
                trapFocus
              >
                <Popover.Target>
                  <Tooltip label="Respostas rápidas">
                    <ActionIcon aria-label="Respostas rápidas" onClick={() => setListed(!listed)}>
                      <IconMessage2Bolt size={20} aria-hidden />
                    </ActionIcon>
                  </Tooltip>
                </Popover.Target>
                <Popover.Dropdown p={4}>
                  <PickerPanel
                    label="Respostas Rápidas"
                    options={options}
                    selected={[]}
                    inSheet={false}
                    onPick={(option) => choose(option.label)}
                    searchPlaceholder="Buscar resposta..."
                    emptyText="Nenhuma resposta encontrada."
                  />
                </Popover.Dropdown>
              </Popover>
            )
          }
        />
      </Combobox.Target>
      <Combobox.Dropdown hidden={fitting.length === 0}>
        <Combobox.Options mah={220} style={{ overflowY: 'auto' }}>
          {fitting.map(({ id, title }) => (
            <Combobox.Option key={id} value={title}>
              {title}
            </Combobox.Option>
          ))}
        </Combobox.Options>
      </Combobox.Dropdown>
    </Combobox>
  );
}
