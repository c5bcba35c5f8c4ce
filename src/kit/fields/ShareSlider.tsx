import { Badge, Group, Input, Slider } from '@mantine/core';
import { useMarkChanged } from '../dialogs/formChanges';

type Props = {
  label: string;
  description?: string;
  value: number;
  onChange: (value: number) => void;
  min?: number;
  max?: number;
  step?: number;
  /** How the value is written beside the name; percent unless told otherwise. */
  format?: (value: number) => string;
};

/** A value found by feel, such as a weight, with its figure in sight. */
export function ShareSlider({
  label,
  description,
  value,
  onChange,
  min = 0,
  max = 100,
  step = 5,
  format = (share) => `${share}%`,
}: Props) {
  const markChanged = useMarkChanged();
  return (
    <div>
      <Group justify="space-between" wrap="nowrap" mb={6}>
        <Input.Label component="span">{label}</Input.Label>
        <Badge color="gray" size="lg" data-figures>
          {format(value)}
        </Badge>
      </Group>
      <Slider
        thumbLabel={label}
        label={null}
        min={min}
        max={max}
        step={step}
        value={value}
        onChange={(next) => {
          markChanged();
          onChange(next);
        }}
      />
      {description && <Input.Description mt={8}>{description}</Input.Description>}
    </div>
  );
}
