import { chosenOptions, optionsOf, readOtherText, type Component, type FieldValue } from '@/core/fields'

export interface Choice {
  key: string
  label: string
  color?: string
}

/** Some fields offer the options of another one. */
export function optionSource(field: Component): Component {
  return (field.extra?.type === 'STORAGE' && field.referenceComponent) || field
}

/** The chosen options in the order of the field's options. The "other" option is labelled with the user's own words. */
export function readChoices(field: Component, value: FieldValue): Choice[] {
  const source = optionSource(field)
  const other = optionsOf(source).find((option) => option.customOtherFlag)

  let words: string | undefined
  const keys = [value].flat().map((entry) => {
    const text = other && readOtherText(entry)
    if (text === undefined) return entry
    words = text
    return other!.key
  })

  return chosenOptions(source, keys).map((option) => ({
    key: option.key,
    label: (option === other && words) || option.value,
    color: source.extra?.colorful ? option.color : undefined,
  }))
}
