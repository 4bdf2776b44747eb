import { Button } from '@mantine/core'
import { goBack } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { Page } from 'client/ui/Page'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'

interface EditPageProps {
  title: ReactNode
  tabTitle: string
  form: { busy: boolean; isTyped(): boolean; submit(): unknown }
  tools?: ReactNode
  /** The record has just been deleted: what was typed for it is no loss. */
  isLeaving?: boolean
  saveClass: string
  children: ReactNode
}

/** The page of an expense, an income or a report that is there already. */
export const EditPage = observer(function EditPage(props: EditPageProps) {
  const { title, tabTitle, form, tools, isLeaving, saveClass, children } = props
  return (
    <Page
      title={title}
      tab={tabTitle}
      tools={tools}
      foot={
        <>
          <SaveButton id="submit_form" className={saveClass} busy={form.busy} onClick={() => form.submit()}>
            {t('configure')}
          </SaveButton>
          <Button variant="default" onClick={goBack}>
            {t('settings.close')}
          </Button>
        </>
      }
    >
      <LeaveGuard isTyped={() => !isLeaving && form.isTyped()} />
      {children}
    </Page>
  )
})
