/*
 * Links many people to one superior in a single run. The user picks a superior, which narrows the
 * people to those not yet linked to them, then ticks some and starts. The run goes through
 * linkMany, whose progress reports replace the form until it ends; then the links are refreshed, a
 * notice gives the counts and the dialog closes. The progress state doubles as the sign that a run
 * is under way.
 */
import { Badge, Button, Checkbox, Group, Loader, Progress, Text } from '@mantine/core';
import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useArvoreHierarquica, useHierarquiaComercial, useVendedoresComCargo } from '@/access/data/hierarchy';
import { refreshTables } from '@/backend/queries';
import { PlainDialog } from '@/kit/dialogs/PlainDialog';
import { FilterChips } from '@/kit/fields/FilterChips';
import { SearchField } from '@/kit/fields/SearchField';
import { SelectField } from '@/kit/pickers/SelectField';
import { asVendedorId, type VendedorId } from '@/shared/ids';
import { beginLongOperation, endLongOperation } from '@/shared/longOperation';
import { showTitledNotice } from '@/shared/notices';
import { type BulkProgress, linkMany } from '../data/bulkLink';
import { type CargoFilter, cargoLabelOf, tipoVinculoOptions } from '../rules/cargoLook';
import { matchesPerson } from '../rules/teamFilter';
import { CargoBadge } from './CargoSelect';
import styles from './hierarchy.module.css';

type Props = { open: boolean; onOpenChange: (open: boolean) => void };

const cargoFilters: readonly { value: CargoFilter; label: string }[] = [
  { value: 'all', label: 'Todos' },
  { value: 'vendedor', label: 'Vendedores' },
  { value: 'coordenador', label: 'Coordenadores' },
  { value: 'gerente', label: 'Gerentes' },
  { value: 'diretor', label: 'Diretores' },
];

