const colorForm = /^(?:#(?:[\da-f]{3,4}){1,2}|[a-z]+|(?:rgb|hsl)a?\([\d\s.,/%]+\))$/i

/** Whether a text from outside is a colour and nothing else: a ground can also be a picture from anywhere. */
export const isColor = (text: unknown): text is string => typeof text === 'string' && colorForm.test(text)
