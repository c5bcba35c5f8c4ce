import { Badge, Button, Checkbox, Group, Stack, Text } from '@mantine/core';
import { IconCheck } from '@tabler/icons-react';
import { useState } from 'react';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { QueryState } from '@/kit/lists/QueryState';
import { SelectField } from '@/kit/pickers/SelectField';
import { CheckList } from '@/kit/records/CheckList';
import { countOf } from '@/shared/text';
import { toggled } from '@/shared/toggled';
import { type ProductInGroup, useProdutosComGrupo, useVincularProdutosGrupo } from '../data/groupAssignment';

const ALL = 'all';
const NONE = 'sem-grupo';

type Props = DialogState & { grupos: readonly { id: string; nome: string }[] };

/** Puts many products into a group at once, or takes them out of theirs. */
export function VincularProdutosGruposDialog({ open, onOpenChange, grupos }: Props) {
  const [search, setSearch] = useState('');
  const [filter, setFilter] = useState(ALL);
  const [selected, setSelected] = useState<string[]>([]);
  const [target, setTarget] = useState<string | null>(null);
  const products = useProdutosComGrupo(search, open);
  const assign = useVincularProdutosGrupo();
  useOnOpen(open, () => {
    setSearch('');
    setFilter(ALL);
    setSelected([]);
    setTarget(null);
  });

  const isInFilter = ({ grupo_id }: ProductInGroup) =>
    filter === ALL || (filter === NONE ? !grupo_id : grupo_id === filter);
  const groupOptions = grupos.map(({ id, nome }) => ({ value: id, label: nome }));

  function apply() {
    assign.mutate(
      { produtoIds: selected, grupoId: target === NONE ? null : target },
      {
        onSuccess: () => {
          // More may be ticked while a slow line saves the first ones.
          const saved = new Set(selected);
          setSelected((now) => now.filter((id) => !saved.has(id)));
          setTarget(null);
        },
      },
    );
  }

  return (
    <ViewDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title="Vincular Produtos a Grupos"
      size="lg"
    >
      <Stack gap="sm">
        <SelectField
          label="Filtrar por grupo"
          options={[{ value: ALL, label: 'Todos' }, { value: NONE, label: 'Sem grupo' }, ...groupOptions]}
          value={filter}
          onChange={(next) => setFilter(next ?? ALL)}
        />
        <QueryState query={products} isEmpty={() => false}>
          {(all) => {
            const shown = all.filter(isInFilter);
            const isAllTicked = shown.length > 0 && shown.every(({ id }) => selected.includes(id));
            return (
              <>
                <Group gap="sm" mih={44}>
                  <Checkbox
                    label={
                      selected.length > 0
                        ? `${selected.length} produto(s) selecionado(s)`
                        : countOf(shown.length, 'produto', 'produtos')
                    }
                    checked={isAllTicked}
                    onChange={() => setSelected(isAllTicked ? [] : shown.map(({ id }) => id))}
                  />
                  {selected.length > 0 && (
                    <Button variant="subtle" onClick={() => setSelected([])}>
                      Limpar seleção
                    </Button>
                  )}
                </Group>
                <CheckList
                  label="Produtos"
                  items={shown.map(({ id, nome, codigo, grupo_nome }) => ({
                    id,
                    label: nome,
                    note: (
                      <Group gap={8} component="span">
                        Cód: {codigo}
                        <Badge component="span" size="sm" color={grupo_nome ? undefined : 'gray'}>
                          {grupo_nome ?? 'Sem grupo'}
                        </Badge>
                      </Group>
                    ),
                  }))}
                  selected={selected}
                  onToggle={(id) => setSelected((before) => toggled(before, id))}
                  search={search}
                  onSearchChange={setSearch}
                  placeholder="Buscar produto..."
                  emptyText="Nenhum produto encontrado"
                />
              </>
            );
          }}
        </QueryState>
        <SelectField
          label="Grupo de destino"
          placeholder="Selecione o grupo de destino"
          disabled={selected.length === 0}
          options={[{ value: NONE, label: 'Remover do grupo' }, ...groupOptions]}
          value={target}
          onChange={setTarget}
        />
        <Text size="sm" c="dimmed" hidden={selected.length > 0}>
          Marque os produtos para escolher o grupo de destino.
        </Text>
        <Button
          leftSection={<IconCheck size={18} aria-hidden />}
          disabled={selected.length === 0 || !target}
          loading={assign.isPending}
          onClick={apply}
        >
          Aplicar
        </Button>
      </Stack>
    </ViewDialog>
  );
}
