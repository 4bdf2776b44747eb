import { method, openMethod, publication } from 'model/platform/contract'
import { z } from 'zod'
import { UserAccessRecord } from './groupAccess'
import { OwnUser, UserRecord } from './users'

const Token = z.string().min(1).max(200)
const Password = z.string().max(1000)
const Login = z.object({ userId: z.string(), token: z.string() })

export const accountMethods = {
  /** User name or e-mail address, and the password. */
  login: openMethod([z.string().max(320), Password], Login),
  resume: openMethod([Token], Login),
  logout: openMethod([], z.void()),
  forgotPassword: openMethod([z.object({ email: z.string().max(320) })], z.void()),
  resetPassword: openMethod([Token, Password], z.void()),
  verifyEmail: openMethod([Token], z.void()),
  verifyCaptureResult: openMethod([z.string().max(10_000)], z.object({ success: z.boolean() })),
  'user.setWebPlayerId': method([Token], z.void()),
  'user.setMobilePlayerId': method([Token], z.void()),
  'user.unsetWebPlayerId': method([Token], z.void()),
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
