import { makeMessage } from '../../validation/messages.ts'
import { hasValue } from '../emptiness.ts'
import { ComponentModel, type FieldState } from './model.ts'
import { htmlToText } from '../richText.ts'
import type { ComponentType, FieldValue } from '../types.ts'

/** A field that starts with a fixed text, unless its default names other fields and has to be calculated. */
export class WrittenComponentModel<Type extends ComponentType = ComponentType> extends ComponentModel<Type> {
  override get defaultFormValue(): FieldValue {
    const { custom, extra } = this.defaultValue
    return (!extra && custom) || super.defaultFormValue
  }
}

export class TextComponentModel extends WrittenComponentModel<'TEXT'> {
  /** The field's own pattern goes first: its designer wrote the message. */
  protected override check(value: FieldValue, rules: string[]) {
    const broken = hasValue(value) && findBrokenPattern(String(value), this.extra.regex)
    if (!broken) return super.check(value, rules)
    return broken.errorInfo || makeMessage(this.name, 'regex', [], this.context.locale)
  }

  protected override rules(state: FieldState) {
    const { minWord, maxWord } = this.extra
    return [
      ...super.rules(state),
      ...(isLength(minWord) ? [`min:${minWord}`] : []),
      ...(isLength(maxWord) ? [`max:${maxWord}`] : []),
    ]
  }
}

/** Only a length given as text is one. */
function isLength(setting: unknown) {
  return typeof setting === 'string' && setting.trim() !== '' && Number.isFinite(Number(setting))
}

/** The `regex` setting is the JSON text of a pattern and its message. One that can't be read forbids nothing. */
function findBrokenPattern(text: string, setting: unknown): { errorInfo?: string } | undefined {
  if (typeof setting !== 'string' || !setting) return undefined
  try {
    const pattern = JSON.parse(setting)
    return new RegExp(pattern.regex).test(text) ? undefined : pattern
  } catch {
    return undefined
  }
}

export class MailComponentModel extends WrittenComponentModel<'MAIL'> {
  protected override rules(state: FieldState) {
    return [...super.rules(state), 'email']
  }
}

const documentRules: Record<string, string> = {
  PASSPORT: 'passport',
  HK_PASSPORT: 'hkPassport',
  HK_IDENTITY_CARD: 'hkCreditCard',
  HK_MACAO_PASS: 'hkMacaoPass',
  TAIWAN_PASS: 'taiwanPass',
}

export class CertificateComponentModel extends ComponentModel<'CERTIFICATE'> {
  override get defaultFormValue(): FieldValue {
    const { type, value, custom } = this.defaultValue
    return (type === 'STATIC' ? value?.[0]?.text : custom) || super.defaultFormValue
  }

  protected override rules(state: FieldState) {
    return [...super.rules(state), documentRules[this.extra.certificateType ?? ''] ?? 'creditCard']
  }
}

export class RichTextComponentModel extends ComponentModel<'RICH_TEXT'> {
  override formatString(value: FieldValue) {
    return htmlToText(String(value ?? ''))
  }
}
