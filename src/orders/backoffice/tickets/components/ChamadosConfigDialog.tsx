import { ActionIcon, Button, SimpleGrid, Switch, Tabs, TextInput } from '@mantine/core';
import { IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import { SelectField } from '@/kit/pickers/SelectField';
import { useChamadoSetorMembros, useChamadoTipos, useChamadoUsuarios } from '../data/chamados';
import {
  useDesativarChamadoTipo,
  useRemoverMembroSetor,
  useSaveChamadoTipo,
  useVincularMembroSetor,
} from '../data/chamadoWrites';
import { nomeDoPerfil } from '../rules/tickets';
import { chamadoPrioridadeLabels, chamadoSetores, optionsOf, wordOf } from '../rules/vocabulary';
import styles from './tickets.module.css';

type Props = { open: boolean; onOpenChange: (open: boolean) => void };

/** The types of tickets, and who works in which sector. */
export const ChamadosConfigDialog = ({ open, onOpenChange }: Props) => (
  <ViewDialog
    opened={open}
    onClose={() => onOpenChange(false)}
    title="Configuração — Pendências Operacionais"
    size="xl"
  >
    <Tabs defaultValue="tipos" keepMounted={false}>
      <Tabs.List grow mb="md">
        <Tabs.Tab value="tipos">Tipos & SLA</Tabs.Tab>
        <Tabs.Tab value="membros">Setores & Membros</Tabs.Tab>
      </Tabs.List>
      <Tabs.Panel value="tipos">
        <ChamadoTiposTab />
      </Tabs.Panel>
      <Tabs.Panel value="membros">
        <ChamadoSetorMembrosTab />
      </Tabs.Panel>
    </Tabs>
  </ViewDialog>
);

const DEFAULT_SLA = 24;

function ChamadoTiposTab() {
  const [nome, setNome] = useState('');
  const [setor, setSetor] = useState('financeiro');
  const [sla, setSla] = useState(String(DEFAULT_SLA));
  const [prioridade, setPrioridade] = useState('normal');
  const [exigeAprovacao, setExigeAprovacao] = useState(false);
  const tipos = useChamadoTipos(false);
  const save = useSaveChamadoTipo();
  const deactivate = useDesativarChamadoTipo();

  function add() {
    if (nome.trim() === '') return;
    save.mutate(
      {
        nome: nome.trim(),
        setor_padrao: setor,
        sla_horas: Number.parseInt(sla, 10) || DEFAULT_SLA,
        prioridade_padrao: prioridade,
        exige_aprovacao: exigeAprovacao,
      },
      { onSuccess: () => setNome('') },
    );
  }

  return (
    <div className={styles.stack}>
      <form
        className={styles.panel}
        onSubmit={(event) => {
          event.preventDefault();
          add();
        }}
      >
        <SimpleGrid cols={{ base: 2, sm: 4 }} spacing="sm">
          <TextInput label="Nome" value={nome} onChange={(event) => setNome(event.currentTarget.value)} />
          <SelectField
            label="Setor"
            value={setor}
            onChange={(value) => value && setSetor(value)}
            options={optionsOf(chamadoSetores)}
          />
          <TextInput
            label="SLA (h)"
            type="number"
            value={sla}
            onChange={(event) => setSla(event.currentTarget.value)}
          />
          <SelectField
            label="Prioridade"
            value={prioridade}
            onChange={(value) => value && setPrioridade(value)}
            options={optionsOf(chamadoPrioridadeLabels)}
          />
        </SimpleGrid>
        <div className={styles.bar}>
          <Switch
            label="Exige aprovação"
            checked={exigeAprovacao}
            onChange={(event) => setExigeAprovacao(event.currentTarget.checked)}
          />
          <Button type="submit" loading={save.isPending}>
            Adicionar tipo
          </Button>
        </div>
      </form>
      <QueryState query={tipos} empty={{ title: 'Nenhum tipo cadastrado' }}>
        {(rows) => (
          <DataTable
            label="Tipos de chamado"
            rows={rows}
            rowKey={({ id }) => id}
            columns={[
              {
                key: 'nome',
                title: 'Nome',
                cell: ({ nome: name, ativo }) => (
                  <span className={ativo ? undefined : styles.inactive}>{name}</span>
                ),
              },
              {
                key: 'setor',
                title: 'Setor',
                cell: (tipo) => wordOf(chamadoSetores, tipo.setor_padrao, '—'),
              },
              { key: 'sla', title: 'SLA', cell: ({ sla_horas }) => `${sla_horas ?? 0}h` },
              {
                key: 'prioridade',
                title: 'Prioridade',
                cell: (tipo) => wordOf(chamadoPrioridadeLabels, tipo.prioridade_padrao),
              },
              {
                key: 'aprovacao',
                title: 'Aprovação',
                cell: ({ exige_aprovacao }) => (exige_aprovacao ? 'Sim' : 'Não'),
              },
              {
                key: 'ativo',
                title: 'Ativo',
                cell: (tipo) => (
                  <Switch
                    display="inline-block"
                    aria-label={`${tipo.nome} ativo`}
                    checked={tipo.ativo}
                    disabled={save.isPending}
                    onChange={(event) => save.mutate({ ...tipo, ativo: event.currentTarget.checked })}
                  />
                ),
              },
              {
                key: 'remover',
                title: '',
                onPhone: 'corner',
                cell: (tipo) => (
                  <RemoveButton label={`Remover ${tipo.nome}`} onClick={() => deactivate.mutate(tipo.id)} />
                ),
              },
            ]}
          />
        )}
      </QueryState>
    </div>
  );
}

const RemoveButton = ({ label, onClick }: { label: string; onClick: () => void }) => (
  <ActionIcon color="red" aria-label={label} title={label} onClick={onClick}>
    <IconTrash size={18} aria-hidden />
  </ActionIcon>
);

function ChamadoSetorMembrosTab() {
  const [setor, setSetor] = useState('financeiro');
  const [userId, setUserId] = useState<string | null>(null);
  const [podeAprovar, setPodeAprovar] = useState(false);
  const membros = useChamadoSetorMembros(setor);
  const usuarios = useChamadoUsuarios().data ?? [];
  const link = useVincularMembroSetor();
  const remove = useRemoverMembroSetor();
  const isMember = (id: string) => (membros.data ?? []).some(({ user_id }) => user_id === id);

  return (
    <div className={styles.stack}>
      <div className={styles.panel}>
        <SimpleGrid cols={{ base: 1, sm: 2 }} spacing="sm">
          <SelectField
            label="Setor"
            value={setor}
            onChange={(value) => value && setSetor(value)}
            options={optionsOf(chamadoSetores)}
          />
          <SelectField
            label="Adicionar usuário"
            placeholder="Selecionar usuário"
            value={userId}
            onChange={setUserId}
            options={usuarios
              .filter(({ id }) => !isMember(id))
              .map(({ id }) => ({ value: id, label: nomeDoPerfil(id, usuarios) }))}
          />
        </SimpleGrid>
        <div className={styles.bar}>
          <Switch
            label="Pode aprovar"
            checked={podeAprovar}
            onChange={(event) => setPodeAprovar(event.currentTarget.checked)}
          />
          <Button
            disabled={userId === null}
            loading={link.isPending}
            onClick={() =>
              link.mutate(
                { user_id: userId!, setor, pode_aprovar: podeAprovar },
                { onSuccess: () => setUserId(null) },
              )
            }
          >
            Vincular
          </Button>
        </div>
      </div>
      <QueryState query={membros} empty={{ title: 'Nenhum membro neste setor' }}>
        {(rows) => (
          <DataTable
            label="Membros do setor"
            rows={rows}
            rowKey={({ id }) => id}
            columns={[
              { key: 'usuario', title: 'Usuário', cell: (row) => nomeDoPerfil(row.user_id, usuarios) },
              {
                key: 'aprovador',
                title: 'Aprovador',
                cell: (row) => (
                  <Switch
                    display="inline-block"
                    aria-label={`${nomeDoPerfil(row.user_id, usuarios)} aprova`}
                    checked={row.pode_aprovar}
                    disabled={link.isPending}
                    onChange={(event) =>
                      link.mutate({
                        user_id: row.user_id,
                        setor: row.setor,
                        pode_aprovar: event.currentTarget.checked,
                      })
                    }
                  />
                ),
              },
              {
                key: 'remover',
                title: '',
                onPhone: 'corner',
                cell: (row) => (
                  <RemoveButton
                    label={`Remover ${nomeDoPerfil(row.user_id, usuarios)}`}
                    onClick={() => remove.mutate(row.id)}
                  />
                ),
              },
            ]}
          />
        )}
      </QueryState>
    </div>
  );
}
