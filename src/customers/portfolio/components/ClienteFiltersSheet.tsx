/*
 * Lets the user narrow the customer list through a draft. A trigger button shows how many filters
 * are in force and opens a sheet that edits copies of them. Choices in the sheet touch only the
 * copies; "Aplicar" hands them to the parent and closes, while closing in any other way leaves the
 * filters in force as they were. The copies are filled anew from the props on opening. The initial
 * letter lives outside the filters object, so it has its own copy and its own callback beside the
 * draft.
 */
import { ActionIcon, Button, Indicator } from '@mantine/core';
import { IconAdjustmentsHorizontal } from '@tabler/icons-react';
import { memo, useState } from 'react';
import { useTiposClienteAtivos } from '@/catalog/data/customerTypes';
import { PlainDialog } from '@/kit/dialogs/PlainDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { FilterChips } from '@/kit/fields/FilterChips';
import { AlphabetPicker } from '@/kit/pickers/AlphabetPicker';
import { CheckList } from '@/kit/records/CheckList';
import { matchesSearch } from '@/shared/text';
import { toggled } from '@/shared/toggled';
import {
  type ActionsFilter,
  actionsFilterLabels,
  type ClienteFilters,
  type CreditFilter,
  countActiveClienteFilters,
  creditFilterLabels,
  defaultClienteFilters,
  diasSemCompraOptions,
} from '../rules/filters';
import styles from './ClienteFilters.module.css';
import { DaysChoice } from './DaysChoice';
import { FilterGroup } from './FilterGroup';
import { NotBoughtFilter } from './NotBoughtFilter';

/**
 * Both the button and the form inside the sheet take these props. An empty `ufs` leaves out the
 * whole UF group, whereas the city group is drawn even with no cities and then shows its empty
 * text.
 */
type Props = {
  filters: ClienteFilters;
  /**
   * Receives the complete set of filters, not just the changed ones, so the parent can replace its
   * value outright.
   */
  onChange: (filters: ClienteFilters) => void;
  cidades: readonly string[];
  ufs: readonly string[];
  /**
   * The letter in force, with an empty string or nothing at all standing for no letter. It counts
   * toward the badge even when `onLetterChange` is absent.
   */
  letter?: string;
  /**
   * Without this callback the alphabet group is not drawn, and applying passes on the filters
   * alone.
   */
  onLetterChange?: (letter: string) => void;
  letters: ReadonlySet<string>;
  /**
   * Shrinks the trigger to its icon; the count then goes into the aria-label as well, because no
   * visible text names the button.
   */
  compact?: boolean;
};

/** The button with the count of filters in force, and the sheet in which they are chosen. */
export const ClienteFiltersSheet = memo(function ClienteFiltersSheet(props: Props) {
  const { filters, letter = '', compact } = props;
  const [isOpen, setIsOpen] = useState(false);
  // The letter is no part of `filters`, so it is added by hand: two counted filters and the letter
  // "B" give 3. At 0 the badge is switched off.
  const count = countActiveClienteFilters(filters) + (letter ? 1 : 0);
  // Shared by both shapes of the trigger, so the compact and the full button open the same sheet
  // under the same title.
  const open = { onClick: () => setIsOpen(true), title: 'Filtros' };
  const icon = <IconAdjustmentsHorizontal size={20} aria-hidden />;
  return (
    <>
      <Indicator label={count} disabled={count === 0} size={20} offset={4}>
        {compact ? (
          <ActionIcon variant="default" aria-label={count > 0 ? `Filtros (${count})` : 'Filtros'} {...open}>
            {icon}
          </ActionIcon>
        ) : (
          <Button variant="default" leftSection={icon} {...open}>
            Filtros
          </Button>
        )}
      </Indicator>
      <PlainDialog
        opened={isOpen}
        onClose={() => setIsOpen(false)}
        side="right"
        size="min(100%, 29rem)"
        title="Filtros avançados"
        classNames={{ content: styles.sheet, body: styles.body }}
      >
        <SheetForm {...props} isOpen={isOpen} onDone={() => setIsOpen(false)} />
      </PlainDialog>
    </>
  );
});

/**
 * Turns a record of labels into chip options, in the order of the record's entries.
 * `Object.entries` types its keys as plain strings; the cast brings back the union, so that the
 * chosen values fit the filter they are stored in.
 */
const options = <Value extends string>(labels: Record<Value, string>) =>
  (Object.entries(labels) as [Value, string][]).map(([value, label]) => ({ value, label }));

/**
 * Holds everything that is being edited. It gets `isOpen` as a prop, besides the dialog's own,
 * because its copies must be refilled at each opening, and `onDone` to close the sheet after
 * applying.
 */
