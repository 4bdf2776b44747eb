/*
 * Holds the catalogue of services that can be connected, as plain data in groups, in the order in
 * which the page draws them. Each entry says how it looks, where its setup takes place and who may
 * begin it. The setup is either a page address or a dialog component that is imported lazily, so
 * reading the catalogue does not pull in the dialogs. Rights are functions and not values: the
 * card calls them when it is drawn.
 */
import {
  IconAddressBook,
  IconApi,
  IconBrandWhatsapp,
  IconCreditCard,
  IconDeviceLandlinePhone,
  IconForms,
  IconHeadset,
  IconMail,
  IconMessage,
  IconPhoneCall,
  IconPhoneIncoming,
  type TablerIcon,
} from '@tabler/icons-react'
import { isRoot } from 'client/platform/account'
import { lazy } from 'client/platform/lazy'
import { can } from 'client/platform/rights'
import type { TextKey } from 'client/platform/texts'
import type { OpenedProps } from 'client/ui/Dialog'
import type { ComponentType } from 'react'

export interface Integration {
  /**
   * Serves as the React key within its group and as data-key on the button, so no two entries of a
   * group may share one.
   */
  key: string
  /** Its own name, or the key of one that is translated. */
  name: string
  /**
   * A text key in each case, whereas name may also be a plain name: 'SMS' stands for itself,
   * 'emailSettings.title' is translated.
   */
  about: TextKey
  /** What else one needs for it. */
  needs?: TextKey
  icon: TablerIcon
  /** Where it is set up: on a page, or in a dialog. */
  page?: string
  /**
   * Used only where page is not set, since the card looks at page first. An entry needs one of the
   * two, or its button opens nothing.
   */
  Dialog?: ComponentType<OpenedProps>
  /** Who may set it up. */
  isFor(): boolean | undefined
}

/**
 * Asked at the time of drawing: a value worked out here would be fixed when the module loads.
 */
const withSettings = () => can('settings', 'show')

/**
 * The second argument has to match the export's name in the module, so renaming one means changing
 * the other.
 */
const GoogleContacts = lazy(() => import('./GoogleContacts'), 'GoogleContacts')
const PaymentSettings = lazy(() => import('./PaymentSettings'), 'PaymentSettings')
const WhatsappSettings = lazy(() => import('client/messaging/whatsapp/WhatsappSettings'), 'WhatsappSettings')

/** What a company can connect, in groups. */
export const integrations: { title: TextKey; entries: Integration[] }[] = [
  {
    title: 'messaging',
    entries: [
      {
        key: 'sms',
        name: 'SMS',
        about: 'smsDescription',
        icon: IconMessage,
        page: '/smssettings',
        isFor: withSettings,
      },
      {
        key: 'wazzup',
        name: 'Wazzup24',
        about: 'wazzupDescription',
        needs: 'wzLink',
        icon: IconBrandWhatsapp,
        Dialog: WhatsappSettings,
        isFor: isRoot,
      },
      {
        key: 'email',
        name: 'emailSettings.title',
        about: 'emailDescription',
        icon: IconMail,
        page: '/emailSettings',
        isFor: withSettings,
      },
    ],
  },
  {
    title: 'menu.calls',
    entries: [
      {
        key: 'sip1',
        name: 'Azerizone',
        about: 'azerizoneDescription',
        icon: IconPhoneCall,
        page: '/callSettings?provider=sip1',
        isFor: isRoot,
      },
      {
        key: 'sip3',
        name: 'Yeastar S-Series',
        about: 'yeastarDescription',
        icon: IconDeviceLandlinePhone,
        page: '/callSettings?provider=sip3',
        isFor: isRoot,
      },
      {
        key: 'sip2',
        name: 'Freeswitch',
        about: 'freeswitchDescription',
        icon: IconHeadset,
        page: '/callSettings?provider=sip2',
        isFor: isRoot,
      },
    ],
  },
  {
    title: 'marketingServices',
    entries: [
      {
        key: 'webform',
        name: 'settings.webforms',
        about: 'webformDescription',
        icon: IconForms,
        page: '/webforms',
        isFor: withSettings,
      },
      {
        key: 'callback',
        name: 'tolvanCallback',
        about: 'callbackDescription',
        icon: IconPhoneIncoming,
        page: '/callbackSettings',
        isFor: isRoot,
      },
      {
        key: 'googleContact',
        name: 'Google Contacts',
        about: 'googleContactDescription',
        icon: IconAddressBook,
        Dialog: GoogleContacts,
        // Goes by the right to import contacts, not by the right to see the settings.
        isFor: () => can('contacts', 'import'),
      },
    ],
  },
  {
    title: 'payment',
    entries: [
      {
        key: 'pulpal',
        name: 'PulPal',
        about: 'paymentDescription',
        icon: IconCreditCard,
        Dialog: PaymentSettings,
        isFor: isRoot,
      },
    ],
  },
  {
    title: 'API',
    entries: [
      {
        key: 'api',
        name: 'Tolvan API',
        about: 'apiDescription',
        needs: 'apiLink',
        icon: IconApi,
        page: '/apiSettings',
        isFor: isRoot,
      },
    ],
  },
]
