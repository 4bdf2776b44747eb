/*
 * Lists the custom fields of one kind of record and opens the dialogs that add, edit or remove
 * them. The kind is not kept as state but read from the address: a tab goes to another address,
 * and the page follows from there. One subscription brings the definitions, another tells which
 * groups see the fields, and until both are ready a skeleton stands in for the list. useOpened
 * holds which dialog is open and for which field.
 */
import { ActionIcon, Button, type ButtonProps } from '@mantine/core'
import { IconPencil, IconPlus, IconTrash } from '@tabler/icons-react'
import { useSubscription } from 'client/platform/connection'
import { go, route } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { DeletingDialog } from 'client/record/entries/DeletingDialog'
import styles from 'client/record/entries/entries.module.css'
import { useOpened } from 'client/record/entries/useOpened'
import { Ellipsis } from 'client/ui/Ellipsis'
import { EmptyState } from 'client/ui/EmptyState'
import { Page } from 'client/ui/Page'
import { Panel } from 'client/ui/Panel'
import { RowTools } from 'client/ui/RowTools'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { Tabs } from 'client/ui/Tabs'
import { observer } from 'mobx-react-lite'
import type { CustomFieldDefinition } from 'model/record/customFields'
import { FieldDialog, typeTexts } from './FieldDialog'

/**
 * `value` is used in the address, in the subscription, to find the definitions and in the calls to
 * the server, so it has to be the same word in all of them. The order is that of the tabs.
 */
const kinds = [
  { value: 'contact', text: 'settings.contacts', id: 'contactSet', addId: 'addContanctFieldButton' },
  { value: 'companies', text: 'settings.companies', id: 'companiesSet', addId: 'addCompaniesFieldButtonLenght' },
  { value: 'leads', text: 'settings.leads', id: 'leadsSet', addId: 'addLeadsFieldButtonLenght' },
  { value: 'product', text: 'menu.products', id: 'productSet', addId: 'addProductFieldButtonLenght' },
] as const

/** The fields that the company gives to its records besides those that all have. */
export const FieldsPage = observer(function FieldsPage() {
  // Without a path, or with one that is not in the list, the first kind is taken: /fields shows
  // contacts, /fields?path=leads shows leads.
  const { value: kind, addId } = kinds.find(({ value }) => value === route.query.get('path')) ?? kinds[0]
  const definitions = useSubscription('customFieldsForGroup')
  // Asked for by kind, so a change of tab subscribes anew, while the definitions above are asked
  // for without one.
  const visibility = useSubscription('fieldVisibility', kind)
  // A kind that has no document yet simply has no fields.
  const fields = definitions.docs.find(({ type }) => type === kind)?.settings ?? []
  // The dialog needs the groups as much as the fields: opened without them, it would have no boxes
  // to show and would send an empty list of groups.
  const ready = definitions.ready && visibility.ready
  const { opened, add, open } = useOpened<CustomFieldDefinition>()
  // Serves the head of the page and the empty list. The id goes to the first one alone, so that it
  // stands on the page once.
  const addButton = (others: ButtonProps & { id?: string }) => (
    <Button {...others} leftSection={<IconPlus />} onClick={add}>
      {t('users.add')}
    </Button>
  )

  // `key` changes with the opening, so React mounts the dialog anew and the form starts from the
  // field at hand, not from what was typed before. For a new field there is no entry, and that is
  // how FieldDialog knows to add. A row's tools count as open while `isOpen` holds and the entry
  // is that very field.
  return (
    <Page title={t('menu.bolmeler')} actions={addButton({ id: addId, disabled: !ready })} className={styles.page}>
      <Panel isFlush>
        <Tabs
          value={kind}
          onChange={path => go(`/fields?path=${path}`)}
          tabs={kinds.map(({ value, text, id }) => ({ value, label: t(text), id }))}
          select={{ id: 'fieldsRelate', label: t('menu.bolmeler') }}
        >
          {!ready && <SkeletonRows />}
          {ready && fields.length === 0 && (
            <EmptyState text={t('noEntries')} action={addButton({ variant: 'default' })} />
          )}
          {ready && fields.length > 0 && (
            <>
              <div className={styles.heads} aria-hidden>
                <span>{t('fields.nameInput')}</span>
                <span className={styles.about}>{t('fields.typeOfField')}</span>
                <span className={styles.buttons} />
              </div>
              <ul>
                {fields.map(field => (
                  <li key={field._id} className={styles.entry}>
                    <Ellipsis className={styles.name}>{field.name}</Ellipsis>
                    <span className={styles.about}>{t(typeTexts[field.type])}</span>
                    <RowTools isOpen={opened?.isOpen && opened.entry === field} className={styles.buttons}>
                      <ActionIcon
                        className="edit_field"
                        title={t('users.edit')}
                        aria-label={`${t('users.edit')}: ${field.name}`}
                        onClick={() => open('edit', field)}
                      >
                        <IconPencil />
                      </ActionIcon>
                      <ActionIcon
                        className="delete_field"
                        title={t('users.delete')}
                        aria-label={`${t('users.delete')}: ${field.name}`}
                        onClick={() => open('remove', field)}
                      >
                        <IconTrash />
                      </ActionIcon>
                    </RowTools>
                  </li>
                ))}
              </ul>
            </>
          )}
        </Tabs>
      </Panel>
      {opened && opened.deed !== 'remove' && (
        <FieldDialog
          key={opened.opening}
          kind={kind}
          groups={visibility.docs}
          field={opened.entry}
          {...opened.dialog}
        />
      )}
      {opened?.deed === 'remove' && (
        <DeletingDialog
          key={opened.opening}
          {...opened.dialog}
          id="myModalDelete"
          confirmClass="delete_user_field_button"
          title={t('settings.fields_delete_title')}
          name={opened.entry.name}
          question={t('settings.fields_delete_text')}
          remove={save =>
            save('delete_user_custom_field', [opened.entry._id, kind], { done: 'settings.melumat_silindi' })
          }
        />
      )}
    </Page>
  )
})
