import {
  type CSSVariablesResolver,
  createTheme,
  defaultCssVariablesResolver,
  type MantineColorsTuple,
  rem,
} from '@mantine/core';

/** Ten steps from nearly white to nearly black around one colour, which stands at step 6. */
function shadesOf(base: string): MantineColorsTuple {
  const channels = [1, 3, 5].map((at) => Number.parseInt(base.slice(at, at + 2), 16));
  const mixed = (target: number, part: number) =>
    `#${channels
      .map((channel) =>
        Math.round(channel + (target - channel) * part)
          .toString(16)
          .padStart(2, '0'),
      )
      .join('')}`;
  const lighter = [0.95, 0.88, 0.76, 0.6, 0.42, 0.18].map((part) => mixed(255, part));
  const darker = [0.14, 0.3, 0.5].map((part) => mixed(0, part));
  return [...lighter, base, ...darker] as unknown as MantineColorsTuple;
}

const accentShades = [
  'var(--accent-soft)',
  'var(--accent-soft)',
  'var(--accent-soft-hover)',
  'var(--accent-soft-hover)',
  'var(--accent-ink)',
  'var(--accent)',
  'var(--accent)',
  'var(--accent-strong)',
  'var(--accent-strong)',
  'var(--accent-ink)',
] as const satisfies MantineColorsTuple;

/** The tones that carry a meaning, and the variable of `theme.css` that each is drawn in. */
const MEANINGS = {
  accent: '--accent-ink',
  green: '--success',
  teal: '--success',
  yellow: '--warning',
  red: '--danger',
  blue: '--info',
  violet: '--purple',
  grape: '--purple',
  orange: '--orange',
  gray: '--ink-quiet',
} as const;

const largeControls = [
  'TextInput',
  'Textarea',
  'NumberInput',
  'Select',
  'MultiSelect',
  'NativeSelect',
  'TagsInput',
  'Autocomplete',
  'FileInput',
  'InputBase',
  'Input',
  'InputWrapper',
  'DateInput',
  'DatePickerInput',
  'MonthPickerInput',
  'DateTimePicker',
  'TimeInput',
  'ColorInput',
  'JsonInput',
  'PinInput',
  'Radio',
  'Switch',
];

