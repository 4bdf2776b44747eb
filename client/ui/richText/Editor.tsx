/*
 * An editor for formatted text that takes HTML as its value and reports each change as HTML, or as
 * "" when no text is left. The editor object holds the text itself, and effects carry later
 * changes of the value, the read-only state and the error into it. A ref remembers the text that
 * both sides know, so that only a value from outside replaces what is shown. Links, pasted text
 * and copied text are rewritten on their way in or out, and the tools above the text work on the
 * same editor object.
 */
import './styles.css'
import { Input, Typography } from '@mantine/core'
import { Link } from '@tiptap/extension-link'
import { Subscript } from '@tiptap/extension-subscript'
import { Superscript } from '@tiptap/extension-superscript'
import { TableKit } from '@tiptap/extension-table'
import { TextStyleKit } from '@tiptap/extension-text-style'
import { Fragment, Slice } from '@tiptap/pm/model'
import { EditorContent, useEditor } from '@tiptap/react'
import { StarterKit } from '@tiptap/starter-kit'
import type { RichTextProps } from 'client/ui/RichText'
import { observer } from 'mobx-react-lite'
import { isEmailChecker } from 'model/platform/emailAddress'
import { allMergeCodes } from 'model/platform/mergeCodes'
import { webLink } from 'model/platform/webLink'
import { useEffect, useImperativeHandle, useLayoutEffect, useRef } from 'react'
import { Formats, LinkControl, lists, marks, rareMarks, TableControl } from './controls'
import styles from './Editor.module.css'
import { ColourMenu, LineHeightMenu, ParagraphMenu, SizeMenu } from './menus'
import { useOneStop } from './useOneStop'

// A mail brings no style sheet along.
const cell = { HTMLAttributes: { style: 'border:1px solid #ced6da;padding:4px 8px' } }

/** Our own pages are for colleagues, and links to files carry the person's key. Customers fill in forms and pay. */
const isForColleagues = (address: string) =>
  address.startsWith(`${location.origin}/`) && !/^\/(form|pay)\/[^/]+$/.test(new URL(address).pathname)

/** The editor may arrive late, while its writer types in another field. */
const isElsewhere = () => !!document.activeElement?.matches('input, select')

/** In a mail, "www.example.com" alone would lead nowhere. */
const addressOf = (typed: string) => (isEmailChecker(typed) ? `mailto:${typed}` : (webLink(typed) ?? typed))

/**
 * The kit's own link is switched off because the extended one below takes its place. The list is
 * built once, outside the component, and shared by all its editors.
 */
