/** A refusal that carries more than a text: screens recognise it by its `code`. */
const reason = <Code extends string>(code: Code, status: number, message: string) => ({ code, status, message })

const invalidObject = reason('BAD_USER_INPUT', 400, 'Passed object is not valid')

/** So many are left in a store, where more are wanted. */
export interface Shortage {
  store: string
  left: number
  wanted: number
}

/**
 * Why the back-end refused a call: the `error` of a failed one. Some are text keys and shown as such; screens compare the
 * others and choose their own words.
 */
export const TolvanErrorReasons = {
  userNotLoggedIn: 'User is not authenticated',
  userNotActive: 'User profile not activated.',
  companyNotAuthenticated: 'Company is not authenticated',
  notRootUser: 'userIsNotRoot',
  accessDenied: reason('ERR_FORBIDDEN_ACTION', 403, 'You have not access for this action.'),
  invalidObject,
  /** Somebody has typed more than fits: this many characters do. */
  longText: (max: number) => ({ ...invalidObject, max }),
  noObjectFound: 'No object found',
  duplicateKey: 'Unique key violation',
  diskFull: 'diskFull',
  nameExists: 'nameExists',
  lastAdministrator: 'users.lastAdministrator',
  /** So many expenses or incomes hold it. */
  categoryInUse: (count: number) => ({ ...reason('ERR_CATEGORY_IN_USE', 484, 'Category is in use'), count }),

  /** Deleting these would change what is known of days gone by: the text, a key, says how. Names may hold commas. */
  changesPast: (text: string, names: string[]) => ({
    ...reason('ERR_CHANGES_PAST', 409, 'It would change days gone by'),
    text,
    names: [...names.slice(0, 3), ...(names.length > 3 ? ['…'] : [])].join('; '),
  }),

  // Somebody else was faster with a deal or a project
  alreadyWon: 'alreadyWon',
  alreadyFailed: 'alreadyFailed',
  alreadyOpen: 'alreadyOpen',
  alreadyStarted: 'alreadyStarted',
  movedMeanwhile: 'movedMeanwhile',
  mustBeStarted: 'project_must_be_started',

  productExistsWithCategory: 'validationErrors.productExistsWithCategory',
  productExistsWithTax: 'validationErrors.productExistsWithTax',
  productExistsWithSizeType: 'validationErrors.productExistsWithSizeType',
  productExistsWithManufacturer: 'validationErrors.productExistsWithManufacturer',
  productExistsWithStoreType: 'validationErrors.productExistsWithStoreType',
  productExistsWithOption: reason('ERR_PRODUCT_EXISTS_WITH_OPTION', 482, 'Product exists with this option'),
  duplicateBarcode: reason('ERR_DUPLICATE_BARCODE', 481, 'Product with this barcode already exists'),
  /** A deal cannot be won with it: 0 when the product was deactivated or deleted, 1 when too few are in stock. */
  productUnavailable: (why: 0 | 1, product: { name: string; isGone?: true; shortage?: Shortage }) => ({
    ...reason('ERR_UNAVAILABLE_PRODUCT', 483, 'Product is not available in store'),
    reason: why,
    product,
  }),
  paymentError: 'paymentError',
  /** Two people have changed the same lines of an offer, or its currency. These are the stored ones. */
  offerChanged: <Line>(lines: Line[], currency?: string) => ({
    ...reason('ERR_OFFER_CHANGED', 409, 'Somebody has changed the same lines meanwhile'),
    lines,
    currency,
  }),

  /** A customer has typed a host that is not reached. */
  hostNotAllowed: 'hostNotAllowed',
  serviceNotReached: 'serviceNotReached',
  authorisationExpired: 'authorisation.expired',
  noEmailConfiguration: 'emailNotConfiguredError',
  noEmailSendAccess: 'emailSendAccessError',
  notValidSMTP: 'SMTP is not valid',
  emailResendCount: 'Exceeds email max resend count',
  emailAlreadyConnected: 'Email already connected to account',
  smsBalanceNotEnough: reason('ERR_BALANCE_NOT_SUFFICIENT', 480, 'There is no sufficient balance for sending sms'),
} as const
