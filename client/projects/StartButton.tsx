/*
 * Draws the one button that starts or puts off an open project, as `project.started` says. Putting
 * off is saved at once through `useSave`, while starting only opens the dialog, which asks for the
 * days and saves by itself. Either press first asks `isMeant()` and does nothing when that says
 * no.
 */
import { IconPlayerPlay, IconPlayerStop } from '@tabler/icons-react'
import { lazy } from 'client/platform/lazy'
import { canEdit } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { isOpen } from 'client/staged/facts'
import { SaveButton } from 'client/ui/SaveButton'
import { useMeant } from 'client/ui/useMeant'
import { observer } from 'mobx-react-lite'
import type { OpenProject } from 'model/projects/projectCard'
import { useState } from 'react'

const StartDialog = lazy(() => import('./StartDialog'), 'StartDialog')

/** The work on an open project begins with it, or is put off again. */
export const StartButton = observer(function StartButton({ project }: { project: OpenProject }) {
  // Set by the start branch alone. The dialog clears it through `onClose`, which it also calls
  // once the project has been started.
  const [isAsking, setAsking] = useState(false)
  const { busy, save } = useSave()
  const isMeant = useMeant(project.started)
  // The hooks stand above this return, since React needs them to run in the same order each time
  // it draws.
  if (!isOpen(project) || !canEdit('projects', 'line')) return null
  return (
    <>
      {/* One button, so that it keeps the focus when it has done its work. */}
      <SaveButton
        busy={busy}
        {...(project.started
          ? {
              variant: 'default',
              className: 'stopProjectButton',
              leftSection: <IconPlayerStop />,
              onClick: () => isMeant() && save('stopThisProject', [project._id], { done: 'project.stopped' }),
            }
          : {
              className: 'startProjectButton',
              'data-fills': 'first',
              leftSection: <IconPlayerPlay />,
              onClick: () => isMeant() && setAsking(true),
            })}
      >
        {t(project.started ? 'project.stop' : 'start_project')}
      </SaveButton>
      <StartDialog project={project} opened={isAsking} onClose={() => setAsking(false)} />
    </>
  )
})
