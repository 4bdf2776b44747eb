import { type CSSVariablesResolver, createTheme } from '@mantine/core'

// The scales of tokens.css once more: the theme works out contrasts from them and needs the values themselves.
const accent = [
  '#eff8fe',
  '#dff2fc',
  '#bee3f7',
  '#92cded',
  '#5fafd7',
  '#3691ba',
  '#187aa2',
  '#036589',
  '#01506d',
  '#06364b',
] as const
const neutral = [
  '#f8fafb',
  '#f2f5f7',
  '#e9edf0',
  '#dee4e7',
  '#828c92',
  '#6a757c',
  '#56626a',
  '#414e55',
  '#27353c',
  '#132027',
] as const

// One scale a state, around the strong value (7), its darker ink (8) and its soft background (0).
const red = [
  '#feedec',
  '#fbd9d7',
  '#f5b5b2',
  '#ea8a87',
  '#dc6562',
  '#cc4a49',
  '#bd3a3b',
  '#ae2d2f',
  '#892122',
  '#651718',
] as const
const green = [
  '#e9f5ed',
  '#d2ebdb',
  '#a9d7ba',
  '#7bbf95',
  '#53a574',
  '#3a8f5d',
  '#2d8152',
  '#247448',
  '#195b37',
  '#104026',
] as const
const yellow = [
  '#faf0e6',
  '#f3dfc6',
  '#e6c292',
  '#d5a05c',
  '#c08433',
  '#a96f1c',
  '#986212',
  '#8a560c',
  '#6c4205',
  '#4c2e02',
] as const

/** Medium, unless a screen asks for the size "md", which is large. */
const medium = (part: string, height: string, others: Record<string, string> = {}) => ({
  defaultProps: { size: 'sm' },
  vars: () => ({
    [part]: { [`${height}-sm`]: 'var(--control-medium)', [`${height}-md`]: 'var(--control-large)', ...others },
  }),
})

const input = medium('wrapper', '--input-height')

/** One that says what the label says already would make an empty field look filled in. */
const placeholderColour = ({ label, placeholder }: { label?: unknown; placeholder?: string }) =>
  label === placeholder ? 'transparent' : undefined

const shade = { color: '#132027', backgroundOpacity: 0.24 }

export const theme = createTheme({
  fontFamily: 'var(--font-text)',
  black: '#132027',
  cursorType: 'pointer',
  primaryColor: 'accent',
  primaryShade: 7,
  defaultRadius: 'sm',
  respectReducedMotion: true,
  colors: { accent, gray: neutral, red, green, yellow },
  fontWeights: { regular: '400', medium: '500', bold: '600' },
  radius: { xs: '4px', sm: '6px', md: '8px' },
  fontSizes: { xs: '12px', sm: '13px', md: '14px', lg: '16px', xl: '20px' },
  spacing: { xs: '4px', sm: '8px', md: '12px', lg: '16px', xl: '24px' },
  shadows: { md: 'var(--shadow-floating)', xl: 'var(--shadow-lifted)' },
  components: {
    Button: medium('root', '--button-height', { '--button-padding-x-sm': '12px' }),
    Input: {
      ...input,
      vars: (_theme: unknown, field: object) => ({
        wrapper: { ...input.vars().wrapper, '--input-placeholder-color': placeholderColour(field) },
      }),
    },
    // Fields beside each other stay in one line, whatever is said of them.
    InputWrapper: { defaultProps: { inputWrapperOrder: ['label', 'input', 'description', 'error'] } },
    Text: { defaultProps: { size: 'sm' } },
    ActionIcon: { defaultProps: { size: 28, variant: 'subtle', color: 'gray' } },
    Checkbox: { defaultProps: { size: 'xs', radius: 'xs' } },
    Switch: { defaultProps: { size: 'xs', withThumbIndicator: false } },
    Badge: { defaultProps: { variant: 'light', color: 'gray', radius: 'xs', tt: 'none', fw: 400 } },
    Pill: { defaultProps: { radius: 'xs' } },
    // The first entry has the focus, and is read out.
    Menu: { defaultProps: { shadow: 'md', withInitialFocusPlaceholder: false } },
    Popover: { defaultProps: { shadow: 'md' } },
    // A closed list is not there: a form has a dozen of them. One without options has no width, and would open off-centre.
    Combobox: { defaultProps: { shadow: 'md', offset: 4, keepMounted: false, position: 'bottom-start' } },
    // A list holds nothing but options.
    ComboboxEmpty: { defaultProps: { role: 'option', 'aria-disabled': true } },
    ModalOverlay: { defaultProps: shade },
    DrawerRoot: { defaultProps: { position: 'right', size: 'var(--side-panel-width)' } },
    DrawerOverlay: { defaultProps: shade },
    Tooltip: {
      defaultProps: {
        openDelay: 400,
        multiline: true,
        maw: 400,
        // Whoever comes by keyboard sees icons without words too.
        events: { hover: true, focus: true, touch: false },
      },
    },
    Pagination: { defaultProps: { size: 'sm', color: 'gray' } },
  },
})

/** The colours of soft badges and of buttons without a fill. */
const soft = (color: string, background: string, ink: string) => ({
  [`--mantine-color-${color}-light`]: `var(${background})`,
  [`--mantine-color-${color}-light-color`]: `var(${ink})`,
})

export const cssVariables: CSSVariablesResolver = () => ({
  variables: {},
  light: {
    '--mantine-color-default-border': 'var(--color-line-button)',
    '--mantine-color-placeholder': 'var(--color-ink-muted)',
    '--mantine-color-dimmed': 'var(--color-ink-muted)',
    '--mantine-color-error': 'var(--color-danger)',
    '--mantine-color-anchor': 'var(--color-accent-ink)',
    ...soft('gray', '--color-surface-pressed', '--color-ink'),
    ...soft('accent', '--color-accent-soft-hover', '--color-accent-ink'),
    ...soft('red', '--color-danger-soft', '--color-danger'),
    // The usual one is too dark for what stands on it.
    '--mantine-color-red-light-hover': 'var(--mantine-color-red-1)',
    ...soft('green', '--color-success-soft', '--color-success-ink'),
    ...soft('yellow', '--color-warning-soft', '--color-warning-ink'),
  },
  dark: {},
})
