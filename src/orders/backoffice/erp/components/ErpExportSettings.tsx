/*
 * Edits the schedule and the connection for sending orders to the ERP. The company row and the
 * token are read separately, and the form appears once both are there, as its starting values are
 * made from the two. Edits stay in the form until it is saved, and then only the changes go out,
 * with the token handled on its own. The sending times are edited in a field with a text of its
 * own, which hands complete lists back to the form.
 */
import { Button, CloseButton, Group, PasswordInput, Switch, TextInput } from '@mantine/core';
import { type ChangeEvent, useState } from 'react';
import { type EmpresaConfig, useEmpresaConfig, useEmpresaCredencial } from '@/access/data/companySettings';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { Section } from '@/kit/page/Section';
import { useChanges } from '@/kit/records/useChanges';
import { notice } from '@/shared/notices';
import { useSaveErpSendSettings } from '../data/erpSend';
import { isTimeOfDay, sendSettingsOf } from '../rules/sendSettings';
import styles from './erp.module.css';

/** When and where orders are sent by themselves. */
export function ErpExportSettings() {
  const config = useEmpresaConfig();
  const token = useEmpresaCredencial('erp_api_token');
  return (
    <Section title="Agendamento e API">
      <QueryState query={config}>
        {(row) => (
          <QueryState query={token}>{(secret) => <SettingsForm row={row} token={secret} />}</QueryState>
        )}
      </QueryState>
    </Section>
  );
}

/** A company on its first day has no row yet, and gets it by saving. */
function SettingsForm({ row, token }: { row: EmpresaConfig | null; token: string | null }) {
  // A missing row is replaced by an empty object, so the form starts without one in the same way.
  const {
    values: settings,
    changes,
    changesOf,
    change,
    markSaved,
  } = useChanges(sendSettingsOf(row ?? {}, token));
  const save = useSaveErpSendSettings();
  // Ties a text input to the setting of the same name; the three names allowed are settings that
  // hold text.
  const text = (name: 'erp_api_url' | 'erp_api_token' | 'erp_status_pos_envio') => ({
    value: settings[name],
    onChange: (event: ChangeEvent<HTMLInputElement>) => change({ [name]: event.currentTarget.value }),
  });
  // The field for the delay takes whole minutes from zero up: "12.5" becomes 12, while an empty or
  // negative entry becomes 0.
  return (
    <form
      className={styles.form}
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and reload the page.
        event.preventDefault();
        // The token is kept apart from the row, whose column always reads empty: there is nothing to compare it with.
        const { erp_api_token, ...others } = settings;
        // Either false, which adds nothing when spread, or an object with the new token. A missing
        // token and an empty field count as equal, so an untouched field sends nothing; clearing a
        // stored token sends an empty text.
        const newToken = erp_api_token !== (token ?? '') && { erp_api_token };
        // On success the changes of the moment of saving are marked, not what was typed while the
        // request was under way.
        save.mutate({ ...changesOf(others), ...newToken }, { onSuccess: () => markSaved(changes) });
      }}
    >
      <TextInput
        label="URL da API do ERP"
        type="url"
        inputMode="url"
        placeholder="https://erp.exemplo.com.br/api"
        {...text('erp_api_url')}
      />
      <PasswordInput
        label="Token de Autenticação (opcional)"
        placeholder="Bearer token, se exigido"
        autoComplete="off"
        {...text('erp_api_token')}
      />
      <Switch
        label="Envio automático"
        description="Quando ativado, o sistema envia pedidos pendentes nos horários configurados. Os administradores são avisados se algum não puder ser enviado."
        checked={settings.erp_envio_automatico}
        onChange={(event) => change({ erp_envio_automatico: event.currentTarget.checked })}
      />
      <TextInput
        label="Atraso mínimo desde a digitação (minutos)"
        type="number"
        min={0}
        value={String(settings.erp_envio_intervalo_min)}
        onChange={(event) =>
          change({
            erp_envio_intervalo_min: Math.max(0, Number.parseInt(event.currentTarget.value, 10) || 0),
          })
        }
      />
      <TextInput
        label="Status do pedido após envio"
        placeholder="sent_to_erp"
        {...text('erp_status_pos_envio')}
      />
      <TimesField
        times={settings.erp_envio_horarios}
        onChange={(times) => change({ erp_envio_horarios: times })}
      />
      <Group justify="flex-end">
        <Button type="submit" disabled={save.isPending}>
          {save.isPending ? 'Salvando...' : 'Salvar'}
        </Button>
      </Group>
    </form>
  );
}

/**
 * The half-typed time lives here, while the list belongs to the form; adding or removing a time is
 * stored only when the form is saved.
 */
function TimesField({ times, onChange }: { times: string[]; onChange: (times: string[]) => void }) {
  const [text, setText] = useState('');

  function add() {
    const time = text.trim();
    if (!isTimeOfDay(time)) return notice.error('Formato inválido', { description: 'Use HH:MM' });
    // A time already in the list is not added twice, and the text stays in the field.
    if (times.includes(time)) return;
    // Sorts a new array, so the one passed in is not changed. Times written as HH:MM sort as text
    // in the order of the day: 08:00 before 14:30.
    onChange([...times, time].sort());
    setText('');
  }

  return (
    <div className={styles.stack}>
      <Group align="flex-end" gap="xs" wrap="nowrap">
        <TextInput
          flex={1}
          label="Horários de envio (HH:MM)"
          placeholder="08:00"
          value={text}
          onChange={(event) => setText(event.currentTarget.value)}
          onKeyDown={(event) => {
            if (event.key !== 'Enter') return;
            // Enter would otherwise submit the surrounding form and save the settings instead of
            // adding the time.
            event.preventDefault();
            add();
          }}
        />
        <Button variant="default" onClick={add}>
          Adicionar
        </Button>
      </Group>
      {times.length === 0 ? (
        <p className={parts.quiet}>Sem horários — envia em qualquer execução do agendador.</p>
      ) : (
        <ul className={styles.times}>
          {times.map((time) => (
            <li key={time} className={styles.time}>
              {time}
              <CloseButton
                size={32}
                aria-label={`Remover ${time}`}
                onClick={() => onChange(times.filter((one) => one !== time))}
              />
            </li>
          ))}
        </ul>
      )}
    </div>
  );
}
