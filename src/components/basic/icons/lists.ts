/*
 * Turns compact text tables into icon entries, each a pair of style classes and a font character,
 * and finds an entry again by its classes. The tables are read once, when the module loads, and
 * then joined into one list that the lookup searches from the front. The icons of field types are
 * written out one by one instead, because each also carries its type. Names and characters may
 * repeat within a list and across lists, so neither is a unique key.
 */
import type { ComponentType } from '@/core/fields/types'

export interface IconEntry {
  /** The style classes that draw the icon. The server keeps this text. */
  name: string
  /** A character of the icon font. Where two icons share one, their classes tell them apart. */
  unicode: string
}

/**
 * Two types may share an icon, as MEMBER and USER_TARGET do, so look an entry up by its type to
 * tell them apart.
 */
export interface ComponentIconEntry extends IconEntry {
  type: ComponentType
}

/** Reads "class:code point" pairs. */
function icons(table: string): readonly IconEntry[] {
  // The tables begin and end with a line break. Without the trim, the split would yield an empty
  // first pair, which has no code point, and reading it would throw.
  return table.trim().split(/\s+/).map(icon)
}

/**
 * Reads one pair: "if-box:e60d" becomes the name "iconfont if-box" and the character U+E60D. The
 * code point is hexadecimal and stands without a prefix.
 */
function icon(pair: string): IconEntry {
  const [glyph, codePoint] = pair.split(':') as [string, string]
  // The prefix belongs to the stored name, so a lookup for "if-box" alone finds nothing. A pair
  // without a valid code point makes fromCodePoint throw a RangeError, and that already happens
  // while the module loads.
  return { name: `iconfont ${glyph}`, unicode: String.fromCodePoint(parseInt(codePoint, 16)) }
}

/** The icons that an application can have. */
export const appIconList = icons(`
  if-box:e60d if-custom-made:e611 if-home:e70b if-bell:e609 if-badge:e610 if-finance:e613
  if-task:e612 if-location:e60f if-trumpet:e614 if-menu:e60c
`)

/** The icons that a worksheet can have. */
export const worksheetIconList = icons(`
  if-tubiao2:e65d if-biaodan1:e800 if-jiangxu:e801 if-naozhong:e802 if-gongwenjia:e803
  if-qrcode:e804 if-jingyin:e805 if-chouti:e806 if-gongche:e807 if-qiche:e808 if-dianzhuangtu:e809
  if-diepian:e80a if-zhinanzhen:e80b if-yinliao:e80c if-tingzi:e80d if-kefu:e80e if-saomiaolian:e80f
  if-qurenguagou:e810 if-leixinpaixu:e811 if-wancheng:e812 if-gouwudai:e813 if-shujuan:e814
  if-wenjianqueren:e815 if-shengridangao:e816 if-gouwuche:e817 if-yanjiang:e818 if-touxiang:e819
  if-shebei:e81a if-xianshiqi:e81b if-huiyi:e81c if-wenhua:e81d if-tuandui:e779 if-zhusuan:e81e
  if-guagou:e81f if-quanbusuoxiao:e820 if-meiyuan:e821 if-gouwulan:e822 if-dushu:e823
  if-zhiwuhe:e824 if-biji:e825 if-tianjiagouwuche:e826 if-bodadianhua:e827 if-chelun:e828
  if-zhuji:e829 if-guangzhao:e82a if-jiating:e82b if-guansuo:e6f8 if-mofaban:e82c if-guozi:e82d
  if-beifen:e82e if-zhogndian:e82f if-chifan:e830 if-lanqiu:e831 if-shuben:e832 if-gongwenbao:e834
  if-luying:e835 if-gouwu:e836 if-tianjia:e660 if-yingxiang:e837 if-tanke:e838 if-dna:e839
  if-guoqi:e83a if-wangluotu:e83b if-shoubiao:e83c if-tongxunlu:e83d if-ma:e83e if-yingwen:e840
  if-daizi:e841 if-muyu:e842 if-shubenji:e732 if-gongsiguanliyuan:e843 if-xiangji:e732
  if-chongdianzhuang:e844 if-shixiang:e845 if-shangchuanchenggong:e846 if-yumi:e847 if-yaling:e848
  if-qingzhu:e849 if-hua:e84a if-daocha:e84b if-zhengjian:e84c if-liulanqi:e84d if-jiangpai:e84e
  if-beifenwenjian:e84f if-shangxiapu:e850 if-shuji:e851 if-shejian:e852 if-shexiangtou:e853
  if-beiwanglu:e854 if-wanchengshixiang:e855 if-fenzhi:e856 if-huangguan:e857 if-kaiguantou:e858
  if-liwu:e859 if-gongju:e85a if-gongren:e85b if-lengqi:e85c if-tuihui:e85d if-futou:e85e
  if-zhuyishixiang:e85f if-pijiu:e860 if-shouyinji:e861 if-hanbao:e862 if-huo:e863 if-gupiao:e864
  if-xiazai:e865 if-liaotian:e866 if-hezi:e867 if-yazi:e868 if-weijin:e869 if-shigongpai:e74b
  if-shigong:e74b if-naoling:e86a if-shengxu:e86b if-yingerche:e86c if-jinting:e86d
  if-xiangling:e86e if-jiangong:e86f if-bashi:e870 if-louche:e871 if-bingzhuangtu:e872
  if-shangchuanyun:e873 if-yuangui:e874 if-mokuai:e875 if-xinhan:e876 if-home1:e70b
  if-gongzuoshixiang:e877 if-shouji:e72e
`)

