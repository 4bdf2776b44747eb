import { method, openMethod, publication } from 'model/platform/contract'
import { longest } from 'model/platform/schema'
import { z } from 'zod'
import { UserAccessRecord } from './groupAccess'
import { OwnUser, UserRecord } from './users'

const Token = z.string().min(1).max(200)
const Password = z.string().max(1000)
/** Where a browser gets push messages, as it says itself. */
const PushAddress = z.object({
  endpoint: z.url({ protocol: /^https?$/ }).max(longest.link),
  keys: z.object({ p256dh: Token, auth: Token }),
})
export type PushAddress = z.infer<typeof PushAddress>
const Login = z.object({ userId: z.string(), token: z.string() })

export const accountMethods = {
  /** User name or e-mail address, and the password. */
  login: openMethod([z.string().max(320), Password], Login),
  resume: openMethod([Token], Login),
  logout: openMethod([], z.void()),
  forgotPassword: openMethod([z.object({ email: z.string().max(320) })], z.void()),
  resetPassword: openMethod([Token, Password], z.void()),
  verifyEmail: openMethod([Token], z.void()),
  /** Whom to call who cannot sign in; empty where nobody takes such calls. */
  supportPhone: openMethod([], z.string()),
  verifyCaptureResult: openMethod([z.string().max(10_000)], z.object({ success: z.boolean() })),
  /** What a browser has to name when it asks its push service for an address. */
  'user.pushKey': method([], z.string()),
  'user.setWebPlayerId': method([PushAddress], z.void()),
  'user.setMobilePlayerId': method([Token], z.void()),
  'user.unsetWebPlayerId': method([PushAddress.shape.endpoint], z.void()),
  'user.unsetMobilePlayerId': method([Token], z.void()),
}

export const accountPublications = {
  /** The signed-in person's own document. */
  ownUser: { ...publication([], { users: OwnUser }), anyState: true },
  /** The flags that decide between the working frame and the account-state screens. */
  userActivateAndCompleted: {
    ...publication([], { users: UserRecord.pick({ _id: true, profile: true }) }),
    anyState: true,
  },
  /** The rights of the person's group; nothing for somebody without a group. */
  user_access: { ...publication([], { user_access: UserAccessRecord }), anyState: true },
}