export function VincularEmMassaDialog({ open, onOpenChange }: Props) {
  const queryClient = useQueryClient();
  // Everything below the two select fields appears only once this is set, because the candidates
  // depend on it.
  const [superiorId, setSuperiorId] = useState<VendedorId | null>(null);
  const [tipoVinculo, setTipoVinculo] = useState<string>('direto');
  const [search, setSearch] = useState('');
  const [cargo, setCargo] = useState<CargoFilter>('all');
  // Holds ids apart from the list on screen. Search and position filter don't touch it, so link()
  // works on these ids and not on the rows shown.
  const [selected, setSelected] = useState<readonly VendedorId[]>([]);
  // Null means idle. Any other value shows the progress view, hides the close button, ignores
  // attempts to close and stops link() from starting again.
  const [progress, setProgress] = useState<BulkProgress | null>(null);
  const { data: people = [] } = useVendedoresComCargo();
  const { data: links = [] } = useHierarquiaComercial();
  const team = useArvoreHierarquica();

  // Without the links, those who answer to the superior already would be offered again.
  const active = team.data ? people.filter(({ ativo }) => ativo) : [];
  // Those who answer to the chosen superior already. A link to some other superior doesn't exclude
  // anybody, since a person may have several.
  const linked = new Set(
    links.filter((link) => link.superior_id === superiorId).map(({ vendedor_id }) => vendedor_id),
  );
  // Nobody can be their own superior, so the chosen one drops out too. With 10 active people, one
  // of them chosen and 3 others linked already, 6 candidates remain.
  const candidates = active.filter(({ id }) => id !== superiorId && !linked.has(id));
  // Kept apart from candidates so that an empty list can say why: either everybody is linked
  // already, or the filters hide those who remain.
  const listed = candidates.filter((person) => matchesPerson(person, search, cargo));
  const isAll = listed.length > 0 && selected.length === listed.length;

  // The order matters: the guard comes first, then the long operation begins, and linkMany reports
  // 0 of the total before its first request, which puts the dialog into its running state.
  async function link() {
    if (!superiorId || selected.length === 0 || progress) return;
    beginLongOperation();
    // endLongOperation hangs on finally, so the operation begun above is ended even if linkMany
    // rejects. Failed links don't reject; they come back as a count.
    const { successes, failures } = await linkMany(
      { superiorId, tipoVinculo, vendedorIds: selected },
      setProgress,
    ).finally(endLongOperation);
    // Asked for once after the whole run, and not awaited, so the notice and the closing don't
    // wait for the new data.
    void refreshTables(queryClient, 'hierarquia_comercial');
    setProgress(null);
    // One failure is enough for the second notice: 25 chosen with 2 failures reports 23 and 2.
    showTitledNotice(
      failures === 0
        ? { title: 'Vínculos criados', description: `${successes} vendedor(es) vinculado(s) com sucesso.` }
        : {
            title: 'Vinculação parcial',
            description: `${successes} sucesso(s), ${failures} erro(s).`,
            variant: 'destructive',
          },
    );
    // The component stays mounted after closing, so selection, superior and search are emptied by
    // hand for the next opening. Link type and position filter keep their values.
    onOpenChange(false);
    setSelected([]);
    setSuperiorId(null);
    setSearch('');
  }

  // A close request during a run is dropped here; link() closes the dialog itself when it has
  // finished.
  return (
    <PlainDialog
      opened={open}
      onClose={() => !progress && onOpenChange(false)}
      withCloseButton={!progress}
      title="Vincular em Massa a Superior"
      size="lg"
      fillsPhone
    >
      {progress ? (
        <Running {...progress} />
      ) : (
        <div className={styles.filters}>
          <Text c="dimmed">Selecione um superior e os vendedores que deseja vincular a ele.</Text>
          <SelectField
            label="Superior"
            placeholder="Selecione o superior..."
            query={team}
            value={superiorId}
            onChange={(id) => {
              // The ticks were made among the candidates of the former superior. Under the new one
              // they could include people linked already, or the new superior, so they are
              // cleared.
              setSuperiorId(id ? asVendedorId(id) : null);
              setSelected([]);
            }}
            options={active.map(({ id, nome, cargo: position }) => ({
              value: id,
              label: nome,
              description: cargoLabelOf(position),
            }))}
          />
          <SelectField
            label="Tipo de Vínculo"
            value={tipoVinculo}
            onChange={(tipo) => tipo && setTipoVinculo(tipo)}
            options={tipoVinculoOptions}
          />
          {superiorId && (
            <>
              <SearchField value={search} onChange={setSearch} placeholder="Buscar vendedores..." />
              <FilterChips label="Cargo" options={cargoFilters} value={cargo} onChange={setCargo} />
              <Group justify="space-between">
                <Checkbox
                  label={`Selecionar todos (${listed.length})`}
                  checked={isAll}
                  onChange={() => setSelected(isAll ? [] : listed.map(({ id }) => id))}
                />
                {selected.length > 0 && <Badge>{selected.length} selecionado(s)</Badge>}
              </Group>
              <ul className={styles.candidates} aria-label="Vendedores">
                {listed.length === 0 && (
                  <li className={styles.none}>
                    {candidates.length === 0
                      ? 'Todos os vendedores já estão vinculados a este superior.'
                      : 'Nenhum vendedor encontrado com os filtros aplicados.'}
                  </li>
                )}
                {listed.map(({ id, nome, codigo, cargo: position }) => (
                  <li key={id}>
                    {/* biome-ignore lint/a11y/noLabelWithoutControl: the check box is the kit's */}
                    <label className={styles.candidate}>
                      <Checkbox
                        checked={selected.includes(id)}
                        onChange={() =>
                          setSelected((before) =>
                            before.includes(id) ? before.filter((one) => one !== id) : [...before, id],
                          )
                        }
                      />
                      <span>
                        {nome}
                        <small>{codigo}</small>
                      </span>
                      <CargoBadge cargo={position} />
                    </label>
                  </li>
                ))}
              </ul>
            </>
          )}
          <Group justify="flex-end">
            <Button variant="default" onClick={() => onOpenChange(false)}>
              Cancelar
            </Button>
            <Button disabled={!superiorId || selected.length === 0} onClick={link}>
              Vincular{selected.length > 0 && ` (${selected.length})`}
            </Button>
          </Group>
        </div>
      )}
    </PlainDialog>
  );
}

/**
 * Needs a total above zero, since 0 of 0 would give NaN. link() sees to that by returning early on
 * an empty selection.
 */
function Running({ current, total }: BulkProgress) {
  // After the first batch of 25 people this is 10 / 25, shown as 40%.
  const percent = Math.round((current / total) * 100);
  return (
    <div className={styles.filters} role="status">
      <Group>
        <Loader size="sm" />
        <span>
          Vinculando vendedores... {current} de {total}
        </span>
      </Group>
      <Progress value={percent} aria-label="Progresso" />
      <Text c="dimmed">{percent}% concluído — não feche esta janela</Text>
    </div>
  );
}
