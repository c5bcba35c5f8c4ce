/*
 * Draws the inputs for one automation action from the field list that the rules keep for its type,
 * so a new field of a known kind needs no code here. The component holds no state: each input
 * reads its value from the config it is given and hands a changed copy to the parent. A type
 * without a list shows no inputs, only its hint if it has one.
 */
import { Textarea, TextInput } from '@mantine/core';
import { DecimalField } from '@/kit/fields/DecimalField';
import parts from '@/kit/look/parts.module.css';
import { SelectField } from '@/kit/pickers/SelectField';
import { type Config, useCompanyMembers } from '../data/automations';
import { actionFields, actionHints } from '../rules/automations';

type Props = { type: string; config: Config; onChange: (config: Config) => void };

/** The settings of one action. What another type left behind stays, and is shown where it fits. */
export function ActionFields({ type, config, onChange }: Props) {
  return (
    <>
      {actionFields[type]?.map(({ name, label, placeholder, kind, options, usual, onlyIf }) => {
        // The pair names another setting and the value it must have. Hiding a field doesn't remove
        // its value from the config.
        if (onlyIf && config[onlyIf[0]] !== onlyIf[1]) return null;
        const value = config[name];
        // The whole config is copied first, so settings that aren't on screen survive the change.
        const change = (next: string | number) => onChange({ ...config, [name]: next });
        const shared = { label, placeholder };
        if (options) {
          // The usual choice is only displayed; it enters the config once the user picks
          // something.
          const chosen = String(value ?? usual);
          return (
            <SelectField
              key={name}
              {...shared}
              options={options}
              value={chosen}
              onChange={(next) => change(next ?? chosen)}
            />
          );
        }
        if (kind === 'member') {
          return <MemberField key={name} {...shared} value={String(value ?? '')} onChange={change} />;
        }
        // A stored 0, like text that is no number, appears as an empty field, and emptying the
        // field stores 0.
        if (kind === 'whole') {
          return (
            <DecimalField
              key={name}
              {...shared}
              min={0}
              max={3650}
              maxDigits={0}
              value={Number(value) || null}
              onChange={(next) => change(next ?? 0)}
            />
          );
        }
        const text = {
          ...shared,
          value: String(value ?? ''),
          // Typed by the one property it reads, so the same handler fits both the one-line and the
          // many-line input.
          onChange: (event: { currentTarget: { value: string } }) => change(event.currentTarget.value),
        };
        return kind === 'lines' ? (
          <Textarea key={name} {...text} autosize minRows={3} />
        ) : (
          <TextInput key={name} {...text} />
        );
      })}
      {actionHints[type] && <p className={parts.quiet}>{actionHints[type]}</p>}
    </>
  );
}

/**
 * An empty value stands for nobody chosen. A change is passed on only with an id, so a person can
 * be replaced but not cleared.
 */
type MemberProps = {
  label: string;
  placeholder?: string;
  value: string;
  onChange: (userId: string) => void;
};

/** Nobody knows an id by heart: its person is picked by name. */
const MemberField = ({ value, onChange, ...field }: MemberProps) => (
  <SelectField
    {...field}
    query={useCompanyMembers()}
    toOption={(member) => ({ value: member.id, label: member.nome || member.email || member.id })}
    value={value || null}
    valueLabel={value}
    onChange={(id) => id && onChange(id)}
  />
);
