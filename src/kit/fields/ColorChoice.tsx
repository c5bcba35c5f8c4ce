import { CheckIcon, ColorSwatch, Group, Input } from '@mantine/core';

type Color = { value: string; label: string };

type Props = {
  label: string;
  colors: readonly Color[];
  /** May be another colour than those offered: then none is marked. */
  value: string | null;
  onChange: (value: string) => void;
};

/** One of a few colours, all in sight; the chosen one is named. */
export function ColorChoice({ label, colors, value, onChange }: Props) {
  const chosen = colors.find((color) => color.value.toLowerCase() === value?.toLowerCase());
  return (
    <Input.Wrapper label={chosen ? `${label}: ${chosen.label}` : label} labelElement="div">
      <Group gap={4} role="radiogroup" aria-label={label}>
        {colors.map((color) => (
          <ColorSwatch
            key={color.value}
            component="button"
            type="button"
            role="radio"
            aria-label={color.label}
            aria-checked={color === chosen}
            color={color.value}
            size={32}
            onClick={() => onChange(color.value)}
          >
            {color === chosen && <CheckIcon size={14} color="#fff" />}
          </ColorSwatch>
        ))}
      </Group>
    </Input.Wrapper>
  );
}
