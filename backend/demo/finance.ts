/*
 * Makes the demo's money: categories, merchants, a year of random expenses, incomes that follow
 * from deals and projects, monthly reports, and a trade fair written out by hand. Expenses are
 * drawn first, with the projects that ran at the time, and `foundReports` then takes those same
 * objects and writes its report ids into them. It therefore has to run before the expenses are
 * used in their final form. The fair stands apart and brings its own reports.
 */
import type { DealRecord } from 'model/deals/deals'
import { ExpenseRecord, FinanceCategoryRecord, IncomeRecord, MerchantRecord, ReportRecord } from 'model/finance/finance'
import { defaultCurrencyId } from 'model/platform/codes'
import type { ProjectRecord } from 'model/projects/projects'
import { chanceOf, day, numbered, saved } from './chance'
import { sellers } from './ownership'

/**
 * Further back than the oldest expense below, which is 368 days old, so that categories and
 * merchants exist before anything names them.
 */
const createdAt = day(-390, 10)

/** What money goes out for, with what it usually costs. */
const spending = [
  { _id: 'transport', name: 'Nəqliyyat', least: 15, most: 180, items: ['Yanacaq', 'Taksi', 'Yük maşını icarəsi'] },
  { _id: 'rent', name: 'İcarə', least: 900, most: 2400, items: ['Ofis icarəsi', 'Anbar icarəsi'] },
  {
    _id: 'advertising',
    name: 'Reklam',
    least: 80,
    most: 900,
    items: ['Instagram reklamı', 'Vərəqə çapı', 'Sərgi haqqı'],
  },
  {
    _id: 'office',
    name: 'Ofis xərcləri',
    least: 8,
    most: 160,
    items: ['Dəftərxana malları', 'Su', 'Printer kartrici'],
  },
  { _id: 'purchase', name: 'Məhsul alışı', least: 300, most: 6500, items: ['Çay partiyası', 'Fındıq alışı', 'Qablar'] },
  { _id: 'travel', name: 'Ezamiyyət', least: 60, most: 700, items: ['Gəncə səfəri', 'Şəki səfəri', 'Otel'] },
]
/**
 * The keys become category ids and are written out again in the incomes below, so the two have to
 * change together.
 */
const earning = { productSales: 'Məhsul satışı', serviceFees: 'Xidmət haqqı', otherIncome: 'Digər gəlir' }

export const expenseCategories = spending.map(({ _id, name }) => saved(FinanceCategoryRecord, { _id, name, createdAt }))
export const incomeCategories = Object.entries(earning).map(([_id, name]) =>
  saved(FinanceCategoryRecord, { _id, name, createdAt }),
)
export const merchants = [
  'Yaşıl Yanacaq',
  'Sürət Taksi',
  'Kağız Dünyası',
  'Mavi Bulaq Su',
  'Rəngli Çap Evi',
  'Dost Otel',
].map((name, index) => saved(MerchantRecord, { _id: `demoMerchant${index + 1}`, name, createdAt }))

const lastYear = day(-365)

export function foundExpenses(projects: ProjectRecord[]) {
  const chance = chanceOf('expenses')
  return numbered(280, index => {
    const { _id, items, least, most } = chance.oneOf(spending)
    // The first three expenses fall between the start of today and now, so today is never empty.
    const date = index < 3 ? chance.moment(day(0), new Date()) : chance.moment(lastYear, new Date())
    const responsibleUser = chance.oneOf(sellers)
    const merchant = chance.happens(50) ? chance.oneOf(merchants)._id : undefined
    // Projects that already existed on that date and had not ended. One without an `endDay` takes
    // the expense's own date as its end and so counts as still running. `createdAt` here is the
    // project's, not the constant above.
    const running = projects.filter(({ createdAt, endDay = date }) => createdAt <= date && date <= endDay)
    const project = chance.happens(25) ? chance.oneOf(running) : undefined
    // An expense on a project takes over its currency. The amount is drawn from doubled bounds and
    // halved, which allows half units: transport draws from 30 to 360, and a 61 becomes 30.5.
    return saved(ExpenseRecord, {
      _id: `demoExpense${index + 1}`,
      name: chance.oneOf(items),
      amount: chance.between(least * 2, most * 2) / 2,
      currency: project?.currency ?? defaultCurrencyId,
      date,
      category: _id,
      merchant,
      project: project?._id,
      responsibleUser,
      author: responsibleUser,
      groupId: 'none',
      createdAt: date,
    })
  })
}

