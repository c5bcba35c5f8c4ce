/*
 * Draws one form for three purposes: signing in, signing up as a seller and asking for customer
 * access. The mode chooses the fields, while the values live in one object, so what was typed
 * survives a change of mode. Submitting runs the local rules first and calls onSubmit only when
 * they find nothing; both answer with remarks by field, which are shown in the same places.
 * Outside sign-in, any typed value also marks a long operation.
 */
import { Alert, Button, Loader, PasswordInput, TextInput } from '@mantine/core';
import { IconWifiOff } from '@tabler/icons-react';
import { type FormEvent, useEffect, useRef, useState } from 'react';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { beginLongOperation, endLongOperation } from '@/shared/longOperation';
import {
  type AuthErrors,
  type AuthMode,
  type AuthValues,
  EMPTY_AUTH_VALUES,
  validateAuth,
} from '../rules/authForm';
import styles from './AuthForm.module.css';
import { AuthModeSwitch } from './AuthModeSwitch';
import { ClienteCodigoField } from './ClienteCodigoField';

/**
 * Typed as a Record over AuthMode, so a new mode does not compile without its label.
 */
const SUBMIT_LABELS: Record<AuthMode, string> = {
  login: 'Entrar',
  signup: 'Criar Conta Vendedor',
  b2b: 'Solicitar Acesso B2B',
};
const DOTS = '••••••••';

type Props = {
  /**
   * With an invite, signing up does not ask for the company code; validateAuth gets the same flag,
   * so that the rules can match the visible fields.
   */
  hasInvite: boolean;
  /** Gives the remarks that only the server could make. */
  onSubmit: (mode: AuthMode, values: AuthValues) => Promise<AuthErrors>;
};

export function AuthForm({ hasInvite, onSubmit }: Props) {
  const [mode, setMode] = useState<AuthMode>('login');
  const [values, setValues] = useState(EMPTY_AUTH_VALUES);
  const [errors, setErrors] = useState<AuthErrors>({});
  const [submitting, setSubmitting] = useState(false);
  const form = useRef<HTMLFormElement>(null);
  const { isOnline } = useOnlineStatus();

  // Not while signing in: a browser fills that form by itself, and a page left open there should follow new builds.
  const holdsWork = mode !== 'login' && Object.values(values).some(Boolean);
  // Depends on the boolean, not on the values, so further typing does not begin again. The cleanup
  // pairs each begin with one end, whether the fields are emptied, the mode returns to login or
  // the form is left.
  useEffect(() => {
    if (!holdsWork) return;
    beginLongOperation();
    return endLongOperation;
  }, [holdsWork]);

  // Typing withdraws the remark on that field alone. The key stays with the value undefined, which
  // is why handleSubmit counts the keys of its own fresh remarks and not those of the errors
  // state.
  const setValue = (field: keyof AuthValues, value: string) => {
    setValues((current) => ({ ...current, [field]: value }));
    setErrors((current) => ({ ...current, [field]: undefined }));
  };
  // Ties an input to one field: the same key gives its name, value, remark and change handler.
  const text = (name: keyof AuthValues) => ({
    name,
    value: values[name],
    error: errors[name],
    onChange: (event: { currentTarget: { value: string } }) => setValue(name, event.currentTarget.value),
  });

  // Works with a local copy of the remarks, because the state set here is only visible in the next
  // render. With an empty e-mail, say, a remark from validateAuth skips the server and goes
  // straight to the focus step.
  async function handleSubmit(event: FormEvent) {
    event.preventDefault();
    if (submitting) return;
    let remarks = validateAuth(mode, values, hasInvite);
    setErrors(remarks);
    if (Object.keys(remarks).length === 0) {
      setSubmitting(true);
      try {
        remarks = await onSubmit(mode, values);
        setErrors(remarks);
      } finally {
        setSubmitting(false);
      }
    }
    // Remarks of either origin end here, and the focus goes to the first marked field in the order
    // of the form.
    if (Object.keys(remarks).length > 0) {
      // After the remarks are drawn, so that a screen reader reads the field together with its own.
      requestAnimationFrame(() => form.current?.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus());
    }
  }

  // Shared by sellers without an invite and by customers. Both write codigoEmpresa, so a typed
  // code stays when switching between them; only the hint differs.
  const codeField = (hint: string) => (
    <TextInput
      {...text('codigoEmpresa')}
      label="Código da Empresa *"
      placeholder="Ex: distribuidora-modelo"
      description={hint}
      inputWrapperOrder={['label', 'input', 'error', 'description']}
      autoComplete="off"
      autoCapitalize="none"
      spellCheck={false}
    />
  );

  return (
    <form ref={form} className={styles.form} onSubmit={handleSubmit} noValidate>
      <AuthModeSwitch mode={mode} onChange={setMode} />
      {!isOnline && (
        <Alert color="yellow" icon={<IconWifiOff size={20} />} role="status">
          Sem conexão com o servidor. Para entrar é preciso estar conectado.
        </Alert>
      )}
      {mode !== 'login' && (
        <TextInput {...text('nome')} label="Nome Completo" placeholder="Seu nome" autoComplete="name" />
      )}
      {mode === 'signup' &&
        !hasInvite &&
        codeField('Informe o código da empresa (slug) para vincular sua conta')}
      {mode === 'b2b' && codeField('Código da empresa fornecedora (slug)')}
      {mode === 'b2b' && (
        <ClienteCodigoField
          value={values.clienteCodigo}
          companyCode={values.codigoEmpresa}
          error={errors.clienteCodigo}
          onChange={(value) => setValue('clienteCodigo', value)}
          onFound={() => setErrors((current) => ({ ...current, clienteCodigo: undefined }))}
        />
      )}
      <TextInput
        {...text('email')}
        label="Email"
        placeholder="voce@empresa.com.br"
        type="email"
        autoComplete="username"
        autoCapitalize="none"
        spellCheck={false}
      />
      <PasswordInput
        {...text('password')}
        // Password managers look at a field once: a new one makes them offer a new password, or the saved one.
        key={mode === 'login' ? 'saved' : 'new'}
        label="Senha"
        placeholder={DOTS}
        autoComplete={mode === 'login' ? 'current-password' : 'new-password'}
      />
      {mode !== 'login' && (
        <PasswordInput
          {...text('confirmPassword')}
          label="Confirmar Senha"
          placeholder={DOTS}
          autoComplete="new-password"
          visibilityToggleButtonProps={{ 'aria-label': 'Mostrar ou ocultar a confirmação' }}
        />
      )}
      <Button
        type="submit"
        fullWidth
        className={styles.submit}
        disabled={submitting}
        leftSection={submitting ? <Loader size={18} color="currentColor" /> : undefined}
      >
        {submitting ? (mode === 'login' ? 'Entrando...' : 'Cadastrando...') : SUBMIT_LABELS[mode]}
      </Button>
      <p className={styles.footer}>
        {mode === 'login'
          ? 'Não tem conta? Escolha Vendedor ou Cliente acima'
          : 'Já tem conta? Clique em Entrar'}
      </p>
    </form>
  );
}
