/*
 * Menus for the toolbar that offer the paragraph style, colour, letter size and line height. Each
 * reads what is in force at the cursor, turns its values into a list of choices with one ticked at
 * most, and leaves the drawing to a shared component. That component applies the pressed choice
 * through a chain that first returns the focus to the editor. Black and the usual size are not
 * written into the text: choosing them removes the style.
 */
import { ColorSwatch, Menu } from '@mantine/core'
import { IconCheck, IconChevronDown, IconLineHeight, IconTextColor } from '@tabler/icons-react'
import { type ChainedCommands, type Editor, useEditorState } from '@tiptap/react'
import { t } from 'client/platform/texts'
import type { ReactNode } from 'react'
import { Control } from './Control'
import styles from './Editor.module.css'

interface Choice {
  /**
   * Also the key of the menu item, so no two choices of a menu may share a label.
   */
  label: string
  /** Stands before the label. */
  mark?: ReactNode
  isChosen: boolean
  apply(chain: ChainedCommands): ChainedCommands
}

interface ChoiceMenuProps {
  editor: Editor
  label: string
  /** What the button shows: an icon, else the chosen one. */
  icon?: ReactNode
  choices: Choice[]
}

function ChoiceMenu({ editor, label, icon, choices }: ChoiceMenuProps) {
  // Nothing is found where the text has a value that the menu does not offer, such as a pasted
  // size of 13px. The button then shows no name, only its arrow.
  const chosen = choices.find(({ isChosen }) => isChosen)
  // Where the button shows the chosen name, its aria-label contains it too. Otherwise Control
  // would fall back on the title, and the choice would not be read out.
  return (
    <div className={styles.group}>
      <Menu position="bottom-start">
        <Menu.Target>
          <Control aria-label={icon ? label : `${label}: ${chosen?.label ?? ''}`} title={label}>
            {icon ?? (
              <span className={styles.chosen}>
                {chosen?.label}
                <IconChevronDown />
              </span>
            )}
          </Control>
        </Menu.Target>
        <Menu.Dropdown>
          {choices.map(choice => (
            <Menu.Item
              key={choice.label}
              leftSection={choice.mark}
              rightSection={choice.isChosen && <IconCheck />}
              onClick={() => choice.apply(editor.chain().focus()).run()}
            >
              {choice.label}
            </Menu.Item>
          ))}
        </Menu.Dropdown>
      </Menu>
    </div>
  )
}

interface MenuProps {
  editor: Editor
}

export function ParagraphMenu({ editor }: MenuProps) {
  // Outside a heading there is no such attribute, so 0 stands for all other text, which the menu
  // shows as a paragraph.
  const level = useEditorState({ editor, selector: () => (editor.getAttributes('heading').level as number) ?? 0 })
  const heading = (wanted: 1 | 2 | 3): Choice => ({
    label: t('editor.heading', { level: wanted }),
    isChosen: level === wanted,
    apply: chain => chain.setHeading({ level: wanted }),
  })
  return (
    <ChoiceMenu
      editor={editor}
      label={t('editor.style')}
      choices={[
        { label: t('editor.paragraph'), isChosen: !level, apply: chain => chain.setParagraph() },
        heading(1),
        heading(2),
        heading(3),
      ]}
    />
  )
}

/**
 * All three are attributes of the one textStyle mark, so a text can have a colour and a size at
 * once. An empty text means that it has no such style of its own.
 */
const useStyle = (editor: Editor, name: 'color' | 'fontSize' | 'lineHeight') =>
  useEditorState({ editor, selector: () => (editor.getAttributes('textStyle')[name] as string) ?? '' })

/**
 * The keys are those of the translated names. The values are written into the text and later
 * compared with it as strings to find the chosen one.
 */
const colours = {
  'editor.grey': '#56626a',
  'editor.red': '#ae2d2f',
  'editor.orange': '#8a560c',
  'editor.green': '#247448',
  'editor.blue': '#036589',
  'editor.violet': '#4f5aac',
} as const

export function ColourMenu({ editor }: MenuProps) {
  // A colour from elsewhere that is not in the list still tints the icon, though no choice is
  // ticked.
  const colour = useStyle(editor, 'color')
  const swatch = (shown: string) => <ColorSwatch size={14} color={shown} withShadow={false} />
  // Black counts as chosen when there is no colour at all; its swatch is only for show, as
  // choosing it takes the colour off.
  return (
    <ChoiceMenu
      editor={editor}
      label={t('editor.colour')}
      icon={<IconTextColor style={{ color: colour || undefined }} />}
      choices={[
        { label: t('editor.black'), mark: swatch('#132027'), isChosen: !colour, apply: chain => chain.unsetColor() },
        ...Object.entries(colours).map(([name, value]) => ({
          label: t(name as keyof typeof colours),
          mark: swatch(value),
          isChosen: colour === value,
          apply: (chain: ChainedCommands) => chain.setColor(value),
        })),
      ]}
    />
  )
}

/**
 * In pixels. The pages that framedEmail and mailPage build use 14px as well, so text without a
 * size of its own appears there as this menu says.
 */
const usualSize = 14

export function SizeMenu({ editor }: MenuProps) {
  const size = useStyle(editor, 'fontSize')
  return (
    <ChoiceMenu
      editor={editor}
      label={t('editor.size')}
      choices={[11, 12, usualSize, 16, 20, 24, 32].map(wanted => ({
        label: String(wanted),
        isChosen: size === `${wanted}px` || (!size && wanted === usualSize),
        // Choosing 16 writes "16px", while choosing 14 removes the size, and the menu then ticks
        // 14 because none is set.
        apply: chain => (wanted === usualSize ? chain.unsetFontSize() : chain.setFontSize(`${wanted}px`)),
      }))}
    />
  )
}

export function LineHeightMenu({ editor }: MenuProps) {
  const height = useStyle(editor, 'lineHeight')
  // These heights have no unit and so multiply the letter size: 1.5 makes 21px of 14px. Text
  // without a height of its own has none of them ticked.
  return (
    <ChoiceMenu
      editor={editor}
      label={t('editor.lineHeight')}
      icon={<IconLineHeight />}
      choices={['1', '1.2', '1.5', '2'].map(wanted => ({
        label: wanted,
        isChosen: height === wanted,
        apply: chain => chain.setLineHeight(wanted),
      }))}
    />
  )
}
