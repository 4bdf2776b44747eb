// Everybody here is made up, and so is every number: 014 and what follows is given to nobody.

const women =
  'Aygün Aysel Aytac Afaq Çinarə Dilarə Elnarə Fidan Gülnar Günay Həcər İlahə Jalə Könül Ləman Lalə Məleykə Nərmin ' +
  'Nigar Nuranə Ofelya Pərvanə Rəna Röya Rübabə Sevda Səbinə Şəbnəm Şəhla Təranə Tünzalə Ülkər Vüsalə Xəyalə Zərifə Zümrüd'
/**
 * A piece followed by another has to end in a space, because the pieces are joined before they are
 * split: without it Müşfiq and Natiq would become one name.
 */
const men =
  'Anar Azər Bəhruz Cavid Ceyhun Elşən Emin Əkrəm Fərid Füzuli Görkəm Həmid İbrahim İlqar Kamran Mahir Məhəmməd Müşfiq ' +
  'Natiq Nicat Orxan Pərviz Rauf Rəşad Ruslan Rüfət Səbuhi Şahin Tərlan Toğrul Ülvi Üzeyir Vüqar Xəyal Yaşar Zaur'
/**
 * Names in -ov and -yev come first, as in Abbasov and Abbasova; those from Axundzadə on keep one
 * form for men and women.
 */
const surnames =
  'Abbasov Ağayev Babayev Bağırov Cəfərov Çələbiyev Əhmədov Əsgərov Göyüşov Hacıyev Hüseynov İbrahimov İsgəndərov ' +
  'Kərimov Qasımov Qurbanov Məlikov Mirzəyev Nəbiyev Novruzov Orucov Rəhimov Rüstəmov Səfərov Süleymanov Şirinov Tağıyev ' +
  'Üzeyirov Vəliyev Xəlilov Yusifov Zeynalov Axundzadə Dadaşzadə Göyçaylı Muradlı Ordubadlı Sadıqzadə Şıxlı Şirvanlı'

/**
 * Splits at every single space, so two spaces in a row would yield an empty name, and a name of
 * two words cannot be held in such a string.
 */
const listed = (names: string) => names.split(' ')

export const womenNames = listed(women)
export const menNames = listed(men)
/** A man's; a woman's ends in -ova or -yeva, and some are the same for both. */
export const familyNames = listed(surnames)

/** Each name with its spelling for e-mail addresses. */
export const russianNames = [
  ['Андрей Соколов', 'andrey.sokolov', 'male'],
  ['Ольга Кузнецова', 'olga.kuznetsova', 'female'],
  ['Наталья Мельникова', 'natalya.melnikova', 'female'],
  ['Сергей Воробьёв', 'sergey.vorobyov', 'male'],
  ['Елена Щербакова', 'elena.shcherbakova', 'female'],
  ['Дмитрий Орлов', 'dmitriy.orlov', 'male'],
  ['Марина Юдина', 'marina.yudina', 'female'],
  ['Пётр Жуков', 'pyotr.zhukov', 'male'],
] as const

/**
 * Written as an array because several posts have a space in them: listed would turn 'Baş mühasib'
 * into two posts.
 */
export const posts = [
  'Direktor',
  'Direktor müavini',
  'Satınalma meneceri',
  'Mühasib',
  'Baş mühasib',
  'Anbar müdiri',
  'Mağaza müdiri',
  'Aşpaz',
  'Marketinq meneceri',
  'Ofis meneceri',
  'Logistika mütəxəssisi',
  'Sahibkar',
]

/**
 * Goes through listed like the names, so each entry must stay a single word.
 */
export const companyWords = listed(
  'Söyüd Günəş Zirvə Şəfəq Ulduz Bolluq İpək Nərgiz Yelkən Mərcan Kəhrəba Bənövşə Dəniz İldırım Ümid Yasəmən Qızılgül ' +
    'Palıd Xəzri Gilavar Sərin Büllur Durna Ceyran Şölə Qaranquş Lalə Reyhan Sarmaşıq Göyərçin',
)

export const companyTrades = [
  'Qida',
  'Market',
  'Restoran',
  'Otel',
  'Kafe',
  'Şirniyyat',
  'Logistika',
  'Turizm',
  'Aqro',
  'Tikinti',
  'Mebel',
  'Tekstil',
  'Klinika',
  'Kollec',
  'Servis',
]
