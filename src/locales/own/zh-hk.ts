/*
 * Holds the traditional Chinese wording of the app's added texts, merged into the stored table
 * when this language is first loaded. The codes "zh-tw" and "zh-hant" lead here too, so it isn't
 * read in Hong Kong alone.
 */
import type { OwnTexts } from './en-us'

/**
 * Field names also end up in composed labels such as `e.auth.fill__phone`.
 */
const texts: OwnTexts = {
  'e.auth.fields.email': '郵箱',
  'e.auth.fields.phone': '手機號碼',
  'uniApp.worksheetForm.uploadFailed': '上傳失敗',
  'uniApp.worksheetForm.uploadFailedTip': '有文件上傳失敗，請重試或將其移除',
  'uniApp.worksheetForm.rowsGone': '您在「{field}」中修改的數據已被他人刪除，是否保存其餘內容？',
  'uniApp.worksheetForm.rowUnfinished': '請打開尚未填完的那一行並保存',
  'uniApp.scanner.title': '掃一掃',
  'uniApp.scanner.aim': '將相機對準條碼或 QR 碼',
  'uniApp.scanner.noCamera': '無法使用相機。請在設置中允許使用，或選擇條碼的圖片',
  'uniApp.scanner.noCode': '圖片中沒有可識別的條碼',
  'uniApp.recordChanged': '內容剛被他人修改，請再次查看後決定',
  'uniApp.chartWithheld': '或您的角色無權檢視圖表所需的部分內容',
  'uniApp.icon': '圖示',
  'uniApp.color': '顏色',
  'uniApp.richText.bold': '粗體',
  'uniApp.richText.italic': '斜體',
  'uniApp.richText.underline': '底線',
  'uniApp.richText.heading': '標題',
  'uniApp.richText.bulletList': '項目符號清單',
  'uniApp.richText.orderedList': '編號清單',
  'uniApp.richText.quote': '引用',
  'uniApp.richText.undo': '復原',
  'uniApp.richText.redo': '重做',
  'uniApp.signature.writeName': '用我的姓名簽名',
}

export default texts