/** Won deals are paid in full, running projects in part. */
export function foundIncomes(deals: DealRecord[], projects: ProjectRecord[]) {
  const chance = chanceOf('incomes')
  // Only won deals count, which is why `endDay` is taken as present.
  const sales = deals
    .filter(({ status }) => status === true)
    .map(deal => ({
      name: 'Satışdan gəlir',
      amount: deal.budget,
      date: deal.endDay!,
      type: 'income' as const,
      category: 'productSales',
      of: deal,
    }))
  // Projects that have started and are not lost. A completed one brings its whole budget; one
  // still open brings half, rounded, so 2501 gives 1251. Without an end day the payment is dated
  // to the start.
  const payments = projects
    .filter(({ started, status }) => started && status !== false)
    .map(project => ({
      name: project.status ? 'Layihə üzrə ödəniş' : 'İlkin ödəniş',
      amount: project.status ? project.budget : Math.round(project.budget / 2),
      date: project.endDay ?? project.startDate!,
      type: 'payment' as const,
      category: 'serviceFees',
      project: project._id,
      of: project,
    }))
  // `of` is the deal or project behind the income; it lends its people and currency and is taken
  // out before saving. Numbers run on from sales to payments: after three sales, the first payment
  // is `demoIncome4`.
  return [...sales, ...payments].map(({ of, ...income }, index) =>
    saved(IncomeRecord, {
      _id: `demoIncome${index + 1}`,
      ...income,
      currency: of.currency ?? defaultCurrencyId,
      company: of.company,
      contact: of.contacts,
      responsibleUser: of.responsibleUser,
      author: of.responsibleUser,
      groupId: of.groupId,
      description: chance.happens(20) ? 'Bank köçürməsi ilə' : undefined,
      createdAt: income.date,
    }),
  )
}

/** What each seller spent in each of the last months; the expenses name their report too. */
export function foundReports(expenses: ExpenseRecord[]) {
  const chance = chanceOf('reports')
  // Repeated sellers are reduced to one, since the report's id is made from month and seller and
  // would otherwise occur twice.
  return [...new Set(sellers)].flatMap(responsibleUser =>
    [1, 2, 3].map(month => {
      const startDate = day(-30 * month)
      // One millisecond before the next period starts. Month 1 covers day -30 up to the start of
      // today, and month 2 covers day -60 up to day -30, so no expense falls into two reports and
      // today's fall into none.
      const endDate = new Date(day(-30 * (month - 1)).getTime() - 1)
      const _id = `demoReport${month}of${responsibleUser}`
      const spent = expenses.filter(
        expense => expense.responsibleUser === responsibleUser && expense.date >= startDate && expense.date <= endDate,
      )
      // Changes the caller's expense itself and replaces any list of reports it had.
      for (const expense of spent) expense.report = [_id]
      return saved(ReportRecord, {
        _id,
        number: `${chance.between(100, 999)}-${chance.between(100, 999)}`,
        title: ['Son ayın xərcləri', 'Keçən ayın xərcləri', 'Rüb əvvəlinin xərcləri'][month - 1]!,
        startDate,
        endDate,
        advances: [{ value: chance.between(2, 10) * 100, currency: defaultCurrencyId }],
        responsibleUser,
        author: responsibleUser,
        groupId: 'none',
        createdAt: endDate,
      })
    }),
  )
}

const usd = 'usDollar'
const euro = 'euro'

interface Booked {
  name: string
  amount: number
  currency?: string
  category: string
  /** So many days ago. */
  days: number
  merchant?: string
  description?: string
  tags?: string[]
  groupId?: string
  image?: string
}

