/*
 * Registers promoters and lists the existing ones. A single state object holds the three inputs
 * and goes to the save hook as a whole, while the list below is read by a query of its own.
 */
import { Button, Stack, TextInput } from '@mantine/core';
import { type FormEvent, useState } from 'react';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { Section } from '@/kit/page/Section';
import { usePromotores, useSavePromotor } from '../data/promotores';
import styles from './trade.module.css';

/**
 * Serves as both the starting state and the reset after saving, and its keys are the names that
 * field accepts.
 */
const blank = { codigo: '', nome: '', email: '' };

export function PromotoresTab() {
  const save = useSavePromotor();
  const [fields, setFields] = useState(blank);
  // A plain function that returns an input, not a component. A component defined in here would be
  // a new type on each render, and its input would lose focus after every keystroke.
  const field = (name: keyof typeof blank, label: string) => (
    <TextInput
      label={label}
      type={name === 'email' ? 'email' : 'text'}
      value={fields[name]}
      onChange={({ currentTarget }) => setFields({ ...fields, [name]: currentTarget.value })}
    />
  );

  // Sends the fields as typed, since the trimming on the button only tests for blanks. They are
  // cleared on success only, so a failed save can be repeated without retyping.
  function add(event: FormEvent) {
    event.preventDefault();
    save.mutate(fields, { onSuccess: () => setFields(blank) });
  }

  return (
    <Stack gap="md">
      <Section title="Novo promotor">
        <form className={styles.inputs} onSubmit={add} noValidate>
          {field('codigo', 'Código')}
          {field('nome', 'Nome')}
          {field('email', 'Email')}
          {/* Nobody can take a nameless promoter away again. */}
          <Button
            type="submit"
            loading={save.isPending}
            disabled={!fields.codigo.trim() || !fields.nome.trim()}
          >
            Adicionar
          </Button>
        </form>
      </Section>
      <Section title="Promotores">
        <QueryState query={usePromotores()} empty={{ title: 'Nenhum promotor cadastrado' }}>
          {(promotores) =>
            promotores.map(({ id, codigo, nome, email }) => (
              <div key={id} className={styles.row}>
                <div className={styles.rowText}>
                  {codigo} · {nome}
                  <p className={parts.quiet}>{email}</p>
                </div>
              </div>
            ))
          }
        </QueryState>
      </Section>
    </Stack>
  );
}
