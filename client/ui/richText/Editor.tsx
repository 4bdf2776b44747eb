import './styles.css'
import { Link, RichTextEditor } from '@mantine/tiptap'
import { Subscript } from '@tiptap/extension-subscript'
import { Superscript } from '@tiptap/extension-superscript'
import { TableKit } from '@tiptap/extension-table'
import { TextStyleKit } from '@tiptap/extension-text-style'
import { useEditor } from '@tiptap/react'
import { StarterKit } from '@tiptap/starter-kit'
import { t } from 'client/platform/texts'
import type { RichTextProps } from 'client/ui/RichText'
import { observer } from 'mobx-react-lite'
import { isEmailChecker } from 'model/platform/emailAddress'
import { webLink } from 'model/platform/webLink'
import { useEffect, useImperativeHandle, useRef } from 'react'
import styles from './Editor.module.css'
import { ColourMenu, LineHeightMenu, ParagraphMenu, SizeMenu } from './menus'
import { useOneStop } from './useOneStop'

// A mail brings no style sheet along.
const cell = { HTMLAttributes: { style: 'border:1px solid #ced6da;padding:4px 8px' } }

/** In a mail, "www.example.com" alone would lead nowhere. */
const addressOf = (typed: string) => (isEmailChecker(typed) ? `mailto:${typed}` : (webLink(typed) ?? typed))

const extensions = [
  StarterKit.configure({ link: false, code: false, codeBlock: false, heading: { levels: [1, 2, 3] } }),
  Link.extend({
    renderHTML({ HTMLAttributes, mark }) {
      return this.parent!({ mark, HTMLAttributes: { ...HTMLAttributes, href: addressOf(HTMLAttributes.href) } })
    },
  }).configure({ openOnClick: false }),
  TextStyleKit.configure({ backgroundColor: false, fontFamily: false }),
  Superscript,
  Subscript,
  TableKit.configure({
    table: { HTMLAttributes: { style: 'border-collapse:collapse' } },
    tableCell: cell,
    tableHeader: cell,
  }),
]

export const Editor = observer(function Editor({
  value,
  onChange,
  label,
  id,
  error,
  readOnly = false,
  actions,
}: RichTextProps) {
  const latest = useRef(onChange)
  latest.current = onChange
  const told = useRef(value)
  const editor = useEditor({
    extensions,
    content: value,
    editorProps: { attributes: { ...(id && { id }), role: 'textbox', 'aria-multiline': 'true', 'aria-label': label } },
    onUpdate({ editor }) {
      told.current = editor.getText().trim() ? editor.getHTML() : ''
      latest.current(told.current)
    },
  })

  useEffect(() => {
    if (value === told.current) return
    told.current = value
    editor.commands.setContent(value, { emitUpdate: false })
  }, [value, editor])
  useEffect(() => editor.setEditable(!readOnly, false), [readOnly, editor])
  useImperativeHandle(
    actions,
    () => ({
      insert: text => void editor.chain().focus().insertContent({ type: 'text', text }).run(),
    }),
    [editor],
  )

  const tools = useOneStop()
  return (
    <div className={styles.place}>
      <RichTextEditor
        editor={editor}
        classNames={styles}
        data-wrong={!!error || undefined}
        withCodeHighlightStyles={false}
        labels={{
          boldControlLabel: t('editor.bold'),
          italicControlLabel: t('editor.italic'),
          underlineControlLabel: t('editor.underline'),
          clearFormattingControlLabel: t('editor.clearFormatting'),
          strikeControlLabel: t('editor.strikethrough'),
          superscriptControlLabel: t('editor.superscript'),
          subscriptControlLabel: t('editor.subscript'),
          bulletListControlLabel: t('editor.bulletList'),
          orderedListControlLabel: t('editor.orderedList'),
          linkControlLabel: t('editor.link'),
          linkEditorInputLabel: t('editor.linkAddress'),
          linkEditorInputPlaceholder: 'https://',
          linkEditorSave: t('save'),
          tableInsertControlLabel: t('editor.table'),
          tableInsertLabel: (columns, rows) => `${columns} × ${rows}`,
        }}
      >
        <RichTextEditor.Toolbar {...tools} role="toolbar" aria-label={label} inert={readOnly}>
          <ParagraphMenu editor={editor} />
          <ColourMenu editor={editor} />
          <RichTextEditor.ControlsGroup>
            <RichTextEditor.Bold />
            <RichTextEditor.Italic />
            <RichTextEditor.Underline />
            <RichTextEditor.ClearFormatting />
          </RichTextEditor.ControlsGroup>
          <RichTextEditor.ControlsGroup>
            <RichTextEditor.Strikethrough />
            <RichTextEditor.Superscript />
            <RichTextEditor.Subscript />
          </RichTextEditor.ControlsGroup>
          <SizeMenu editor={editor} />
          <RichTextEditor.ControlsGroup>
            <RichTextEditor.BulletList />
            <RichTextEditor.OrderedList />
          </RichTextEditor.ControlsGroup>
          <LineHeightMenu editor={editor} />
          <RichTextEditor.ControlsGroup>
            <RichTextEditor.Link disableTooltips initialExternal />
            <RichTextEditor.TableInsert maxColumns={6} maxRows={6} withHeaderRow={false} />
          </RichTextEditor.ControlsGroup>
        </RichTextEditor.Toolbar>
        <RichTextEditor.Content />
      </RichTextEditor>
      {error && <p className={styles.error}>{error}</p>}
    </div>
  )
})
