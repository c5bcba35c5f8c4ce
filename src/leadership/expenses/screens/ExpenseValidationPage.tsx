/*
 * Lets admins set how receipts are checked automatically and which terms are prohibited. The
 * stored settings load first, and the form falls back to defaults when there are none. Switches
 * and the term list both write into one set of unsaved changes, and nothing reaches the server
 * until the save button is pressed. Turning off the main switch disables the other controls but
 * keeps their values.
 */
import { ActionIcon, Button, Pill, Switch, Text, TextInput } from '@mantine/core';
import { IconPlus } from '@tabler/icons-react';
import { useState } from 'react';

import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { ActionBar } from '@/kit/page/ActionBar';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { Section } from '@/kit/page/Section';
import { useChanges } from '@/kit/records/useChanges';
import { LeadershipLayout } from '@/leadership/frame/components/LeadershipLayout';
import { AdminsOnly } from '@/leadership/settings/components/AdminsOnly';
import { notice } from '@/shared/notices';
import { countOf } from '@/shared/text';
import {
  useExpenseValidationConfig,
  useSaveExpenseValidationConfig,
  type ValidationFields,
} from '../data/validationConfig';
import { prohibitedTermsTemplate } from '../rules/prohibitedTerms';

/**
 * Shown when no settings are stored yet. They count as unsaved until the first save, which sends
 * all of them.
 */
const defaults: ValidationFields = {
  validation_enabled: true,
  require_valid_document: true,
  auto_flag_on_violation: true,
  prohibited_terms: [],
};

/**
 * Each name is also the key of a boolean field, so one loop can read and write all three. The 'as
 * const' keeps the names as literals, which lets TypeScript accept them as keys of the fields.
 */
const switches = [
  {
    name: 'validation_enabled',
    label: 'Validação Automática',
    description: 'Analisar comprovantes automaticamente ao fazer upload',
  },
  {
    name: 'require_valid_document',
    label: 'Exigir Documento Fiscal Válido',
    description: 'Marcar como fora da política se a imagem não for um documento fiscal',
  },
  {
    name: 'auto_flag_on_violation',
    label: 'Marcar Automaticamente',
    description: 'Definir status "Fora da Política" quando violações forem detectadas',
  },
] as const;

/**
 * The form is mounted only after the query has an answer, so it begins with the stored values or
 * with a real null, and not with defaults that loading would then replace.
 */
export function ExpenseValidationPage() {
  const config = useExpenseValidationConfig();
  return (
    <AdminsOnly>
      <LeadershipLayout title="Validação de Despesas" showBackButton backTo="/lideranca/configuracoes" narrow>
        <QueryState query={config} loading={<PageSpinner />}>
          {(stored) => <ConfigForm stored={stored} />}
        </QueryState>
      </LeadershipLayout>
    </AdminsOnly>
  );
}

/**
 * The first save sends all fields, since there is no stored row to complete a partial one; later
 * saves send just the differences. On success, markSaved receives the changes as they stood when
 * the button was pressed, so what was typed while the request ran is not passed as saved.
 */
function ConfigForm({ stored }: { stored: ValidationFields | null }) {
  const { values: fields, changes, changesOf, change, markSaved } = useChanges(stored ?? defaults);
  const save = useSaveExpenseValidationConfig();
  // The main switch stays usable when validation is off, as it is the only way to turn the rest
  // back on.
  const { validation_enabled, prohibited_terms } = fields;
  return (
    <>
      <Section title="Validação por IA">
        A IA analisa automaticamente os comprovantes de despesas para verificar se são documentos fiscais
        válidos e detectar itens proibidos pela política da empresa.
      </Section>
      <Section
        title="Configurações Gerais"
        description="Controle como a validação por IA funciona para as despesas"
      >
        {switches.map(({ name, ...texts }) => (
          <Switch
            key={name}
            {...texts}
            my="sm"
            checked={fields[name]}
            disabled={name !== 'validation_enabled' && !validation_enabled}
            onChange={(event) => change({ [name]: event.currentTarget.checked })}
          />
        ))}
      </Section>
      <ProhibitedTerms
        terms={prohibited_terms}
        disabled={!validation_enabled}
        onChange={(terms) => change({ prohibited_terms: terms })}
      />
      <ActionBar>
        <Button
          loading={save.isPending}
          onClick={() => save.mutate(stored ? changesOf() : fields, { onSuccess: () => markSaved(changes) })}
        >
          Salvar Configurações
        </Button>
      </ActionBar>
    </>
  );
}