/** A fair in two currencies, with the receipt of the hotel; the end of last year; and what is in no report. */
export function foundFair(receipt: string) {
  const responsibleUser = 'demoUsermurad'
  const by = { responsibleUser, author: responsibleUser, groupId: 'none' }
  // Gives undefined for a name that is not in the list, so a misspelt merchant leaves the booking
  // without one and raises no error.
  const merchantNamed = (name: string) => merchants.find(merchant => merchant.name === name)?._id
  const booked = ({ days, merchant = '', currency = defaultCurrencyId, ...money }: Booked) => {
    const date = day(-days, 12)
    // `by` comes first so that a booking can override it, as the one with the group 'managers'
    // does. The merchant's name is replaced by its id.
    return { ...by, ...money, currency, merchant: merchantNamed(merchant), date, createdAt: date }
  }
  const fair = { report: ['demoReportFair'], tags: ['regions'] }
  // Hides the date of the same name above; here it is the report that the two oldest expenses
  // belong to.
  const lastYear = { report: ['demoReportLastYear'] }
  // Days have to fit the reports below: 2 to 5 lie within the fair's -7 to -1, and 366 and 368
  // within -375 to -365. Those with neither spread belong to no report. Returned goods stand as an
  // expense of -45.
  const expenses = [
    {
      ...fair,
      ...booked({
        name: 'Otel',
        amount: 240,
        category: 'travel',
        days: 2,
        merchant: 'Dost Otel',
        image: receipt,
        description: 'Murad və Sevinc, sərgi üçün iki gecə',
      }),
    },
    {
      ...fair,
      ...booked({ name: 'Gəncə səfəri', amount: 86.4, category: 'travel', days: 2, merchant: 'Sürət Taksi' }),
    },
    { ...fair, ...booked({ name: 'Sərgi haqqı', amount: 1150, currency: usd, category: 'advertising', days: 3 }) },
    { ...fair, ...booked({ name: 'Vərəqə çapı', amount: 318, category: 'advertising', days: 5 }) },
    { ...fair, ...booked({ name: 'Yük maşını icarəsi', amount: 160, category: 'transport', days: 5 }) },
    booked({ name: 'Qablar', amount: 1232.75, currency: euro, category: 'purchase', days: 15 }),
    booked({ name: 'Qablar, geri qaytarılan', amount: -45, currency: euro, category: 'purchase', days: 6 }),
    booked({ name: 'Hüquq məsləhəti', amount: 350, category: 'office', days: 9, groupId: 'managers' }),
    { ...lastYear, ...booked({ name: 'Bayram hədiyyələri', amount: 640, category: 'office', days: 368 }) },
    { ...lastYear, ...booked({ name: 'Otel', amount: 180.5, category: 'travel', days: 366 }) },
  ].map((expense, index) => saved(ExpenseRecord, { _id: `demoFairExpense${index + 1}`, ...expense }))
  // Both incomes belong to the fair, so its report and tags are added in the `map`.
  const incomes = [
    booked({ name: 'Sərgidə satış', amount: 420, category: 'productSales', days: 2 }),
    booked({ name: 'Stend payı, Nar Kosmetika', amount: 250, currency: usd, category: 'otherIncome', days: 4 }),
  ].map((income, index) => saved(IncomeRecord, { _id: `demoFairIncome${index + 1}`, ...fair, ...income }))
  const reports = [
    {
      _id: 'demoReportFair',
      number: '321-874',
      title: 'Gəncə sərgisi',
      tags: ['regions'],
      description: 'Stend, yol və iki gecə otel. Satışdan gələn pul da buradadır.',
      advances: [
        { value: 400, currency: defaultCurrencyId },
        { value: 1000, currency: usd },
      ],
      startDate: day(-7),
      endDate: day(-1),
      createdAt: day(-1, 12),
    },
    {
      _id: 'demoReportLastYear',
      number: '118-402',
      title: 'Keçən ilin sonu',
      advances: [{ value: 900, currency: defaultCurrencyId }],
      startDate: day(-375),
      endDate: day(-365),
      createdAt: day(-365, 12),
    },
  ].map(report => saved(ReportRecord, { ...by, ...report }))
  return { expenses, incomes, reports }
}
