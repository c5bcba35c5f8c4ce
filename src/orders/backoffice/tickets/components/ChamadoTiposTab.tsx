/*
 * Adds ticket types through a form and lists the known ones in a table below it. The form's fields
 * are local state, checked and converted only when submitted. The table's switch and its remove
 * button use one and the same write, which turns a type on or off; no type is deleted from here.
 */
import { Button, SimpleGrid, Switch, TextInput } from '@mantine/core';
import { useState } from 'react';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import { SelectField } from '@/kit/pickers/SelectField';
import { FOR_INFORMATION } from '@/shared/recordForm';
import { useChamadoTipos } from '../data/chamados';
import { useCreateChamadoTipo, useTurnChamadoTipo } from '../data/chamadoWrites';
import { slaFault } from '../rules/tickets';
import { chamadoPrioridadeLabels, chamadoSetores, optionsOf, wordOf } from '../rules/vocabulary';
import { RemoveButton } from './RemoveButton';
import styles from './tickets.module.css';

/**
 * Hours, used both as the form's starting value and as the fallback when the typed text gives no
 * usable number.
 */
const DEFAULT_SLA = 24;

/** The types that fill a new ticket's sector, priority and hours. */
export function ChamadoTiposTab() {
  const [nome, setNome] = useState('');
  const [setor, setSetor] = useState('financeiro');
  // Kept as text, as the input gives it, so the field can be empty or half typed; it becomes a
  // number only in `add`.
  const [sla, setSla] = useState(String(DEFAULT_SLA));
  const [prioridade, setPrioridade] = useState('normal');
  const [exigeAprovacao, setExigeAprovacao] = useState(false);
  // The rows may include inactive types, which the name column draws in another style and the
  // switch can turn on again.
  const tipos = useChamadoTipos(false);
  const save = useCreateChamadoTipo();
  // Shared by all rows, so each switch is disabled while any type is being turned on or off.
  const turn = useTurnChamadoTipo();

  // Saves the form as a new type. Only the name is cleared afterwards, and only on success:
  // sector, hours, priority and the approval mark stay, which helps when adding several similar
  // types.
  function add() {
    // The form is marked `noValidate`, so the browser does no checks and this line is what stops a
    // submit. The same `slaFault` also gives the field its error text, so the hours shown as wrong
    // are the hours refused here.
    if (nome.trim() === '' || slaFault(sla)) return;
    // The hours are cut to a whole number: "8" gives 8 and "36.5" gives 36. Text without a leading
    // number parses to NaN, and both NaN and 0 fall to the default of 24, as far as `slaFault`
    // lets such input through.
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
        noValidate
        onSubmit={(event) => {
          // Keeps the browser from reloading the page; the button and the Enter key both arrive
          // here.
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
            error={slaFault(sla)}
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
            description={FOR_INFORMATION}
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
                // Renamed while unpacking because `nome` is already the form's state in this
                // scope.
                cell: ({ nome: name, ativo }) => (
                  <span className={ativo ? undefined : styles.inactive}>{name}</span>
                ),
              },
              {
                key: 'setor',
                title: 'Setor',
                // A type without a known sector shows a dash.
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
                // Shows the stored state, not a local one, so it changes when the list is read
                // again and stays put if the write fails.
                cell: (tipo) => (
                  <Switch
                    display="inline-block"
                    aria-label={`${tipo.nome} ativo`}
                    checked={tipo.ativo}
                    disabled={turn.isPending}
                    onChange={(event) => turn.mutate({ id: tipo.id, ativo: event.currentTarget.checked })}
                  />
                ),
              },
              {
                key: 'remover',
                title: '',
                onPhone: 'corner',
                // Does the same as switching the type off: the row is kept with `ativo` false. On
                // a type that is already inactive it writes the same value again.
                cell: (tipo) => (
                  <RemoveButton
                    label={`Remover ${tipo.nome}`}
                    onClick={() => turn.mutate({ id: tipo.id, ativo: false })}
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