function SheetForm(props: Props & { isOpen: boolean; onDone: () => void }) {
  const { filters, letter = '', onLetterChange, cidades, ufs } = props;
  // The initial value counts only at the first mount. Later changes of `filters` reach the draft
  // through the refill on opening below, not through this line.
  const [draft, setDraft] = useState(filters);
  const [draftLetter, setDraftLetter] = useState(letter);
  const [citySearch, setCitySearch] = useState('');
  // Until the types have arrived the list is empty, which hides the whole group instead of showing
  // it without chips.
  const types = useTiposClienteAtivos().data ?? [];
  // Starts each opening from what is in force. Without this, choices abandoned at the last closing
  // could come back and be applied by mistake.
  useOnOpen(props.isOpen, () => {
    setDraft(filters);
    setDraftLetter(letter);
    setCitySearch('');
  });
  // Merges into the newest draft, so a group names only its own key: `change({ ufs: ['SP'] })`
  // leaves cities, credit and the rest untouched.
  const change = (changes: Partial<ClienteFilters>) => setDraft((before) => ({ ...before, ...changes }));
  // Narrows only the rows on show. The ticked cities stay in `draft.cidades` while a search hides
  // them, and are applied along with the others.
  const shownCities = cidades.filter((city) => matchesSearch(city, citySearch));

  // The one way out of the draft. Filters and letter go to the parent in the same click, before
  // the sheet closes; the letter is sent even if it did not change.
  function apply() {
    props.onChange(draft);
    onLetterChange?.(draftLetter);
    props.onDone();
  }

  return (
    <>
      <div className={styles.groups}>
        {onLetterChange && (
          <FilterGroup
            title="Inicial"
            action={
              draftLetter && (
                <Button variant="subtle" size="compact-sm" onClick={() => setDraftLetter('')}>
                  Limpar
                </Button>
              )
            }
          >
            <AlphabetPicker
              value={draftLetter || null}
              available={props.letters}
              onSelect={(chosen) => setDraftLetter(chosen === draftLetter ? '' : chosen)}
            />
          </FilterGroup>
        )}
        {ufs.length > 0 && (
          <FilterGroup title="UF">
            <FilterChips
              label="UF"
              multiple
              options={ufs.map((uf) => ({ value: uf, label: uf }))}
              value={draft.ufs}
              onChange={(chosen) => change({ ufs: chosen })}
            />
          </FilterGroup>
        )}
        {types.length > 0 && (
          <FilterGroup title="Tipo de cliente">
            <FilterChips
              label="Tipo de cliente"
              multiple
              options={types.map(({ id, descricao }) => ({ value: id, label: descricao }))}
              value={draft.tiposCliente}
              onChange={(tiposCliente) => change({ tiposCliente })}
            />
          </FilterGroup>
        )}
        <FilterGroup title="Cidade">
          <CheckList
            label="Cidades"
            placeholder="Buscar cidade..."
            emptyText="Nenhuma cidade"
            items={shownCities.map((city) => ({ id: city, label: city }))}
            selected={draft.cidades}
            onToggle={(city) => change({ cidades: toggled(draft.cidades, city) })}
            search={citySearch}
            onSearchChange={setCitySearch}
          />
        </FilterGroup>
        <FilterGroup title="Situação de crédito">
          <FilterChips<CreditFilter>
            label="Situação de crédito"
            multiple
            options={options(creditFilterLabels)}
            value={draft.credito}
            onChange={(credito) => change({ credito })}
          />
        </FilterGroup>
        <FilterGroup title="Dias sem compra">
          <DaysChoice
            label="Dias sem compra"
            presets={diasSemCompraOptions}
            presetLabel={(days) => `+${days}d`}
            placeholder="Ou digite o número de dias"
            value={draft.diasSemCompra}
            onChange={(diasSemCompra) => change({ diasSemCompra })}
          />
        </FilterGroup>
        <FilterGroup title="Ações pendentes">
          <FilterChips<ActionsFilter>
            label="Ações pendentes"
            options={options(actionsFilterLabels)}
            value={draft.acoes}
            onChange={(acoes) => change({ acoes })}
          />
        </FilterGroup>
        <NotBoughtFilter draft={draft} change={change} />
      </div>
      <footer className={styles.foot}>
        <Button
          variant="default"
          onClick={() => {
            // Clears the draft only: the list behind stays as it is until "Aplicar", and the sheet
            // stays open. The letter needs its own reset since the default filters do not contain
            // it.
            setDraft(defaultClienteFilters);
            setDraftLetter('');
          }}
        >
          Limpar tudo
        </Button>
        <Button onClick={apply}>Aplicar</Button>
      </footer>
    </>
  );
}
