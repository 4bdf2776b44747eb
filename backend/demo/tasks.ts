/*
 * Draws 240 tasks for a demo company and adds a daily one for each of three users. Most tasks are
 * attached to a contact, company, deal or project, which must have been made before, since its id,
 * group and creation date are used. For each task a day is chosen first; the deadline, the state
 * and the creation date follow from it, so that the dates agree with each other. Wordings are
 * taken in turn from the list of the task's type.
 */
import { type taskProps, taskTypes } from 'model/platform/codes'
import { TaskRecord } from 'model/tasks/tasks'
import { type Chance, chanceOf, day, inTurn, numbered, saved } from './chance'
import { sellers, someTags } from './ownership'

/**
 * The part that contacts, companies, deals and projects have in common, as far as tasks need it.
 */
interface Owner {
  _id: string
  groupId: string
  createdAt: Date
  responsibleUser?: string
}
/** Everything that notes and tasks can hang on. */
interface Owners {
  contacts: Owner[]
  companies: Owner[]
  deals: Owner[]
  projects: Owner[]
}

/**
 * The key type demands a list for each task type, so a type added to taskProps does not compile
 * until it has wordings here.
 */
export const missions: Record<keyof typeof taskProps, string[]> = {
  topic: [
    'Hesab-faktura hazırlamaq',
    'Müqaviləni yoxlamaq',
    'Qiymət siyahısını yeniləmək',
    'Sənədləri arxivə vermək',
    'Anbar qalığını dəqiqləşdirmək',
    'Etiketin son variantını təsdiqləmək',
    'Endirim şərtlərini razılaşdırmaq',
    'Rekvizitləri yeniləmək',
  ],
  call: [
    'Sifarişi dəqiqləşdirmək',
    'Ödəniş barədə zəng etmək',
    'Çatdırılma vaxtını təsdiqləmək',
    'Nümunələr barədə fikrini soruşmaq',
    'Yeni çeşid barədə xəbər vermək',
    'Cavabsız zəngə geri zəng etmək',
    'Müqavilənin uzadılmasını təklif etmək',
    'Təşəkkür zəngi',
  ],
  meet: [
    'Ofisdə görüş',
    'Anbara baxış',
    'Yeni məhsulların təqdimatı',
    'Müqavilənin imzalanması',
    'Çay degustasiyası',
    'Rəflərin ölçüsünü götürmək',
    'Açılışa hazırlıq görüşü',
  ],
  email: [
    'Təklifi e-poçtla göndərmək',
    'Kataloqu göndərmək',
    'Çatdırılma qrafikini göndərmək',
    'Keyfiyyət sertifikatlarını göndərmək',
    'Müqavilə layihəsini göndərmək',
    'Hesab-fakturanın surətini göndərmək',
    'Bayram təbrikini göndərmək',
  ],
  urgent: [
    'Gecikən çatdırılmanı həll etmək',
    'Çatışmayan məhsulu əvəz etmək',
    'Səhv göndərilən qutuları geri götürmək',
    'Əzilmiş qablaşdırmanı dəyişmək',
    'Sifarişi bu gün anbardan çıxarmaq',
    'Soyuducu vitrinə usta göndərmək',
  ],
  lunch: [
    'Tərəfdaşla nahar',
    'Növbəti ilin planını naharda müzakirə etmək',
    'Anbara baxışdan sonra nahar',
    'Təşəkkür naharı',
    'Yeni çeşidi naharda dadızdırmaq',
    'Qiymətləri naharda razılaşdırmaq',
  ],
  other: [
    'Nümunələri aparmaq',
    'Bayram hədiyyəsini çatdırmaq',
    'Kataloqların çapını sifariş etmək',
    'Boş qabları geri gətirmək',
    'Vitrinin şəklini çəkmək',
    'Rəyini sayta yerləşdirmək',
    'Hədiyyə qutularını seçmək',
  ],
}

const details = [
  'Əvvəlcə zəng edib vaxtı dəqiqləşdirmək lazımdır.',
  'Lazım olan fayllar qeydlərdədir.',
  'Günortaya qədər bitirmək yaxşı olar.',
  'Qiymətləri əvvəlcədən menecerlə razılaşdırın.',
  'Nümunə dəstini götürməyi unutmayın.',
  'Bitəndən sonra nəticəni qeydlərə yazın.',
  'Son qiymət siyahısından istifadə edin.',
  'Ünvan dəyişib, yenisi qeydlərdədir.',
]

