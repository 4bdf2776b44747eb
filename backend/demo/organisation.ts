/*
 * Turns three tables of tuples into the demo company's legal entities, branches and suppliers,
 * once, when the module is loaded. Every row passes through saved with its record type, and shared
 * helpers add bank details, the responsible user and the day of creation. A branch names its legal
 * entity and its stores by _id only, so nothing here notices a name that doesn't exist. The
 * position of a row also counts, because phone numbers, codes and days are calculated from it.
 */
import { BranchRecord, LegalEntityRecord, SupplierRecord } from 'model/organisation/organisation'
import { chanceOf, day, saved } from './chance'

const chance = chanceOf('organisation')
/**
 * Joined as text, not added up as a number: leading zeros stay, and twenty digits would be more
 * than a number holds exactly.
 */
const digits = (count: number) => Array.from({ length: count }, () => chance.between(0, 9)).join('')

/**
 * A function, so that each record draws its own bank name and account. The account has 28
 * characters: AZ, 2 digits, KHZR and 20 digits. The other values are the same for every record.
 */
const bank = () => ({
  name: chance.oneOf(['Xəzər Bank', 'Şirvan Bank', 'Alov Bank']),
  voen: '1400140011',
  settleAccount: `AZ${digits(2)}KHZR${digits(20)}`,
  bankcode: '505141',
  swift: 'KHZRAZ22',
})

/**
 * The argument is an offset in days, negative for the past. Entities stand at -390, branches at
 * -380 to -369 and suppliers at -360 to -110, so an entity is there before the branch that names
 * it.
 */
const ofPlace = (created: number) => ({ responsibleUser: 'demoUsermanager', createdAt: day(created, 10) })

/**
 * All columns are strings, so the compiler doesn't notice two that are swapped.
 */
type Entity = [_id: string, companyName: string, director: string, legalType: string, taxType: string]
/**
 * The first column is what the branches below refer to; rename an _id in both tables.
 */
const entities: Entity[] = [
  ['tradeEntity', 'Xəzər Ticarət MMC', 'Aytən Nağıyeva', 'limited', 'vatPayer'],
  ['retailEntity', 'Xəzər Pərakəndə MMC', 'Kənan Rüstəmov', 'limited', 'vatPayer'],
  ['logisticsEntity', 'Xəzər Logistika MMC', 'Orxan Səfərli', 'limited', 'vatPayer'],
  ['importEntity', 'Xəzər İdxal MMC', 'Aytən Nağıyeva', 'limited', 'vatPayer'],
  ['packingEntity', 'Bakı Qablaşdırma MMC', 'Nigar Həsənli', 'limited', 'simplified'],
  ['ganjaEntity', 'Gəncə Ticarət Evi MMC', 'Samir Abbasov', 'limited', 'vatPayer'],
  ['shakiEntity', 'Şəki Şirniyyat Evi MMC', 'Türkan Mirzəyeva', 'limited', 'simplified'],
  ['teaEntity', 'Çay Evi ASC', 'Rauf Zeynallı', 'openStock', 'profitTax'],
  ['holdingEntity', 'Xəzər Holdinq QSC', 'Aytən Nağıyeva', 'closedStock', 'profitTax'],
  ['equipmentEntity', 'Mətbəx Avadanlığı Servis MMC', 'Fərid Kazımov', 'limited', 'vatPayer'],
  ['farmEntity', 'Lənkəran Bağları Kooperativi', 'Vüqar Talışlı', 'cooperative', 'simplified'],
  ['traderEntity', 'Nağıyeva Aytən Rəşid qızı', 'Aytən Nağıyeva', 'soleTrader', 'incomeTax'],
]
export const legalEntities = entities.map(([_id, companyName, director, legalType, taxType]) =>
  saved(LegalEntityRecord, {
    _id,
    companyName,
    director,
    legalType,
    taxType,
    bankRequisite: bank(),
    ...ofPlace(-390),
  }),
)

/**
 * legalEntity holds the _id of a row of entities, and person becomes the name of the contact
 * person.
 */
type Branch = [_id: string, name: string, code: string, address: string, legalEntity: string, person: string]
/**
 * Add new rows at the end: one put in between moves the phone numbers and creation days of all
 * rows after it.
 */
