/*
 * Lets a shopper sign in, register or edit their own data in one store. The forms hold what is
 * typed, refuse a faulty login or registration with a notice before any call, and send the rest
 * through callAccounts with an action name. The customer that comes back goes to the parent by
 * callback, and nothing here keeps it. Passwords are sent exactly as typed, while other texts are
 * trimmed.
 */
import { Anchor, Button, PasswordInput, Stack, TextInput } from '@mantine/core';
import { type FormEvent, useState } from 'react';
import { useWrite } from '@/backend/useWrite';
import { MaskedField } from '@/kit/fields/MaskedField';
import { digitsOf, isValidCpf } from '@/shared/documents';
import { showTitledNotice } from '@/shared/notices';
import { callAccounts, type LojaCliente } from '../data/account';
import styles from './Storefront.module.css';
import { useKeptForm } from './useKeptForm';

type Props = { storeId: string; onSignedIn: (cliente: LojaCliente) => void };

/**
 * Shared by both forms for faults found before sending; failures of the call itself go by each
 * write's failureTitle.
 */
const refuse = (title: string) => showTitledNotice({ title, variant: 'destructive' });

/**
 * Shows one form at a time, login first. Switching unmounts the other, so whatever LoginForm held
 * in its own state is gone when the shopper returns to it.
 */
export function AccountSteps(props: Props) {
  const [isNew, setIsNew] = useState(false);
  return (
    <div className={styles.box}>
      {isNew ? <RegisterForm {...props} /> : <LoginForm {...props} />}
      <p>
        {isNew ? 'Já tem conta?' : 'Não tem conta?'}{' '}
        <Anchor component="button" type="button" onClick={() => setIsNew(!isNew)}>
          {isNew ? 'Entrar' : 'Cadastre-se'}
        </Anchor>
      </p>
    </div>
  );
}

/**
 * One field takes CPF, e-mail or phone, and the text goes out as a single identificador; telling
 * the three apart is not done here.
 */
function LoginForm({ storeId, onSignedIn }: Props) {
  const [identificador, setIdentificador] = useState('');
  const [senha, setSenha] = useState('');
  const login = useWrite({
    write: (fields: object) => callAccounts(storeId, 'login', fields),
    success: ({ nome }) => `Bem-vindo, ${nome}!`,
    failureTitle: 'Erro no login',
    changes: [],
  });
  function submit(event: FormEvent) {
    // Without this the browser would submit the form itself and reload the page.
    event.preventDefault();
    // Trimming the password serves only the test for blankness. It is sent untrimmed below,
    // because spaces may belong to it.
    if (!identificador.trim() || !senha.trim()) return refuse('Preencha todos os campos');
    login.mutate({ identificador: identificador.trim(), senha }, { onSuccess: onSignedIn });
  }
  return (
    <form onSubmit={submit} noValidate>
      <Stack gap="sm">
        <h1>Entrar</h1>
        <TextInput
          label="CPF, e-mail ou telefone"
          placeholder="Digite seu CPF, e-mail ou telefone"
          autoComplete="username"
          value={identificador}
          onChange={(event) => setIdentificador(event.currentTarget.value)}
        />
        <PasswordInput
          label="Senha"
          placeholder="Sua senha"
          autoComplete="current-password"
          value={senha}
          onChange={(event) => setSenha(event.currentTarget.value)}
        />
        <Button type="submit" loading={login.isPending}>
          Entrar
        </Button>
      </Stack>
    </form>
  );
}

/**
 * Builds a new object, so the form's state keeps the spaces while the shopper is still typing.
 */
const trimmed = (texts: Record<string, string>) =>
  Object.fromEntries(Object.entries(texts).map(([name, text]) => [name, text.trim()]));

/**
 * Doubles as the list of fields: its keys type both faultOf and the field helper, so a new input
 * starts with an entry here.
 */
const blank = { nome: '', cpf: '', telefone: '', email: '', endereco: '', senha: '', confirmarSenha: '' };

/**
 * Gives the first fault only, from missing fields to the repeated password, or null when the form
 * may be sent. The address is not looked at and so stays optional.
 */
function faultOf({ nome, cpf, telefone, email, senha, confirmarSenha }: typeof blank): string | null {
  if ([nome, cpf, telefone, email].some((text) => !text.trim()) || !senha) return 'Preencha todos os campos';
  if (!isValidCpf(cpf)) return 'CPF inválido';
  // A rough check of shape: something, an @, something, a dot, something. It does not prove that
  // the mailbox exists.
  if (!/\S+@\S+\.\S+/.test(email)) return 'E-mail inválido';
  if (senha.length < 4) return 'Senha deve ter no mínimo 4 caracteres';
  return senha === confirmarSenha ? null : 'As senhas não coincidem';
}

