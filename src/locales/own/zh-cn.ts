/*
 * Holds the simplified Chinese wording of the app's added texts, merged into the stored table when
 * this language is first loaded. It is also what people see whose phone speaks a language that the
 * app doesn't, as long as they have chosen none.
 */
import type { OwnTexts } from './en-us'

/**
 * Dots in a key separate the levels of the table.
 */
const texts: OwnTexts = {
  'e.auth.fields.email': '邮箱',
  'e.auth.fields.phone': '手机号码',
  'uniApp.worksheetForm.uploadFailed': '上传失败',
  'uniApp.worksheetForm.uploadFailedTip': '有文件上传失败，请重试或将其移除',
  'uniApp.worksheetForm.rowsGone': '您在“{field}”中修改的数据已被他人删除，是否保存其余内容？',
  'uniApp.worksheetForm.rowUnfinished': '请打开尚未填完的那一行并保存',
  'uniApp.scanner.title': '扫一扫',
  'uniApp.scanner.aim': '将相机对准条码或二维码',
  'uniApp.scanner.noCamera': '无法使用相机。请在设置中允许使用，或选择条码的图片',
  'uniApp.scanner.noCode': '图片中没有可识别的条码',
  'uniApp.recordChanged': '内容刚被他人修改，请再次查看后决定',
  'uniApp.chartWithheld': '或您的角色无权查看图表所需的部分内容',
  'uniApp.icon': '图标',
  'uniApp.color': '颜色',
  'uniApp.richText.bold': '加粗',
  'uniApp.richText.italic': '斜体',
  'uniApp.richText.underline': '下划线',
  'uniApp.richText.heading': '标题',
  'uniApp.richText.bulletList': '项目符号列表',
  'uniApp.richText.orderedList': '编号列表',
  'uniApp.richText.quote': '引用',
  'uniApp.richText.undo': '撤销',
  'uniApp.richText.redo': '重做',
  'uniApp.signature.writeName': '用我的姓名签名',
}

export default texts
