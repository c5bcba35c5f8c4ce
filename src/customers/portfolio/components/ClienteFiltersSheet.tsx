import { ActionIcon, Button, Drawer, Indicator, TextInput } from '@mantine/core';
import { IconAdjustmentsHorizontal } from '@tabler/icons-react';
import { memo, type ReactNode, useState } from 'react';
import { CheckList } from '@/catalog/components/CheckList';
import { useTiposClienteAtivos } from '@/catalog/data/customerTypes';
import { useGruposProdutos } from '@/catalog/products/data/productGroups';
import { useProdutos } from '@/catalog/products/data/products';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { FilterChips } from '@/kit/fields/FilterChips';
import { AlphabetPicker } from '@/kit/pickers/AlphabetPicker';
import { joinFilled } from '@/shared/text';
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
  janelaNaoComprouOptions,
  readDays,
} from '../rules/filters';
import styles from './ClienteFilters.module.css';

type Props = {
  filters: ClienteFilters;
  onChange: (filters: ClienteFilters) => void;
  cidades: readonly string[];
  ufs: readonly string[];
  letter?: string;
  onLetterChange?: (letter: string) => void;
  letters: ReadonlySet<string>;
  compact?: boolean;
};

/** The button with the count of filters in force, and the sheet in which they are chosen. */
export const ClienteFiltersSheet = memo(function ClienteFiltersSheet(props: Props) {
  const { filters, letter = '', compact } = props;
  const [isOpen, setIsOpen] = useState(false);
  const count = countActiveClienteFilters(filters) + (letter ? 1 : 0);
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
      <Drawer
        opened={isOpen}
        onClose={() => setIsOpen(false)}
        position="right"
        size="min(100%, 29rem)"
        title="Filtros avançados"
        classNames={{ content: styles.sheet, body: styles.body }}
      >
        <SheetForm {...props} isOpen={isOpen} onDone={() => setIsOpen(false)} />
      </Drawer>
    </>
  );
});

const options = <Value extends string>(labels: Record<Value, string>) =>
  (Object.entries(labels) as [Value, string][]).map(([value, label]) => ({ value, label }));