const places: Branch[] = [
  ['bakuBranch', 'Bakı ofisi', 'BAK', 'Bakı, Binəqədi şossesi 41', 'tradeEntity', 'Tərlan Muradlı'],
  ['ganjaBranch', 'Gəncə filialı', 'GNC', 'Gəncə, Sənaye küçəsi 5', 'ganjaEntity', 'Samir Abbasov'],
  ['sumgayitBranch', 'Sumqayıt filialı', 'SUM', 'Sumqayıt, Sülh küçəsi 18', 'retailEntity', 'Elnur Qasımlı'],
  ['shakiBranch', 'Şəki filialı', 'ŞƏK', 'Şəki, İpək Yolu küçəsi 21', 'shakiEntity', 'Türkan Mirzəyeva'],
  ['lankaranBranch', 'Lənkəran filialı', 'LƏN', 'Lənkəran, Xəzər küçəsi 3', 'farmEntity', 'Vüqar Talışlı'],
  ['gubaBranch', 'Quba filialı', 'QUB', 'Quba, Alma küçəsi 7', 'retailEntity', 'Ləman Cavadova'],
  ['mingachevirBranch', 'Mingəçevir filialı', 'MİN', 'Mingəçevir, Kür küçəsi 12', 'retailEntity', 'Anar Vəliyev'],
  ['zagatalaBranch', 'Zaqatala filialı', 'ZAQ', 'Zaqatala, Fındıq küçəsi 2', 'retailEntity', 'Könül Daşdəmirova'],
  ['nakhchivanBranch', 'Naxçıvan filialı', 'NAX', 'Naxçıvan, Əlincə küçəsi 9', 'retailEntity', 'İlqar Babayev'],
  ['harbourBranch', 'Liman ofisi', 'LİM', 'Bakı, Ələt, Liman yolu 1', 'logisticsEntity', 'Orxan Səfərli'],
  ['showroomBranch', 'Dənizkənarı salon', 'SAL', 'Bakı, Dənizkənarı bulvar 15', 'retailEntity', 'Nigar Həsənli'],
  ['closedBranch', 'Şirvan filialı', 'ŞİR', 'Şirvan, Bulaq küçəsi 4', 'retailEntity', 'Zaur Hümbətov'],
]
/**
 * The keys are branch _ids and the values are _ids of the stores in products.ts. They are written
 * out because products.ts already imports the suppliers from here, and importing its stores would
 * close a circle. A branch that isn't listed gets undefined for its stores.
 */
const storesOf: Record<string, string[]> = {
  bakuBranch: ['centralStore', 'oldStore'],
  ganjaBranch: ['ganjaStore'],
}
/**
 * The index gives both phone endings, 40 for the first branch and 51 for the twelfth. Only
 * closedBranch is inactive, and that is decided by its _id, so renaming it would make it active.
 */
export const branches = places.map(([_id, name, code, address, legalEntity, person], index) =>
  saved(BranchRecord, {
    _id,
    name,
    code,
    address,
    phone: `012 014 00 ${40 + index}`,
    contactPerson: { name: person, phone: `050 014 01 ${40 + index}` },
    settings: { legalEntity, stores: storesOf[_id], active: _id !== 'closedBranch' },
    ...ofPlace(-380 + index),
  }),
)

/**
 * isTrader is either true or left out; a row without it becomes a legal person.
 */
type Supplier = [_id: string, name: string, site: string, town: string, person: string, isTrader?: true]
/**
 * The order matters outside this table too: products.ts gives product number index the supplier at
 * index % suppliers.length, so a moved or added row changes who supplies what.
 */
