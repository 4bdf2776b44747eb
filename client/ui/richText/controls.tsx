/*
 * Tools for the toolbar: buttons that switch a format, one that sets a link and one that inserts a
 * table. They read the state at the cursor through useEditorState, so they are drawn anew when it
 * changes. Their actions are chains that first give the focus back to the editor, add a command
 * and take effect with run(). The formats are plain data drawn by one component, while the link
 * and table tools keep the state of their open layer themselves.
 */
import { Button, Popover, TextInput, UnstyledButton } from '@mantine/core'
import {
  type Icon,
  IconBold,
  IconClearFormatting,
  IconItalic,
  IconLink,
  IconList,
  IconListNumbers,
  IconStrikethrough,
  IconSubscript,
  IconSuperscript,
  IconTablePlus,
  IconUnderline,
} from '@tabler/icons-react'
import { type ChainedCommands, type Editor, useEditorState } from '@tiptap/react'
import { type TextKey, t } from 'client/platform/texts'
import { type Ref, useState } from 'react'
import { Control } from './Control'
import styles from './Editor.module.css'

interface EditorProps {
  editor: Editor
}

interface Format {
  text: TextKey
  Icon: Icon
  /** How the editor calls it; one without a name is never in force. */
  name?: string
  /**
   * Only adds its command to the chain it is given. Formats starts the chain with the focus and
   * runs it, so both happen in one step.
   */
  apply(chain: ChainedCommands): ChainedCommands
}

/**
 * Clearing has no name, as it is no state that text can be in. It takes off marks, links among
 * them, but headings and lists stay, since these are blocks.
 */
export const marks: Format[] = [
  { text: 'editor.bold', Icon: IconBold, name: 'bold', apply: chain => chain.toggleBold() },
  { text: 'editor.italic', Icon: IconItalic, name: 'italic', apply: chain => chain.toggleItalic() },
  { text: 'editor.underline', Icon: IconUnderline, name: 'underline', apply: chain => chain.toggleUnderline() },
  { text: 'editor.clearFormatting', Icon: IconClearFormatting, apply: chain => chain.unsetAllMarks() },
]
export const rareMarks: Format[] = [
  { text: 'editor.strikethrough', Icon: IconStrikethrough, name: 'strike', apply: chain => chain.toggleStrike() },
  { text: 'editor.superscript', Icon: IconSuperscript, name: 'superscript', apply: chain => chain.toggleSuperscript() },
  { text: 'editor.subscript', Icon: IconSubscript, name: 'subscript', apply: chain => chain.toggleSubscript() },
]
export const lists: Format[] = [
  { text: 'editor.bulletList', Icon: IconList, name: 'bulletList', apply: chain => chain.toggleBulletList() },
  { text: 'editor.orderedList', Icon: IconListNumbers, name: 'orderedList', apply: chain => chain.toggleOrderedList() },
]

/** Tools that are in force or not where the cursor stands. */
export function Formats({ editor, formats }: EditorProps & { formats: readonly Format[] }) {
  // One answer for each format, in the order of the formats, because the buttons below look theirs
  // up by index.
  const inForce = useEditorState({
    editor,
    // Undefined leaves aria-pressed out altogether, so that button is announced as a plain one and
    // not as a switch that is off.
    selector: () => formats.map(({ name }) => (name ? editor.isActive(name) : undefined)),
  })
  return (
    <div className={styles.group}>
      {formats.map(({ text, Icon, apply }, index) => (
        <Control
          key={text}
          title={t(text)}
          aria-pressed={inForce[index]}
          onClick={() => apply(editor.chain().focus()).run()}
        >
          <Icon />
        </Control>
      ))}
    </div>
  )
}