/** Done, overdue, for today and for the weeks to come. */
export function foundTasks(owners: Owners) {
  const chance = chanceOf('tasks')
  // Made once, outside the loop, so that each type remembers how far it has got in its own list.
  const nextMission = Object.fromEntries(taskTypes.map(type => [type, inTurn(missions[type])]))
  return numbered(240, index => {
    // With an owner, belongsTo holds a single field such as { contact_id: '…' }, ready to be
    // spread into the record. Without one it is empty, and the task stands on its own.
    const { owner, ...belongsTo } = chance.happens(88) ? someOwner(chance, owners) : { owner: undefined }
    const tasktype = chance.oneOf(taskTypes)
    // Nobody plans anything with a customer who is still to come.
    const known = owner?.createdAt ?? day(-90)
    // The first 24 tasks are due today. The others get a day from 75 back to 30 ahead, but not
    // before the first whole day after the owner was created. For an owner made 10 days ago at
    // 14:00 that is -9, so a draw of -40 becomes -9. Without an owner the limit lies about 90 days
    // back and never takes effect.
    const when = index < 24 ? 0 : Math.max(chance.between(-75, 30), daysUntil(known))
    // The earliest moment of creation: 14 days before the due day, or before today if the task is
    // due later, yet not before the owner existed. Due on day -20 it is day -34; due on day 10 it
    // is day -14.
    const planned = latest(known, day(Math.min(when, 0) - 14))
    const deadline = day(when, chance.between(9, 18), chance.oneOf([0, 15, 30, 45]))
    // Tasks due today get the lower chance, so that more of them are still open even late in the
    // day.
    const isDiligent = chance.happens(when === 0 ? 40 : 85)
    const author = chance.oneOf(sellers)
    // A deadline that is still ahead rules out done, whatever was drawn. A past one without
    // diligence leaves the task overdue.
    const done = isDiligent && deadline < new Date()
    // The end of the range for createdAt goes through latest again, because an owner made today at
    // 14:00 pushes planned past the start of today. Without that the range would end before it
    // begins.
    return saved(TaskRecord, {
      _id: `demoTask${index + 1}`,
      ...belongsTo,
      tasktype,
      mission: nextMission[tasktype]!(),
      deadline,
      task_time: chance.oneOf(['00:15', '00:30', '01:00', '01:00', '02:00']),
      description: chance.happens(30) ? chance.oneOf(details) : undefined,
      responsibleUser: chance.oneOf(sellers),
      done,
      finishedAt: done ? deadline : undefined,
      tagIds: someTags(chance),
      groupId: owner?.groupId,
      remindTime: chance.oneOf([null, 15, 30, 60] as const),
      author,
      createdAt: chance.moment(planned, latest(planned, day(Math.min(when, 0)))),
    })
  }).concat(dailyTasks())
}

/** The first whole day after that moment, counted from today. */
const daysUntil = (moment: Date) => Math.ceil((moment.getTime() - day(0).getTime()) / 86_400_000)

const latest = (one: Date, other: Date) => (one > other ? one : other)

/** Still to come today whatever the hour, and again on other days. */
const dailyTasks = () =>
  ['demo', 'manager', 'seller'].map(username =>
    saved(TaskRecord, {
      _id: `demoDailyTask${username}`,
      tasktype: 'topic',
      mission: 'Günün hesabatını yazmaq',
      deadline: day(0, 23, 45),
      task_time: '00:15',
      responsibleUser: `demoUser${username}`,
      author: 'demoUserdemo',
      recurring: true,
      recurDetails: { freq: 'week', time: '23:45', timezone: 'Asia/Baku', weekDays: [0, 1, 2, 3, 4, 5, 6] },
      createdAt: day(-60, 9),
    }),
  )

/**
 * Chooses the kind first and a record second, so the length of a list has no influence on how
 * often its kind comes up.
 */
function someOwner(chance: Chance, { contacts, companies, deals, projects }: Owners) {
  const [field, list] = chance.oneOf([
    ['contact_id', contacts],
    ['company_id', companies],
    ['lead_id', deals],
    ['project_id', projects],
  ] as const)
  const owner = chance.oneOf(list)
  // The computed key puts the id under the field that belongs to the chosen kind, such as lead_id
  // for a deal. The owner itself goes along for its group and date, and the caller separates the
  // two.
  return { owner, [field]: owner._id }
}