/** Icons of page controls. */
export const pageIconList = icons(`
  if-plus:e689 if-hanbaocaidan:e776 if-tianjia:e6f9 if-sousuo:e76b if-guanbi1:e76a
  if-xingbiao-2:e685 if-bianji:e636 if-xiangyou:e672 if-sanjiaoxing:e654 if-tongji1:e64c
  if-tuandui1:e779 if-yidu:e6bc if-language:e620 if-kaifa:e758 if-fuzhi1:e77f if-liucheng:e785
  if-gongzuoliu:e650 if-shezhi:e666 if-drag:e94f if-roles:e639 if-scancode:e687 if-zhankai:e69c
  if-yincangbeifen:e783 if-week:e6aa if-month:e6ab if-day:e6b0 if-xuqiu:e67c if-calendar:e62d
  if-plus:e76d if-prompt:e631
`)

/** The icon of each field type. Types without an entry have none. */
export const componentsIconList: readonly ComponentIconEntry[] = [
  { type: 'TEXT', ...icon('if-font:e60e') },
  { type: 'DIGIT', ...icon('if-shuzi:e6b4') },
  { type: 'SINGLE_SELECT', ...icon('if-danxuan:e692') },
  { type: 'MULTIPLE_SELECT', ...icon('if-duoxuan:e697') },
  { type: 'DATE', ...icon('if-riqi:e6ae') },
  { type: 'RATE', ...icon('if-xingbiao-1:e677') },
  { type: 'MEMBER', ...icon('if-yonghu:e67e') },
  { type: 'USER_TARGET', ...icon('if-yonghu:e67e') },
  { type: 'DEPARTMENT', ...icon('if-sitemap-solid:e761') },
  { type: 'IMAGE', ...icon('if-tupian:e6c0') },
  { type: 'FILE', ...icon('if-24gl-fileEmpty:eabf') },
  { type: 'SIGNATURE', ...icon('if-qianming:e6ac') },
  { type: 'SERIAL_NUMBER', ...icon('if-youxupailie:ec81') },
  { type: 'SUBFORM', ...icon('if-biaoge1:e68e') },
  { type: 'REFERENCE_RECORD', ...icon('if-database:e66d') },
  { type: 'REFERENCE_FIELD', ...icon('if-guanlianjilu:e69f') },
  { type: 'DIVIDER', ...icon('if-fengexian:e648') },
  { type: 'AREA', ...icon('if-map:e64f') },
  { type: 'MAIL', ...icon('if-youxiang:e6c8') },
  { type: 'TELEPHONE', ...icon('if-dianhua:e695') },
  { type: 'LOCATION', ...icon('if-dingwei:e696') },
  { type: 'FORMULA', ...icon('if-function:e833') },
  { type: 'SUMMARY', ...icon('if-sigma:e83f') },
  { type: 'DATETIME', ...icon('if-shijian:e658') },
  { type: 'ROLE', ...icon('if-yewujiaose:e63d') },
  { type: 'DATA_BARCODE', ...icon('if-qrCode:e626') },
]

/** Icons of custom actions. */
export const customActionIconList = icons(`
  if-qingchu-xiao:e647 if-duigou:e768 if-baocun:e68d if-fenxiang:e63a if-biaodanbianji:e637
  if-dayin:e638 if-shangchuan:e668 if-bianji:e636 if-fuzhi:e641 if-zhuanshen:e623 if-daochu:e63f
  if-tianjia-1:e660 if-bangzhu:e634 if-user:e619 if-dianhua:e695 if-dingwei:e696 if-fasong:e640
  if-guansuo:e6f8 if-a-icon20-fillbiaodanshijian:e62d if-a-qiehuanbeifen2:e621 if-shijian:e658
`)

/**
 * The order decides which entry wins when a name repeats with another character. "if-tianjia" is
 * e660 among the worksheet icons and e6f9 among the page icons; as the worksheet list comes first,
 * the lookup gives e660. Moving a list can therefore change what is found.
 */
const allIcons: readonly IconEntry[] = [
  ...appIconList,
  ...worksheetIconList,
  ...pageIconList,
  ...componentsIconList,
  ...customActionIconList,
]

/** The first icon of that name. The same name may stand in several lists. */
export function findIcon(name: string): IconEntry | undefined {
  // Only blanks at the ends are forgiven. Case and the single space between the two classes must
  // match exactly.
  const wanted = name.trim()
  // Within one list, too, the earlier entry wins: "if-plus" stands in the page icons as e689 and
  // again as e76d, and e689 is found. An unknown name gives undefined, so callers need a fallback.
  return allIcons.find((entry) => entry.name === wanted)
}