const sources: Supplier[] = [
  ['teaSupplier', 'Lənkəran Çay Tədarük', 'lenkeran-cay', 'Lənkəran', 'Vüqar Talışlı'],
  ['nutSupplier', 'Zaqatala Fındıq MMC', 'zaqatala-findiq', 'Zaqatala', 'Könül Daşdəmirova'],
  ['machineSupplier', 'Anadolu Mətbəx Avadanlığı', 'anadolu-metbex', 'İstanbul', 'Emre Aksoy'],
  ['coffeeSupplier', 'Qəhvə İdxal MMC', 'qehve-idxal', 'Bakı', 'Rüfət Əsgərov'],
  ['sugarSupplier', 'İmişli Qənd Evi', 'imisli-qend', 'İmişli', 'Sahib Nuriyev'],
  ['honeySupplier', 'Qəbələ Bal Təsərrüfatı', 'qebele-bal', 'Qəbələ', 'Əsmər Qurbanova', true],
  ['jamSupplier', 'Quba Mürəbbə Evi', 'quba-murebbe', 'Quba', 'Ləman Cavadova'],
  ['saffronSupplier', 'Abşeron Zəfəran', 'abseron-zeferan', 'Bakı', 'Hikmət Bağırov', true],
  ['glassSupplier', 'Armudu Şüşə Zavodu', 'armudu-suse', 'Gəncə', 'Natiq Şükürov'],
  ['potterySupplier', 'Lahıc Saxsı Emalatxanası', 'lahic-saxsi', 'İsmayıllı', 'Ramin Ağayev', true],
  ['copperSupplier', 'Mis Qab Ustaları', 'mis-qab', 'İsmayıllı', 'Kərim Misgərli', true],
  ['boxSupplier', 'Bakı Karton', 'baki-karton', 'Bakı', 'Sevda Rzayeva'],
  ['labelSupplier', 'Rəngli Etiket MMC', 'rengli-etiket', 'Bakı', 'Toğrul İbadov'],
  ['fruitSupplier', 'Ordubad Quru Meyvə', 'ordubad-meyve', 'Ordubad', 'Yeganə Seyidova'],
  ['pomegranateSupplier', 'Göyçay Nar Bağları', 'goycay-nar', 'Göyçay', 'Elşən Musayev'],
  ['spiceSupplier', 'Şərq Ədviyyatı', 'serq-edviyyati', 'Bakı', 'Pərvin Salmanova'],
  ['oliveSupplier', 'Xəzəryanı Zeytun', 'xezeryani-zeytun', 'Bakı', 'Cavid Tağıyev'],
  ['milkSupplier', 'Muğan Süd Məhsulları', 'mugan-sud', 'Biləsuvar', 'Rəşad Əlizadə'],
  ['chocolateSupplier', 'Kəpəz Şokolad', 'kepez-sokolad', 'Gəncə', 'Aygün Novruzova'],
  ['bakerySupplier', 'Şəki Halvaçıları', 'seki-halva', 'Şəki', 'Türkan Mirzəyeva', true],
  ['furnitureSupplier', 'Kafe Mebeli MMC', 'kafe-mebeli', 'Sumqayıt', 'Elnur Qasımlı'],
  ['textileSupplier', 'Nuxa Toxuculuq', 'nuxa-toxuculuq', 'Şəki', 'Günay Əfəndiyeva'],
  ['transportSupplier', 'Kür Daşıma Xidməti', 'kur-dasima', 'Mingəçevir', 'Anar Vəliyev'],
  ['cleaningSupplier', 'Təmiz Anbar MMC', 'temiz-anbar', 'Bakı', 'Sevil Hacızadə'],
  ['georgianSupplier', 'Tbilisi Tea House', 'tbilisi-tea', 'Tbilisi', 'Nino Beridze'],
  ['waterSupplier', 'Bulaq Su MMC', 'bulaq-su', 'Şirvan', 'Zaur Hümbətov'],
]
/**
 * The first supplier gets code TR-07 and a phone ending in 10, the last of the 26 gets TR-32 and
 * 35. Creation days lie ten apart, so a 37th row would reach today and later ones the future. A
 * trader has neither a name in legalRequisite nor bank details, and therefore takes no draws from
 * chance.
 */
export const suppliers = sources.map(([_id, name, site, town, person, isTrader], index) =>
  saved(SupplierRecord, {
    _id,
    name,
    code: `TR-${String(index + 7).padStart(2, '0')}`,
    phone: `012 014 62 ${10 + index}`,
    email: `satis@${site}.example`,
    address: `${town}, Sənaye küçəsi ${index + 2}`,
    contactPerson: { name: person, phone: `050 014 62 ${10 + index}` },
    legalRequisite: isTrader ? { type: 'soleTrader' } : { name, type: 'legalPerson' },
    bankRequisite: isTrader ? {} : bank(),
    ...ofPlace(-360 + index * 10),
  }),
)