export const theme = createTheme({
  // The root is 14 px, and people may choose 13 or 16: the scale makes one unit 16 px at the middle size.
  scale: 16 / 14,
  fontFamily: "'Inter Variable', Inter, system-ui, -apple-system, 'Segoe UI', Roboto, sans-serif",
  primaryColor: 'accent',
  primaryShade: 6,
  black: '#1c2629',
  defaultRadius: 'md',
  cursorType: 'pointer',
  respectReducedMotion: true,
  colors: {
    accent: accentShades,
    green: shadesOf('#1b7445'),
    teal: shadesOf('#157070'),
    yellow: shadesOf('#8f5700'),
    red: shadesOf('#b93229'),
    blue: shadesOf('#1f5fbf'),
    violet: shadesOf('#7442b8'),
    grape: shadesOf('#8a3ba3'),
    orange: shadesOf('#ac470b'),
    gray: [
      '#f8f6f2',
      '#f1eee7',
      '#e5e0d6',
      '#d5d0c5',
      '#b4b0a5',
      '#76766f',
      '#5b6466',
      '#434c4e',
      '#2e3739',
      '#1c2629',
    ],
    dark: [
      '#e8ecea',
      '#c3cccd',
      '#a2aeb1',
      '#849296',
      '#2d383c',
      '#283336',
      '#1f282b',
      '#192124',
      '#101618',
      '#0a0f10',
    ],
  },
  spacing: { xs: rem(8), sm: rem(12), md: rem(16), lg: rem(24), xl: rem(32) },
  radius: { xs: rem(4), sm: rem(8), md: rem(10), lg: rem(14), xl: rem(20) },
  fontSizes: { xs: rem(12), sm: rem(14), md: rem(16), lg: rem(18), xl: rem(21) },
  shadows: {
    xs: 'var(--shade)',
    sm: 'var(--shade)',
    md: 'var(--shade-floating)',
    lg: 'var(--shade-floating)',
    xl: 'var(--shade-floating)',
  },
  headings: {
    fontWeight: '650',
    textWrap: 'balance',
    sizes: {
      h1: { fontSize: rem(26), lineHeight: '1.25' },
      h2: { fontSize: rem(20), lineHeight: '1.3' },
      h3: { fontSize: rem(17), lineHeight: '1.35' },
      h4: { fontSize: rem(15), lineHeight: '1.4' },
    },
  },
  components: {
    ...Object.fromEntries(largeControls.map((name) => [name, { defaultProps: { size: 'md' } }])),
    // By its own measure a count would float over the header that its button scrolls under.
    Indicator: { defaultProps: { zIndex: 1 } },
    InputWrapper: {
      // What explains a field stands below it: fields in one row then stay level.
      defaultProps: { size: 'md', inputWrapperOrder: ['label', 'input', 'description', 'error'] },
    },
    Button: {
      defaultProps: { size: 'md' },
      styles: { root: { fontWeight: 600 } },
      vars: (_theme: unknown, { size }: { size?: string }) => ({
        root:
          size === 'md'
            ? { '--button-height': rem(44), '--button-fz': rem(15), '--button-padding-x': rem(18) }
            : {},
      }),
    },
    ActionIcon: {
      defaultProps: { size: 44, variant: 'subtle', color: 'gray' },
    },
    CloseButton: { defaultProps: { size: 44, 'aria-label': 'Fechar' } },
    InputClearButton: { defaultProps: { 'aria-label': 'Limpar' } },
    // By the radius of the fields a small box would be round, as if only one could be chosen.
    Checkbox: { defaultProps: { size: 'md', radius: rem(6) } },
    Paper: { defaultProps: { radius: 'lg' } },
    Card: { defaultProps: { radius: 'lg', padding: 'md', withBorder: true } },
    PasswordInput: {
      defaultProps: {
        size: 'md',
        visibilityToggleButtonProps: { 'aria-label': 'Mostrar ou ocultar a senha' },
      },
    },
    Modal: {
      defaultProps: {
        radius: 'lg',
        centered: true,
        // In its place from the start: a quick press on a button that still moves begins and ends on different elements.
        transitionProps: { transition: 'fade', duration: 140 },
        overlayProps: { backgroundOpacity: 0.42 },
        closeButtonProps: { 'aria-label': 'Fechar' },
      },
      // One long word would push the close button off a phone's screen.
      styles: { title: { fontWeight: 650, fontSize: rem(18), lineHeight: 1.3, overflowWrap: 'anywhere' } },
    },
    Drawer: {
      defaultProps: {
        transitionProps: { duration: 180 },
        overlayProps: { backgroundOpacity: 0.42 },
        closeButtonProps: { 'aria-label': 'Fechar' },
      },
      styles: { title: { fontWeight: 650, fontSize: rem(18), lineHeight: 1.3 } },
    },
    Menu: {
      defaultProps: {
        shadow: 'md',
        radius: 'md',
        transitionProps: { duration: 100 },
        // Its empty element is no entry of a menu, and screen readers would announce it as one.
        withInitialFocusPlaceholder: false,
      },
    },
    Popover: { defaultProps: { shadow: 'md', radius: 'md', transitionProps: { duration: 100 } } },
    Tooltip: {
      defaultProps: { withArrow: true, openDelay: 350, events: { hover: true, focus: true, touch: true } },
    },
    Loader: { defaultProps: { type: 'oval' } },
    ColorInput: { defaultProps: { eyeDropperButtonProps: { 'aria-label': 'Escolher uma cor da tela' } } },
    Badge: { defaultProps: { variant: 'light', radius: 'xl', tt: 'none' } },
  },
});

/** Gives the library's own colour names the values of `theme.css`, so that its controls look like ours. */
export const cssVariablesResolver: CSSVariablesResolver = (current) => {
  const variables = defaultCssVariablesResolver(current);
  const shared: Record<string, string> = {
    '--mantine-color-text': 'var(--ink)',
    '--mantine-color-bright': 'var(--ink)',
    '--mantine-color-dimmed': 'var(--ink-quiet)',
    '--mantine-color-body': 'var(--surface)',
    '--mantine-color-error': 'var(--danger)',
    '--mantine-color-success': 'var(--success)',
    '--mantine-color-placeholder': 'var(--ink-quiet)',
    '--mantine-color-anchor': 'var(--accent-ink)',
    '--mantine-color-default': 'var(--surface)',
    '--mantine-color-default-hover': 'var(--surface-hover)',
    '--mantine-color-default-color': 'var(--ink)',
    '--mantine-color-default-border': 'var(--line)',
    '--mantine-color-disabled': 'var(--surface-quiet)',
    '--mantine-color-disabled-color': 'var(--ink-quiet)',
    '--mantine-color-disabled-border': 'var(--line)',
  };
  for (const [name, tone] of Object.entries(MEANINGS)) {
    shared[`--mantine-color-${name}-text`] = `var(${tone})`;
    shared[`--mantine-color-${name}-outline`] = `var(${tone})`;
    shared[`--mantine-color-${name}-outline-hover`] = `color-mix(in oklab, var(${tone}) 7%, transparent)`;
    shared[`--mantine-color-${name}-light`] = `color-mix(in oklab, var(${tone}) 10%, var(--surface))`;
    shared[`--mantine-color-${name}-light-hover`] = `color-mix(in oklab, var(${tone}) 14%, var(--surface))`;
    shared[`--mantine-color-${name}-light-color`] = `var(${tone})`;
  }
  return { ...variables, light: { ...variables.light, ...shared }, dark: { ...variables.dark, ...shared } };
};