function SheetForm(props: Props & { isOpen: boolean; onDone: () => void }) {
  const { filters, letter = '', onLetterChange, cidades, ufs } = props;
  const [draft, setDraft] = useState(filters);
  const [draftLetter, setDraftLetter] = useState(letter);
  const [citySearch, setCitySearch] = useState('');
  const types = useTiposClienteAtivos().data ?? [];
  useOnOpen(props.isOpen, () => {
    setDraft(filters);
    setDraftLetter(letter);
    setCitySearch('');
  });
  const change = (changes: Partial<ClienteFilters>) => setDraft((before) => ({ ...before, ...changes }));
  const shownCities = cidades.filter((city) => city.toLowerCase().includes(citySearch.trim().toLowerCase()));

  function apply() {
    props.onChange(draft);
    onLetterChange?.(draftLetter);
    props.onDone();
  }

  return (
    <>
      <div className={styles.groups}>
        {onLetterChange && (
          <Group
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
          </Group>
        )}
        {ufs.length > 0 && (
          <Group title="UF">
            <FilterChips
              label="UF"
              multiple
              options={ufs.map((uf) => ({ value: uf, label: uf }))}
              value={draft.ufs}
              onChange={(chosen) => change({ ufs: chosen })}
            />
          </Group>
        )}
        {types.length > 0 && (
          <Group title="Tipo de cliente">
            <FilterChips
              label="Tipo de cliente"
              multiple
              options={types.map(({ id, descricao }) => ({ value: id, label: descricao }))}
              value={draft.tiposCliente}
              onChange={(tiposCliente) => change({ tiposCliente })}
            />
          </Group>
        )}
        <Group title="Cidade">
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
        </Group>
        <Group title="Situação de crédito">
          <FilterChips<CreditFilter>
            label="Situação de crédito"
            multiple
            options={options(creditFilterLabels)}
            value={draft.credito}
            onChange={(credito) => change({ credito })}
          />
        </Group>
        <Group title="Dias sem compra">
          <DaysChoice
            label="Dias sem compra"
            presets={diasSemCompraOptions}
            presetLabel={(days) => `+${days}d`}
            placeholder="Ou digite o número de dias"
            value={draft.diasSemCompra}
            onChange={(diasSemCompra) => change({ diasSemCompra })}
          />
        </Group>
        <Group title="Ações pendentes">
          <FilterChips<ActionsFilter>
            label="Ações pendentes"
            options={options(actionsFilterLabels)}
            value={draft.acoes}
            onChange={(acoes) => change({ acoes })}
          />
        </Group>
        <NotBought draft={draft} change={change} />
      </div>
      <footer className={styles.foot}>
        <Button
          variant="default"
          onClick={() => {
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

type GroupProps = { title: string; action?: ReactNode; children: ReactNode };

const Group = ({ title, action, children }: GroupProps) => (
  <section className={styles.group}>
    <div className={styles.groupHead}>
      <h3>{title}</h3>
      {action}
    </div>
    {children}
  </section>
);

type DaysProps = {
  label: string;
  presets: readonly number[];
  presetLabel: (days: number) => string;
  placeholder: string;
  value: number | null;
  onChange: (days: number | null) => void;
};

function DaysChoice({ label, presets, presetLabel, placeholder, value, onChange }: DaysProps) {
  const isPreset = value !== null && presets.includes(value);
  return (
    <>
      <FilterChips
        label={label}
        multiple
        options={presets.map((days) => ({ value: String(days), label: presetLabel(days) }))}
        value={isPreset ? [String(value)] : []}
        // The newest choice stands last; none is left when the chosen one was pressed again.
        onChange={(chosen) => onChange(chosen.length > 0 ? Number(chosen.at(-1)) : null)}
      />
      <TextInput
        aria-label={`${label}: ${placeholder}`}
        placeholder={placeholder}
        inputMode="numeric"
        value={isPreset || value === null ? '' : String(value)}
        onChange={(event) => onChange(readDays(event.currentTarget.value))}
      />
    </>
  );
}

const MOST_PRODUCTS = 100;

type NotBoughtProps = { draft: ClienteFilters; change: (changes: Partial<ClienteFilters>) => void };
type Named = { id: string; codigo: string | null; nome: string };

const finds = (text: string) => {
  const wanted = text.trim().toLowerCase();
  return ({ codigo, nome }: Named) => `${codigo ?? ''}\n${nome}`.toLowerCase().includes(wanted);
};
const itemOf = ({ id, codigo, nome }: Named) => ({ id, label: joinFilled([codigo, nome], ' · ') });

function NotBought({ draft, change }: NotBoughtProps) {
  const [productSearch, setProductSearch] = useState('');
  const [groupSearch, setGroupSearch] = useState('');
  const { produtosNaoComprados: products, gruposNaoComprados: groups } = draft;
  const allProducts = useProdutos(productSearch.trim() !== '' || products.length > 0).data ?? [];
  const allGroups = useGruposProdutos().data ?? [];
  const nameIn = (rows: readonly Named[], id: string) =>
    rows.find((row) => row.id === id)?.nome ?? id.slice(0, 8);
  return (
    <Group title="Não comprou">
      <p className={styles.hint}>Mostra clientes que NÃO compraram nenhum dos itens selecionados abaixo.</p>
      <h4>Janela (deixe vazio = todo histórico)</h4>
      <DaysChoice
        label="Janela"
        presets={janelaNaoComprouOptions}
        presetLabel={(days) => `${days}d`}
        placeholder="Ou número de dias"
        value={draft.janelaNaoComprou}
        onChange={(janelaNaoComprou) => change({ janelaNaoComprou })}
      />
      <h4>Produtos</h4>
      <CheckList
        label="Produtos"
        placeholder="Buscar produto..."
        emptyText={productSearch.trim() ? 'Nenhum produto' : 'Digite para buscar um produto'}
        items={
          productSearch.trim()
            ? allProducts.filter(finds(productSearch)).slice(0, MOST_PRODUCTS).map(itemOf)
            : []
        }
        selected={products}
        onToggle={(id) => change({ produtosNaoComprados: toggled(products, id) })}
        chipOf={(id) => nameIn(allProducts, id)}
        search={productSearch}
        onSearchChange={setProductSearch}
      />
      <h4>Grupos de produto</h4>
      <CheckList
        label="Grupos de produto"
        placeholder="Buscar grupo..."
        emptyText="Nenhum grupo"
        items={allGroups.filter(finds(groupSearch)).map(itemOf)}
        selected={groups}
        onToggle={(id) => change({ gruposNaoComprados: toggled(groups, id) })}
        chipOf={(id) => nameIn(allGroups, id)}
        search={groupSearch}
        onSearchChange={setGroupSearch}
      />
    </Group>
  );
}
