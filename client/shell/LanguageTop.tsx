/*
 * Draws a language switch from a fixed table and passes the chosen code to showLanguage. The
 * component observes language.current, so the selected segment and its 'active' class also follow
 * a change made elsewhere. Each option is given its own `lang`, because its name is written in
 * that language and not in the one of the page.
 */
import { language, showLanguage, t } from 'client/platform/texts'
import { Segments } from 'client/ui/Segments'
import { observer } from 'mobx-react-lite'

const choices = [
  { code: 'az', label: 'Az', name: 'Azərbaycan dili' },
  { code: 'ru', label: 'Ru', name: 'Русский' },
  { code: 'en', label: 'En', name: 'English' },
] as const

/** Changes the language of this page only; the profile keeps its own. */
export const LanguageTop = observer(function LanguageTop({ className }: { className?: string }) {
  return (
    <Segments
      className={className}
      label={t('accounts.language')}
      value={language.current}
      onChange={showLanguage}
      options={choices.map(({ code, label, name }) => ({
        value: code,
        label,
        title: name,
        lang: code,
        'data-lang': code,
        className: `langButton ${language.current === code ? 'active' : ''}`,
      }))}
    />
  )
})