/** Whatever is marked leads to an address; without one it leads nowhere any more. */
export function LinkControl({ editor, ref }: EditorProps & { ref: Ref<HTMLButtonElement> }) {
  // One state for two things: undefined while the layer is closed, otherwise the text in its
  // field. An empty text therefore means open, with no address yet.
  const [address, setAddress] = useState<string>()
  const isLink = useEditorState({ editor, selector: () => editor.isActive('link') })
  function save() {
    // With the cursor merely standing in a link, this marks the whole link first, so that all of
    // it is changed and not split. Outside a link the selection stays as it is.
    const link = editor.chain().focus().extendMarkRange('link')
    // The address is stored as typed; the Link extension in the editor completes it when the link
    // is written.
    if (address) link.setLink({ href: address, target: '_blank' }).run()
    else link.unsetLink().run()
    setAddress(undefined)
  }
  // The layer itself can only ask to be closed, which drops what was typed. Opening is left to the
  // button, because it has to fetch the address of the link at the cursor first.
  return (
    <Popover
      trapFocus
      shadow="md"
      offset={-44}
      opened={address !== undefined}
      onChange={isOpen => !isOpen && setAddress(undefined)}
    >
      <Popover.Target>
        <Control
          ref={ref}
          title={t('editor.link')}
          aria-pressed={isLink}
          onClick={() => setAddress(editor.getAttributes('link').href ?? '')}
        >
          <IconLink />
        </Control>
      </Popover.Target>
      <Popover.Dropdown className={styles.link}>
        <TextInput
          type="url"
          aria-label={t('editor.linkAddress')}
          placeholder="https://"
          value={address ?? ''}
          onChange={event => setAddress(event.currentTarget.value)}
          onKeyDown={event => {
            if (event.key !== 'Enter') return
            // Enter saves as the button does, without its usual effect of sending a form that the
            // field may belong to.
            event.preventDefault()
            save()
          }}
        />
        <Button variant="default" onClick={save}>
          {t('save')}
        </Button>
      </Popover.Dropdown>
    </Popover>
  )
}

/**
 * The grid has this many columns and as many rows, so the largest table it offers is 6 × 6.
 */
const most = 6
/**
 * Counted row by row, from 1: index 8 is column 8 % 6 + 1 = 3 in row floor(8 / 6) + 1 = 2.
 */
const cells = Array.from({ length: most * most }, (_, index) => ({
  columns: (index % most) + 1,
  rows: Math.floor(index / most) + 1,
}))

/** A new table, as large as the part of the grid that somebody points at. */
export function TableControl({ editor }: EditorProps) {
  const [isOpen, setOpen] = useState(false)
  // Zero by zero means that no cell has been pointed at; no cell is lit then, and the layer shows
  // the tool's name in place of a size.
  const [size, setSize] = useState({ columns: 0, rows: 0 })
  const canInsert = useEditorState({ editor, selector: () => editor.can().insertTable() })
  const sizeText = ({ columns, rows }: typeof size) => `${columns} × ${rows}`
  // Used for opening and closing alike, so that a size from last time is not still lit when the
  // grid appears again.
  function show(isOpen: boolean) {
    setOpen(isOpen)
    setSize({ columns: 0, rows: 0 })
  }
  // A cell is lit if it lies within the size: pointing at 3 × 2 lights six cells. Focus counts as
  // pointing, so the keyboard lights the grid just as the mouse does.
  return (
    <Popover trapFocus shadow="md" position="bottom-end" opened={isOpen} onChange={show}>
      <Popover.Target>
        <Control title={t('editor.table')} aria-pressed={isOpen} disabled={!canInsert} onClick={() => show(!isOpen)}>
          <IconTablePlus />
        </Control>
      </Popover.Target>
      <Popover.Dropdown className={styles.table}>
        <div>
          {cells.map(cell => (
            <UnstyledButton
              key={sizeText(cell)}
              aria-label={sizeText(cell)}
              data-active={(cell.columns <= size.columns && cell.rows <= size.rows) || undefined}
              onMouseEnter={() => setSize(cell)}
              onFocus={() => setSize(cell)}
              onClick={() => {
                show(false)
                // The measures come from the pressed cell and not from the size state, which has
                // just been reset. Without withHeaderRow: false, the editor would make the first
                // row a header.
                editor.chain().focus().insertTable({ rows: cell.rows, cols: cell.columns, withHeaderRow: false }).run()
              }}
            />
          ))}
        </div>
        {size.columns > 0 ? sizeText(size) : t('editor.table')}
      </Popover.Dropdown>
    </Popover>
  )
}
