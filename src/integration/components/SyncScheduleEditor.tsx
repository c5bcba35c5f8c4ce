/*
 * Edits the schedule of one source as a controlled form: the settings come in as value, and an
 * edit goes out through onChange as a full new object. The switch decides whether the rest is
 * shown, and the frequency decides which fields follow: an interval, or a list of times, with
 * weekdays added for the weekly one. Times are stored as one comma-separated string, taken apart
 * by timesOf for display and joined again on a change. The summary at the end is worked out from
 * the same value.
 */
import { ActionIcon, Button, Chip, Input, Select, Switch, TextInput } from '@mantine/core';
import { IconClock, IconPlus, IconTrash } from '@tabler/icons-react';
import { useMarkChanged } from '@/kit/dialogs/formChanges';
import parts from '@/kit/look/parts.module.css';
import { toggled } from '@/shared/toggled';
import { type SyncFrequency, type SyncScheduleSettings, scheduleSummary, timesOf } from '../rules/schedule';
import styles from './SyncScheduleEditor.module.css';

/**
 * The interval frequency is the one that hides the times; the other three share the same list of
 * times, and weekly alone adds the weekdays.
 */
const frequencies: { value: SyncFrequency; label: string }[] = [
  { value: 'interval', label: 'Por Intervalo' },
  { value: 'daily', label: 'Diário' },
  { value: 'weekly', label: 'Semanal' },
  { value: 'monthly', label: 'Mensal' },
];
/**
 * Select works with strings while the setting is a number, so it is converted both ways: 120 is
 * shown as '120' and stored again as 120. A stored number that is not in this list, such as 45,
 * matches no option.
 */
const intervals = [
  { value: '15', label: 'A cada 15 min' },
  { value: '30', label: 'A cada 30 min' },
  { value: '60', label: 'A cada 1 hora' },
  { value: '120', label: 'A cada 2 horas' },
  { value: '360', label: 'A cada 6 horas' },
  { value: '720', label: 'A cada 12 horas' },
];
/**
 * The position in this list is the day number that is stored, from 0 for Dom to 6 for Sáb, so Seg
 * and Qua together are kept as [1, 3]. Another order here would change the meaning of schedules
 * already saved. The plain sort after a toggle compares as text, which is right for single digits.
 */
const weekdays = ['Dom', 'Seg', 'Ter', 'Qua', 'Qui', 'Sex', 'Sáb'];

type Props = { value: SyncScheduleSettings; onChange: (value: SyncScheduleSettings) => void };

/** When one source is synchronised by itself. */
export function SyncScheduleEditor({ value, onChange }: Props) {
  const markChanged = useMarkChanged();
  // Lays the changes over the whole current value, so settings hidden at the moment are kept:
  // going from weekly to interval and back finds the same days and times.
  const change = (changes: Partial<SyncScheduleSettings>) => {
    markChanged();
    onChange({ ...value, ...changes });
  };
  // Derived anew on each render and not kept as state, so the inputs follow the stored string.
  // Their position is what identifies them, because a time may occur twice.
  const times = timesOf(value);
  // Empty times are dropped before joining: clearing the first of 08:00 and 12:00 stores '12:00',
  // and its input goes away. If none remains, the joined text is empty and the times that timesOf
  // gives for an empty setting are stored instead, so the schedule does not lose its last time.
  const changeTimes = (next: readonly string[]) =>
    change({ schedule_time: next.filter(Boolean).join(',') || timesOf({ schedule_time: '' }).join() });

  return (
    <fieldset className={styles.frame}>
      <Switch
        labelPosition="left"
        label={
          <span className={parts.line}>
            <IconClock size={18} aria-hidden />
            Agendamento Automático
          </span>
        }
        classNames={{ body: styles.switch }}
        checked={value.schedule_enabled}
        onChange={({ currentTarget }) => change({ schedule_enabled: currentTarget.checked })}
      />
      {value.schedule_enabled && (
        <>
          <Select
            label="Frequência"
            data={frequencies}
            allowDeselect={false}
            value={value.schedule_frequency}
            onChange={(frequency) => frequency && change({ schedule_frequency: frequency })}
          />
          {value.schedule_frequency === 'interval' ? (
            <Select
              label="Intervalo (minutos)"
              data={intervals}
              allowDeselect={false}
              value={String(value.schedule_interval_minutes)}
              onChange={(minutes) => minutes && change({ schedule_interval_minutes: Number(minutes) })}
            />
          ) : (
            <Input.Wrapper label="Horários de Execução" labelElement="div">
              <div className={parts.toolbar}>
                {times.map((time, place) => (
                  // The same time may stand twice, and keeps its place while it is edited.
                  <span key={place} className={styles.time}>
                    <TextInput
                      type="time"
                      aria-label={`Horário ${place + 1}`}
                      value={time}
                      onChange={({ currentTarget }) =>
                        changeTimes(times.map((one, other) => (other === place ? currentTarget.value : one)))
                      }
                    />
                    {times.length > 1 && (
                      <ActionIcon
                        variant="subtle"
                        color="gray"
                        aria-label={`Remover horário ${time}`}
                        onClick={() => changeTimes(times.filter((_, other) => other !== place))}
                      >
                        <IconTrash size={16} />
                      </ActionIcon>
                    )}
                  </span>
                ))}
                <Button
                  variant="subtle"
                  leftSection={<IconPlus size={16} />}
                  onClick={() => changeTimes([...times, '12:00'])}
                >
                  Adicionar horário
                </Button>
              </div>
              {times.length > 1 && (
                <p className={parts.quiet}>
                  {times.length} execuções programadas por{' '}
                  {value.schedule_frequency === 'daily' ? 'dia' : 'data'}
                </p>
              )}
            </Input.Wrapper>
          )}
          {value.schedule_frequency === 'weekly' && (
            <Input.Wrapper label="Dias da Semana" labelElement="div">
              <div className={parts.toolbar}>
                {weekdays.map((name, day) => (
                  <Chip
                    key={name}
                    checked={value.schedule_days_of_week.includes(day)}
                    onChange={() =>
                      change({ schedule_days_of_week: toggled(value.schedule_days_of_week, day).sort() })
                    }
                  >
                    {name}
                  </Chip>
                ))}
              </div>
            </Input.Wrapper>
          )}
          <p className={parts.quiet}>{scheduleSummary(value)}</p>
        </>
      )}
    </fieldset>
  );
}