/**
 * The list belongs to the parent form. Edits hand over a whole new array, and the readonly type
 * stops this component from changing the given one in place.
 */
type TermsProps = { terms: readonly string[]; disabled: boolean; onChange: (terms: string[]) => void };

/**
 * Edits the list of prohibited terms. Only the text being typed is kept here; adding, loading the
 * template, clearing and removing a pill all pass through onChange and remain unsaved until the
 * form is saved. The terms serve as React keys and are removed by value, so they have to be
 * unique, which add and loadTemplate both look after.
 */
function ProhibitedTerms({ terms, disabled, onChange }: TermsProps) {
  const [typed, setTyped] = useState('');

  // Runs from the plus button and from the Enter key.
  function add() {
    // Trimming and lower case come before the comparison, so ' Cerveja ' becomes 'cerveja' and
    // counts as a duplicate of it.
    const term = typed.trim().toLowerCase();
    // The button is disabled for blank text, but Enter gets here regardless.
    if (!term) return;
    // The typed text stays in the field after the warning, so it can be corrected; it is cleared
    // only once a term was added.
    if (terms.includes(term)) return notice.warning('Este termo já está na lista');
    onChange([...terms, term]);
    setTyped('');
  }

  // Adds to the list without replacing it: the user's own terms stay in front, and the missing
  // ones follow in template order.
  function loadTemplate() {
    // Compared exactly as written, so template terms have to be in lower case to match what add
    // stores. If a template of 10 terms has 2 in the list already, 8 are added and the notice says
    // 8.
    const missing = prohibitedTermsTemplate.filter((term) => !terms.includes(term));
    if (missing.length === 0) return notice.info('Todos os termos do template já estão na lista');
    onChange([...terms, ...missing]);
    notice.success(`${missing.length} termos adicionados do template`);
  }

  // Empties the list in the form only. No question is asked, since the stored terms remain until
  // the settings are saved.
  function clear() {
    onChange([]);
    notice.info('Todos os termos foram removidos');
  }

  return (
    <Section
      title="Termos Proibidos"
      description="Itens que, se detectados no comprovante, marcam a despesa para revisão"
    >
      <div className={parts.toolbar}>
        <Button variant="default" disabled={disabled} onClick={loadTemplate}>
          Carregar Template
        </Button>
        {terms.length > 0 && (
          <Button variant="subtle" color="red" disabled={disabled} onClick={clear}>
            Limpar Tudo
          </Button>
        )}
      </div>
      <div className={parts.line}>
        <TextInput
          aria-label="Termo proibido"
          placeholder="Digite um termo proibido..."
          value={typed}
          disabled={disabled}
          style={{ flex: 1 }}
          onChange={(event) => setTyped(event.currentTarget.value)}
          onKeyDown={(event) => event.key === 'Enter' && add()}
        />
        <ActionIcon
          variant="filled"
          size={44}
          aria-label="Adicionar termo"
          disabled={disabled || typed.trim() === ''}
          onClick={add}
        >
          <IconPlus size={20} aria-hidden />
        </ActionIcon>
      </div>
      {terms.length === 0 ? (
        <Text c="dimmed" mt="sm">
          Nenhum termo proibido configurado. Adicione termos como "cerveja", "cigarro", etc.
        </Text>
      ) : (
        <>
          <Pill.Group mt="sm">
            {terms.map((term) => (
              <Pill
                key={term}
                size="md"
                c="red"
                withRemoveButton
                disabled={disabled}
                removeButtonProps={{ 'aria-label': `Remover ${term}`, 'aria-hidden': false, tabIndex: 0 }}
                onRemove={() => onChange(terms.filter((one) => one !== term))}
              >
                {term}
              </Pill>
            ))}
          </Pill.Group>
          <Text size="sm" c="dimmed" mt="sm">
            {countOf(terms.length, 'termo configurado', 'termos configurados')}
          </Text>
        </>
      )}
    </Section>
  );
}