const extensions = [
  StarterKit.configure({ link: false, code: false, codeBlock: false, heading: { levels: [1, 2, 3] } }),
  Link.extend({
    // The address is completed only as the link is written, in the view as well as in the reported
    // HTML. The mark in the document keeps what was typed.
    renderHTML({ HTMLAttributes, mark }) {
      return this.parent!({ mark, HTMLAttributes: { ...HTMLAttributes, href: addressOf(HTMLAttributes.href) } })
    },
  }).configure({
    openOnClick: false,
    // A pasted "!contact.name" is a code, and no site.
    shouldAutoLink: address =>
      !allMergeCodes.some(({ code }) => `!${address}`.startsWith(code)) && Link.options.shouldAutoLink(address),
  }),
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
  autoFocus = false,
  startsAbove = false,
  actions,
}: RichTextProps) {
  // The editor's handlers call through this ref, so they reach the callback of the latest
  // rendering, whichever rendering they were made in.
  const latest = useRef(onChange)
  latest.current = onChange
  // The text last reported or last put in. The effect below compares the value with it to tell an
  // echo from a real change.
  const told = useRef(value)
  const link = useRef<HTMLButtonElement>(null)
  const editor = useEditor({
    extensions,
    content: value,
    autofocus: autoFocus && !isElsewhere() && 'start',
    editorProps: {
      attributes: { ...(id && { id }), role: 'textbox', 'aria-multiline': 'true', 'aria-label': label },
      // Ctrl+K or Cmd+K presses the link button in the toolbar. Returning true marks the key as
      // dealt with, which also keeps the browser's own shortcut from running.
      handleKeyDown(_, { key, ctrlKey, metaKey }) {
        const wantsLink = key === 'k' && (ctrlKey || metaKey)
        if (wantsLink) link.current?.click()
        return wantsLink
      },
      // The target is the text area itself only when the click hits no paragraph or other content.
      // Then the cursor goes to the start instead of the nearest line, if startsAbove asks for it.
      handleClick(view, _, { target }) {
        const leadsUp = startsAbove && target === view.dom
        if (leadsUp) editor.commands.focus('start')
        return leadsUp
      },
      // A link without its href is no longer read as a link, but its words stay. On our own origin
      // "/pay/12" keeps its address, while "/pay/12/edit" loses it.
      transformPastedHTML: html =>
        html
          .replace(/ href="([^"]*)"/g, (link, address) => (isForColleagues(address) ? '' : link))
          // So web mailers write blank lines, which the editor would leave out.
          .replace(/<div\b[^<>]*>\s*(<font\b[^<>]*>)*<br\b[^<>]*>(<\/font>)*\s*<\/div>/gi, '<p></p>'),
      // By itself, the editor reads several line feeds as one, and writes two or more after each line.
      clipboardTextParser(text, place, _, { state: { schema } }) {
        // An empty line stays "" and becomes a paragraph without content, since a text node must
        // not be empty. The words take on the marks in force where they are pasted.
        const lines = text.split(/\r\n?|\n/).map(line => line && schema.text(line, place.marks()))
        // Both ends are open by one level, so the first and last lines join the paragraph around
        // the cursor: "a" and "b" pasted in the middle of "xy" give "xa" and "by".
        return new Slice(Fragment.from(lines.map(line => schema.node('paragraph', null, line || []))), 1, 1)
      },
      // One line feed between paragraphs and one for a break within them, the counterpart of the
      // reading above.
      clipboardTextSerializer: ({ content }) => content.textBetween(0, content.size, '\n', '\n'),
    },
    onUpdate({ editor }) {
      // An emptied editor still writes "<p></p>", which a form would not take for empty. The ref
      // is set before the callback runs, so the value that comes back is recognised.
      told.current = editor.getText().trim() ? editor.getHTML() : ''
      latest.current(told.current)
    },
  })

  useEffect(() => {
    // After typing, the value that returns is the one just reported. Setting it again would
    // replace the text under the writer's cursor.
    if (value === told.current) return
    told.current = value
    // No update is emitted, because this text came from outside and must not be reported back as
    // somebody's change.
    editor.commands.setContent(value, { emitUpdate: false })
  }, [value, editor])
  // The second argument keeps the switch from counting as an update, which would call onChange
  // though nobody has typed.
  useEffect(() => editor.setEditable(!readOnly, false), [readOnly, editor])
  // A form goes to its first wrong field.
  useLayoutEffect(() => editor.view.dom.setAttribute('aria-invalid', `${!!error}`), [error, editor])
  useImperativeHandle(
    actions,
    () => ({
      // Inserted as a text node, so "<b>" appears as these three characters and not as bold. It
      // replaces whatever is marked.
      insert: text => void editor.chain().focus().insertContent({ type: 'text', text }).run(),
    }),
    [editor],
  )

  const tools = useOneStop()
  return (
    <div className={styles.place}>
      <div className={styles.root} data-wrong={!!error || undefined}>
        <div {...tools} className={styles.toolbar} role="toolbar" aria-label={label} inert={readOnly}>
          <ParagraphMenu editor={editor} />
          <ColourMenu editor={editor} />
          <Formats editor={editor} formats={marks} />
          <Formats editor={editor} formats={rareMarks} />
          <SizeMenu editor={editor} />
          <Formats editor={editor} formats={lists} />
          <LineHeightMenu editor={editor} />
          <div className={styles.group}>
            <LinkControl editor={editor} ref={link} />
            <TableControl editor={editor} />
          </div>
        </div>
        <Typography className={styles.content}>
          <EditorContent editor={editor} />
        </Typography>
      </div>
      {error && <Input.Error className={styles.error}>{error}</Input.Error>}
    </div>
  )
})
