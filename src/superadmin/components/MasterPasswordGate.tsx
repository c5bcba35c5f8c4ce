/*
 * Asks for the master password before the console opens. The typed text lives in this component,
 * goes to useOpenConsole on submit, and the field and button stay disabled while the answer is
 * awaited.
 */
import { Button, PasswordInput } from '@mantine/core';
import { IconShieldLock } from '@tabler/icons-react';
import { type FormEvent, useState } from 'react';
import { showTitledNotice } from '@/shared/notices';
import { useOpenConsole } from '../data/consoleSession';
import styles from './MasterPasswordGate.module.css';

export function MasterPasswordGate() {
  const [password, setPassword] = useState('');
  const open = useOpenConsole();

  function submit(event: FormEvent) {
    // Otherwise the browser would send the form itself and load the page anew.
    event.preventDefault();
    // Trimmed for the test alone: the password is sent exactly as typed, outer spaces included.
    if (!password.trim()) {
      showTitledNotice({ title: 'Digite a senha master', variant: 'destructive' });
      return;
    }
    // Settled covers success and failure, so a refused password has to be typed again from an
    // empty field.
    open.mutate(password, { onSettled: () => setPassword('') });
  }

  return (
    <main className={styles.page}>
      <form className={styles.card} onSubmit={submit}>
        <IconShieldLock className={styles.emblem} size={44} stroke={1.5} aria-hidden />
        <h1>Super Admin</h1>
        <p>Digite a senha master para acessar a área de administração da plataforma</p>
        <PasswordInput
          label="Senha Master"
          placeholder="••••••••••••"
          autoComplete="current-password"
          autoFocus
          value={password}
          disabled={open.isPending}
          onChange={(event) => setPassword(event.currentTarget.value)}
        />
        <Button type="submit" fullWidth disabled={open.isPending}>
          {open.isPending ? 'Verificando...' : 'Acessar'}
        </Button>
      </form>
    </main>
  );
}
