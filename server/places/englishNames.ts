/*
 * Turns the Chinese name of a region into an English one. A name found in the fixed table is
 * answered at once. Otherwise the kind of region is cut from its end, then the peoples are cut
 * from what is left, and the remaining place is spelled in pinyin. The tables are maps that are
 * filled once, when the module loads, and their order decides which ending is tried first.
 */
import { pinyin } from 'pinyin-pro'

/** Names that aren't spelled as they are read in Chinese. */
const ownNames = readTable(`
内蒙古自治区 Inner Mongolia|广西壮族自治区 Guangxi|西藏自治区 Tibet|宁夏回族自治区 Ningxia|新疆维吾尔自治区 Xinjiang
陕西省 Shaanxi|香港特别行政区 Hong Kong|澳门特别行政区 Macao|台湾省 Taiwan
市辖区 Urban districts|县 Counties|省直辖县级行政区划 Administered by the province|自治区直辖县级行政区划 Administered by the region
呼和浩特市 Hohhot|鄂尔多斯市 Ordos|呼伦贝尔市 Hulunbuir|巴彦淖尔市 Bayannur|乌兰察布市 Ulanqab|锡林郭勒盟 Xilingol League
兴安盟 Hinggan League|阿拉善盟 Alxa League|哈尔滨市 Harbin|齐齐哈尔市 Qiqihar|大兴安岭地区 Daxing'anling Prefecture
拉萨市 Lhasa|日喀则市 Xigazê|昌都市 Qamdo|林芝市 Nyingchi|那曲市 Nagqu|阿里地区 Ngari Prefecture
乌鲁木齐市 Ürümqi|克拉玛依市 Karamay|吐鲁番市 Turpan|哈密市 Hami|喀什地区 Kashgar Prefecture|和田地区 Hotan Prefecture
阿克苏地区 Aksu Prefecture|塔城地区 Tacheng Prefecture|阿勒泰地区 Altay Prefecture
博尔塔拉蒙古自治州 Bortala Mongol Autonomous Prefecture|巴音郭楞蒙古自治州 Bayingolin Mongol Autonomous Prefecture
克孜勒苏柯尔克孜自治州 Kizilsu Kyrgyz Autonomous Prefecture|伊犁哈萨克自治州 Ili Kazakh Autonomous Prefecture|神农架林区 Shennongjia Forestry District
香港岛 Hong Kong Island|九龙 Kowloon|新界 New Territories|中西区 Central and Western|湾仔区 Wan Chai|油尖旺区 Yau Tsim Mong
深水埗区 Sham Shui Po|九龙城区 Kowloon City|黄大仙区 Wong Tai Sin|观塘区 Kwun Tong|葵青区 Kwai Tsing|荃湾区 Tsuen Wan
屯门区 Tuen Mun|元朗区 Yuen Long|大埔区 Tai Po|沙田区 Sha Tin|西贡区 Sai Kung|离岛区 Islands
澳门半岛 Macao Peninsula|澳门外岛 Taipa and Coloane|大堂区 Sé|望德堂区 São Lázaro|风顺堂区 São Lourenço
花地玛堂区 Nossa Senhora de Fátima|圣安多尼堂区 Santo António|嘉模堂区（氹仔） Taipa|圣方济各堂区（路环） Coloane
台北市 Taipei|新北市 New Taipei|桃园市 Taoyuan|台中市 Taichung|台南市 Tainan|高雄市 Kaohsiung|基隆市 Keelung|新竹市 Hsinchu City
嘉义市 Chiayi City|新竹县 Hsinchu County|苗栗县 Miaoli County|彰化县 Changhua County|南投县 Nantou County|云林县 Yunlin County
嘉义县 Chiayi County|屏东县 Pingtung County|宜兰县 Yilan County|花莲县 Hualien County|台东县 Taitung County|澎湖县 Penghu County
东区 East District|南区 South District|西区 West District|北区 North District|中区 Central District`)

/** The first ending that fits counts. */
const endings = readTable(`
自治州  Autonomous Prefecture|自治县  Autonomous County|自治旗  Autonomous Banner|地区  Prefecture|盟  League
新区  New Area|开发区  Development Zone|省 |市 |区  District|县  County|旗  Banner|镇  Town|乡  Township`)

/**
 * Matched at the end of a text, so 蒙古族 needs its own entry beside 蒙古.
 */
const peoples = readTable(`
蒙古族 Mongol|蒙古 Mongol|回族 Hui|藏族 Tibetan|维吾尔 Uyghur|哈萨克族 Kazakh|哈萨克 Kazakh|苗族 Miao|彝族 Yi|壮族 Zhuang|布依族 Buyei
朝鲜族 Korean|满族 Manchu|侗族 Dong|瑶族 Yao|白族 Bai|土家族 Tujia|哈尼族 Hani|傣族 Dai|黎族 Li|傈僳族 Lisu|佤族 Va|畲族 She
拉祜族 Lahu|水族 Sui|东乡族 Dongxiang|纳西族 Naxi|景颇族 Jingpo|柯尔克孜 Kyrgyz|土族 Tu|达斡尔族 Daur|仫佬族 Mulao|羌族 Qiang
布朗族 Blang|撒拉族 Salar|毛南族 Maonan|仡佬族 Gelao|普米族 Pumi|怒族 Nu|鄂温克族 Evenki|保安族 Bonan|裕固族 Yugur|独龙族 Derung
各族 Various Nationalities`)

function readTable(text: string) {
  // Only the first space divides an entry. The second space in "县  County" stays in the value as "
  // County", while "市 " gets an empty value. Thus 西安市 ends up without a kind and without a stray
  // space.
  const lines = text.trim().split(/[|\n]/)
  return new Map(lines.map((line) => [line.slice(0, line.indexOf(' ')), line.slice(line.indexOf(' ') + 1)]))
}

export function toEnglish(name: string): string {
  const own = ownNames.get(name)
  if (own) return own
  // A name that consists of nothing but the ending doesn't count as having it, as no place would
  // be left. When nothing fits, both parts are empty and the whole name is spelled.
  const [ending = '', kind = ''] = [...endings].find(([end]) => name.endsWith(end) && name !== end) ?? []
  // Counted from the front, because slice(0, -0) would cut everything when there is no ending.
  const [place, nations] = splitPeoples(name.slice(0, name.length - ending.length))
  return [spell(place), nations.join(' and ')].filter(Boolean).join(' ') + kind
}

/** "黔东南苗族侗族" names a place and who lives there. */
function splitPeoples(text: string): [place: string, peoples: string[]] {
  for (const [chinese, english] of peoples) {
    // A text that is just one people remains the place, so that the name doesn't lose it.
    if (!text.endsWith(chinese) || text === chinese) continue
    // Peoples come off from the back: 黔东南苗族侗族 loses 侗族, then 苗族. Adding each one after the inner
    // result restores their order, Miao and Dong.
    const [place, others] = splitPeoples(text.slice(0, -chinese.length))
    return [place, [...others, english]]
  }
  return [text, []]
}

/** "西安" is Xi'an. */
function spell(place: string): string {
  const syllables = pinyin(place, { toneType: 'none', type: 'array' })
  // The apostrophe keeps syllables apart: "xi" and "an" would otherwise read as the single
  // syllable "xian". The first syllable has nothing before it and gets none.
  const word = syllables.map((syllable, index) =>
    index && /^[aeo]/.test(syllable) ? `'${syllable}` : syllable,
  )
  return word.join('').replace(/^./, (letter) => letter.toUpperCase())
}
