/*
 * Renders the part of an API source's form that says where to ask, how to authenticate and where
 * the records lie in the answer. It keeps no state: values come from the form, and each edit goes
 * up as a partial change. AuthFields chooses the inputs for the current kind of authentication and
 * reports single settings, which ApiAddressFields merges into auth_config before passing them on.
 */
import { PasswordInput, SimpleGrid, Textarea, TextInput } from '@mantine/core';
import { SelectField } from '@/kit/pickers/SelectField';
import { type ApiSourceForm, type AuthConfig, authKinds } from '../rules/apiSource';
import styles from './api.module.css';

/**
 * A change names only the form fields it replaces. auth_config is one such field, so it has to be
 * handed over whole, with the untouched settings included.
 */
type Props = { form: ApiSourceForm; onChange: (changes: Partial<ApiSourceForm>) => void };

/**
 * Shared by the data request and the login request, which fall back differently when the choice is
 * cleared: GET for the data, POST for the login.
 */
const methods = [
  { value: 'GET', label: 'GET' },
  { value: 'POST', label: 'POST' },
] as const;
/**
 * 'Custom' is the one value tested below: it opens the input for the header's name.
 */
const tokenTypes = [
  { value: 'Bearer', label: 'Bearer' },
  { value: 'Token', label: 'Token' },
  { value: 'Custom', label: 'Custom Header' },
] as const;

/** Where the records are, and how the API knows who asks. */
export const ApiAddressFields = ({ form, onChange }: Props) => (
  <>
    <div className={styles.named}>
      <TextInput
        label="Nome"
        placeholder="Ex: API de Clientes"
        value={form.nome}
        onChange={({ currentTarget }) => onChange({ nome: currentTarget.value })}
      />
      <SelectField
        label="Método"
        options={methods}
        value={form.method}
        onChange={(method) => onChange({ method: method ?? 'GET' })}
      />
    </div>
    <TextInput
      label="URL do Endpoint"
      placeholder="https://api.exemplo.com.br/v1/clientes"
      type="url"
      value={form.url}
      onChange={({ currentTarget }) => onChange({ url: currentTarget.value })}
    />
    <SelectField
      label="Autenticação"
      options={authKinds}
      value={form.auth_type}
      onChange={(kind) => kind && kind !== form.auth_type && onChange({ auth_type: kind, auth_config: {} })}
    />
    <AuthFields
      kind={form.auth_type}
      config={form.auth_config}
      onChange={(changes) => onChange({ auth_config: { ...form.auth_config, ...changes } })}
    />
    <Textarea
      label="Headers Customizados (um por linha: Header: Valor)"
      placeholder="Content-Type: application/json"
      rows={3}
      classNames={{ input: styles.code }}
      value={form.headersText}
      onChange={({ currentTarget }) => onChange({ headersText: currentTarget.value })}
    />
    {form.method === 'POST' && (
      <Textarea
        label="Body (JSON)"
        placeholder='{"filtro": "ativo"}'
        rows={3}
        classNames={{ input: styles.code }}
        value={form.body_template}
        onChange={({ currentTarget }) => onChange({ body_template: currentTarget.value })}
      />
    )}
    <TextInput
      label="Caminho dos dados no JSON (response_path)"
      description="Use notação de ponto: data.results, response.items, etc."
      placeholder="data.items (deixe vazio se o array é a raiz)"
      value={form.response_path}
      onChange={({ currentTarget }) => onChange({ response_path: currentTarget.value })}
    />
  </>
);

/**
 * Here a change holds just the edited setting, and ApiAddressFields spreads it over the current
 * config. Choosing another kind starts from an empty config instead, so a password typed for
 * 'basic' doesn't linger under 'bearer'. Choosing the same kind again is ignored and keeps what
 * was typed.
 */
type AuthProps = { kind: string; config: AuthConfig; onChange: (changes: AuthConfig) => void };

function AuthFields({ kind, config, onChange }: AuthProps) {
  // Builds the props for one text setting. field('token') shows config.token, or an empty input
  // while it is unset, and typing abc reports { token: 'abc' }. Props written after the spread
  // override these, so their order in the JSX matters.
  const field = (name: string) => ({
    value: config[name] ?? '',
    // Asks for no more of the event than the value it reads, so one handler fits TextInput,
    // PasswordInput and Textarea alike.
    onChange: ({ currentTarget }: { currentTarget: { value: string } }) =>
      onChange({ [name]: currentTarget.value }),
    // Nobody's own password belongs into these.
    autoComplete: 'off',
  });
  switch (kind) {
    case 'bearer':
      return <PasswordInput label="Token" placeholder="seu-token-aqui" {...field('token')} />;
    case 'basic':
      // Browsers may ignore 'off' on password inputs. 'new-password' overrides it here, which
      // keeps them from filling in the user's own saved login.
      return (
        <SimpleGrid cols={{ base: 1, xs: 2 }}>
          <TextInput label="Usuário" {...field('username')} />
          <PasswordInput label="Senha" {...field('password')} autoComplete="new-password" />
        </SimpleGrid>
      );
    case 'api_key':
      // The header name shown at first is only a display default and enters the config when
      // someone edits the field. Emptying the field leaves it empty, because ?? replaces only null
      // and undefined.
      return (
        <SimpleGrid cols={{ base: 1, xs: 2 }}>
          <TextInput
            label="Nome do Header"
            {...field('header_name')}
            value={config.header_name ?? 'X-API-Key'}
          />
          <PasswordInput label="Chave" {...field('key')} autoComplete="new-password" />
        </SimpleGrid>
      );
    case 'login':
      // The login method and token type are display defaults too, stored once chosen. A
      // token_header typed under 'Custom' stays in the config when another token type is picked,
      // since changes are merged, so it is back when 'Custom' is chosen again.
      return (
        <div className={styles.frame}>
          <TextInput
            label="URL de Login"
            placeholder="https://api.exemplo.com.br/v1/login"
            type="url"
            {...field('login_url')}
          />
          <SimpleGrid cols={2}>
            <SelectField
              label="Método do Login"
              options={methods}
              value={config.login_method ?? 'POST'}
              onChange={(method) => onChange({ login_method: method ?? 'POST' })}
            />
            <SelectField
              label="Tipo do Token"
              options={tokenTypes}
              value={config.token_type ?? 'Bearer'}
              onChange={(type) => onChange({ token_type: type ?? 'Bearer' })}
            />
          </SimpleGrid>
          <Textarea
            label="Body do Login (JSON)"
            placeholder='{"usuario": "integracao", "senha": "sua-senha"}'
            rows={3}
            classNames={{ input: styles.code }}
            {...field('login_body')}
          />
          <TextInput
            label="Caminho do Token na Resposta"
            placeholder="data.token ou access_token"
            {...field('token_path')}
          />
          {config.token_type === 'Custom' && (
            <TextInput
              label="Nome do Header para o Token"
              placeholder="X-Auth-Token"
              {...field('token_header')}
            />
          )}
        </div>
      );
    default:
      // Other kinds have no settings to fill in.
      return null;
  }
}
