/** Each pattern covers the whole text, except that of web addresses, which may stand anywhere in it. */
export const formats = {
  alpha: /^[a-z]+$/i,
  alphaNumeric: /^[a-z\d]+$/i,
  email: /^[\w-]+(?:\.[\w-]+)*(?:\+[\w.-]+)?@(?:[\w-]+\.)*\w[\w-]{0,66}\.[a-z]{2,63}(?:\.[a-z]{2})?$/i,
  url: /https?:\/\/(?:www\.)?(?:[-\w@:%.+~#=]{1,256}\.[a-z]{2,63}|localhost)\b[-\w@:%+.~#?&/=]*/i,
  uuid: /^[\da-f]{8}-[\da-f]{4}-[1-4][\da-f]{3}-[\da-f]{4}-[\da-f]{12}$/i,
  landline: /^\+?\d{3,11}-?\d{0,11}-?\d{0,11}$/,
  mainlandMobile: /^(?:\+86|0086)?1(?:3\d|4[5-9]|5[0-35-9]|6[56]|7[0-8]|8\d|9[189])\d{8}$/,
  ipv4: /^(?:25[0-5]|2[0-4]\d|1\d\d|[1-9]?\d)(?:\.(?:25[0-5]|2[0-4]\d|1\d\d|[1-9]?\d)){3}$/,
}

/** The numbers of identity documents, without their hyphens. */
export const documentFormats = {
  creditCard: /^\d{17}[\dX]$/,
  hkCreditCard: /^[A-Z]{1,2}\d{6,10}(?:[\dA-Z]|[(（][\dA-Z][)）])$/,
  passport: /^(?:[EKGDSPH]\d{8}|(?:E[A-F]|[DSP]E|KJ|MA|14|15)\d{7})$/i,
  hkPassport: /^(?:1[45]\d{7}|G\d{8}|P\d{7}|S\d{7,8}|D\d+)$/,
  hkMacaoPass: /^[HMC](?:\d{8}|\d{10})$/i,
  taiwanPass: /^(?:\d{8}|[a-z\d]{9,10}|\d{18})$/i,
}