function RegisterForm({ storeId, onSignedIn }: Props) {
  // The two password fields are named apart from the rest, so a new secret field belongs in this
  // list as well as in blank.
  const { form, change, forget } = useKeptForm('loja-cadastro', blank, ['senha', 'confirmarSenha']);
  const register = useWrite({
    write: (fields: object) => callAccounts(storeId, 'register', fields),
    success: 'Cadastro realizado com sucesso!',
    failureTitle: 'Erro no cadastro',
    changes: [],
  });
  // Gives an input its value and handler in one spread. The CPF field is wired by hand instead,
  // because MaskedField hands over the text itself and not an event.
  const field = (name: keyof typeof blank) => ({
    value: form[name],
    onChange: (event: { currentTarget: { value: string } }) => change({ [name]: event.currentTarget.value }),
  });
  function submit(event: FormEvent) {
    event.preventDefault();
    const fault = faultOf(form);
    if (fault) return refuse(fault);
    // The repeated password has done its work in faultOf and is left out of what is sent. Taking
    // senha out of texts keeps it from being trimmed.
    const { senha, confirmarSenha: _, ...texts } = form;
    register.mutate(
      { ...trimmed(texts), cpf: digitsOf(form.cpf), senha },
      {
        // Runs on success only, so a failed registration does not clear what was typed. The kept
        // form is dropped before the parent learns of the customer and reacts.
        onSuccess: (cliente) => {
          forget();
          onSignedIn(cliente);
        },
      },
    );
  }
  return (
    <form onSubmit={submit} noValidate>
      <Stack gap="sm">
        <h1>Criar conta</h1>
        <TextInput label="Nome completo *" placeholder="Seu nome" autoComplete="name" {...field('nome')} />
        <MaskedField
          mask="cpf"
          label="CPF *"
          placeholder="000.000.000-00"
          value={form.cpf}
          onChange={(cpf) => change({ cpf })}
        />
        <TextInput
          label="Telefone / WhatsApp *"
          placeholder="(00) 00000-0000"
          type="tel"
          autoComplete="tel"
          {...field('telefone')}
        />
        <TextInput
          label="E-mail *"
          placeholder="voce@exemplo.com.br"
          type="email"
          autoComplete="email"
          {...field('email')}
        />
        <TextInput
          label="Endereço de entrega"
          placeholder="Rua, número, bairro, cidade"
          autoComplete="street-address"
          {...field('endereco')}
        />
        <PasswordInput
          label="Senha *"
          placeholder="Mínimo 4 caracteres"
          autoComplete="new-password"
          {...field('senha')}
        />
        <PasswordInput
          label="Confirmar senha *"
          placeholder="Repita a senha"
          autoComplete="new-password"
          {...field('confirmarSenha')}
        />
        <Button type="submit" loading={register.isPending}>
          Cadastrar
        </Button>
      </Stack>
    </form>
  );
}

type PanelProps = { cliente: LojaCliente; onSaved: (cliente: LojaCliente) => void; onClose: () => void };

/**
 * Edits a customer who is already signed in. The store comes from the customer's own vitrine_id,
 * and the saved customer goes back through onSaved; closing the panel is left to onClose.
 */
export function CustomerData({ cliente, onSaved, onClose }: PanelProps) {
  const { nome, telefone, email, endereco } = cliente;
  // Read once, on mounting: a later change of cliente does not refresh the fields. A null address
  // becomes an empty text for the input, and the password starts empty because it is only ever a
  // new one.
  const [form, setForm] = useState({ nome, telefone, email, endereco: endereco ?? '', senha: '' });
  const save = useWrite({
    write: (fields: object) => callAccounts(cliente.vitrine_id, 'update', fields),
    success: 'Dados atualizados com sucesso!',
    failureTitle: 'Erro ao atualizar',
    changes: [],
  });
  const field = (name: keyof typeof form) => ({
    value: form[name],
    onChange: (event: { currentTarget: { value: string } }) => {
      // Taken out before setForm, since React may run the updater after the event is over, when
      // currentTarget is no longer set.
      const { value } = event.currentTarget;
      setForm((typed) => ({ ...typed, [name]: value }));
    },
  });
  return (
    <form
      className={styles.box}
      noValidate
      onSubmit={(event) => {
        event.preventDefault();
        // The address is set apart so that the filter below cannot drop it when it is empty.
        const { endereco, senha, ...texts } = form;
        // Clearing both phone and address sends endereco as an empty text and no telefone at all.
        // A name of nothing but spaces is trimmed to empty and dropped too; an empty password
        // likewise, which keeps the old one.
        const typed = Object.entries({ ...trimmed(texts), senha }).filter(([, text]) => text !== '');
        // Only an address may be emptied; whatever else is left out stays as it was.
        save.mutate(
          { cliente_id: cliente.id, endereco: endereco.trim(), ...Object.fromEntries(typed) },
          { onSuccess: onSaved },
        );
      }}
    >
      <h2>Editar dados</h2>
      <TextInput label="Nome" {...field('nome')} />
      <TextInput label="Telefone" type="tel" {...field('telefone')} />
      <TextInput label="E-mail" type="email" {...field('email')} />
      <TextInput
        label="Endereço de entrega"
        placeholder="Rua, número, bairro, cidade"
        {...field('endereco')}
      />
      <PasswordInput
        label="Nova senha (deixe vazio para manter)"
        placeholder="Mínimo 4 caracteres"
        autoComplete="new-password"
        {...field('senha')}
      />
      <Button type="submit" loading={save.isPending}>
        Salvar alterações
      </Button>
      <Button variant="default" onClick={onClose}>
        Fechar
      </Button>
    </form>
  );
}
