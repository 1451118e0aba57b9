/*
 * Invents the large staff of the demo company and the departments they work in. `listColleagues`
 * draws a department, a name and a few traits for each person from one seeded generator, with the
 * name lists as its material. The draws depend on the length and order of these lists, so editing
 * one can change many people at once.
 */
import { createRandom, type Random } from './applications/random.ts'

/** How many people work at Harbour Trading besides those that one can sign in as. */
const size = 420

export interface Colleague {
  id: string
  nickname: string
  hasLongHair: boolean
  /**
   * One department, or two for a member of the works council who works elsewhere.
   */
  departmentIds: string[]
}

interface DemoDepartment {
  id: string
  name: string
  /**
   * Absent for a department at the top. `sales-team`, `warehouse-team` and `office-team` are
   * parents that aren't entries of the list below.
   */
  parentId?: string
}

export const moreDepartments: DemoDepartment[] = [
  { id: 'retail-team', name: 'Retail', parentId: 'sales-team' },
  { id: 'south-china-team', name: '华南销售部', parentId: 'sales-team' },
  { id: 'guangzhou-team', name: '广州办事处', parentId: 'south-china-team' },
  { id: 'shenzhen-team', name: '深圳办事处', parentId: 'south-china-team' },
  { id: 'receiving-team', name: '收货组', parentId: 'warehouse-team' },
  { id: 'shipping-team', name: '發貨組', parentId: 'warehouse-team' },
  { id: 'marketing-team', name: 'Pemasaran', parentId: 'office-team' },
  { id: 'accounting-team', name: 'Keuangan', parentId: 'office-team' },
  { id: 'cikarang-team', name: 'Gudang Cikarang', parentId: 'office-team' },
  { id: 'finance-team', name: 'Finance' },
  { id: 'payroll-team', name: 'Payroll', parentId: 'finance-team' },
  { id: 'logistics-team', name: 'Logistics' },
  { id: 'sea-team', name: 'Sea freight', parentId: 'logistics-team' },
  { id: 'air-team', name: 'Air freight', parentId: 'logistics-team' },
  { id: 'customs-team', name: 'Customs and trade documents', parentId: 'logistics-team' },
  { id: 'product-team', name: '产品与研发中心' },
  { id: 'quality-team', name: '质量检测组', parentId: 'product-team' },
  { id: 'service-team', name: 'Customer service' },
  { id: 'works-council', name: 'Works council' },
]

/**
 * Splits at every single space, so a name can't contain one, and a doubled space would yield an
 * empty name.
 */
const split = (names: string) => names.split(' ')

const english = {
  first: split(
    'Adam Alice Amelia Ben Chloe Daniel Edward Ella Emma Ethan Fiona George Hannah Henry Ian Isla Jack Jessica Kate Leo Lily Lucas Mia Nathan Olivia Oscar Paul Quentin Rachel Ruby Samuel Sophie Thomas Ursula Victor Violet William Zoe',
  ),
  last: split(
    'Adams Baker Carter Davies Evans Foster Green Harris Hughes Jones King Lewis Martin Moore Nelson Owen Parker Reed Scott Turner Walker Wright Young',
  ),
}
const indonesian = {
  first: split(
    'Agus Andi Ayu Bayu Citra Dewi Dian Eko Fajar Fitri Gita Hadi Indah Intan Joko Kartika Lestari Made Nur Putri Rina Rizky Sari Siti Teguh Tri Umar Utami Vina Wahyu Wayan Yanti Yusuf',
  ),
  last: split(
    'Wijaya Susanto Pratama Hidayat Saputra Nugroho Setiawan Kurniawan Siregar Simanjuntak Lubis Halim Gunawan Permata Maharani Anggraini',
  ),
}
/**
 * Family names may have two characters, like 欧阳, which is why the lists are split at spaces and
 * not by character.
 */
const mainland = {
  last: split('王 李 张 刘 陈 杨 赵 黄 周 吴 徐 孙 胡 朱 高 林 何 郭 马 罗 梁 宋 郑 谢 韩 唐 冯 曾 单 欧阳'),
  first: split(
    '伟 芳 娜 秀英 敏 静 丽 强 磊 洋 艳 勇 军 杰 娟 涛 明 超 秀兰 霞 平 刚 桂英 建华 子涵 雨桐 浩然 梓萱 一诺 宇轩',
  ),
}
const hongKong = {
  last: split('陳 黃 梁 張 劉 葉 鄭 謝 郭 蔡 鄧 馮 蘇 盧 蕭 歐陽'),
  first: split('家輝 詠詩 志明 淑儀 俊傑 嘉欣 偉文 美玲 子健 慧珊 國強 曉彤 文傑 佩珊 浩賢 穎怡'),
}

/**
 * Picking one of these first gives the four kinds of names equal odds, however long their lists
 * are. Chinese names put the family name first, without a space.
 */
const nameOf = [
  ({ pick }: Random) => pick(mainland.last) + pick(mainland.first),
  ({ pick }: Random) => pick(hongKong.last) + pick(hongKong.first),
  ({ pick }: Random) => `${pick(english.first)} ${pick(english.last)}`,
  ({ pick }: Random) => `${pick(indonesian.first)} ${pick(indonesian.last)}`,
]

/** Names as they turn up sooner or later. */
const unusual = [
  '🚚 Night shift',
  '3号叉车',
  'R. A. Kusumawardhani Retnowati Sastrodiningrat van der Heijden-Tjokroaminoto',
]

/** They are the same people at each start. */
export function listColleagues(): Colleague[] {
  const random = createRandom(7)
  return Array.from({ length: size }, (_, index) => {
    // All nineteen departments are equally likely, parents as well as their teams.
    const home = random.pick(moreDepartments).id
    // The first three people take the unusual names, and `??` then skips the draws for a name.
    // About 6 in 100 also join the works council. The `Set` keeps its id from appearing twice when
    // it is already the home department.
    return {
      id: `colleague-${index + 1}`,
      nickname: unusual[index] ?? random.pick(nameOf)(random),
      hasLongHair: random.chance(0.5),
      departmentIds: random.chance(0.06) ? [...new Set([home, 'works-council'])] : [home],
    }
  })
}
