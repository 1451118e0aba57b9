/*
 * Holds the wording of refusals, by message name and then by language. Code that refuses passes
 * only the name to `Refusal`, which keeps it and looks the sentence up here in `body`, once the
 * language of the answer is given. The status is chosen by whoever throws: `unreadable` goes out
 * with 400, `tooMuch` with 413. `satisfies` makes the type check fail when an entry lacks one of
 * the languages, so a new message needs all its translations at once. Where a sentence contains
 * `{field}`, `body` puts the `fieldName` of the refusal there.
 */
import type { Language } from './language.ts'

/** What the server says when it refuses. */
export const texts = {
  signInFirst: {
    'en-US': 'Please sign in',
    id: 'Silakan masuk',
    'zh-HK': '請先登入',
    'zh-CN': '请先登录',
  },
  wrongPassword: {
    'en-US': 'The username or password is incorrect',
    id: 'Nama pengguna atau kata sandi salah',
    'zh-HK': '用戶名或密碼錯誤',
    'zh-CN': '用户名或密码错误',
  },
  wrongCode: {
    'en-US': 'The verification code is wrong or has expired',
    id: 'Kode verifikasi salah atau sudah kedaluwarsa',
    'zh-HK': '驗證碼錯誤或已過期',
    'zh-CN': '验证码错误或已过期',
  },
  tryLater: {
    'en-US': 'Too many tries. Please wait a while before the next one',
    id: 'Terlalu banyak percobaan. Harap tunggu sebentar sebelum mencoba lagi',
    'zh-HK': '嘗試次數過多，請稍後再試',
    'zh-CN': '尝试次数过多，请稍后再试',
  },
  captchaFailed: {
    'en-US': 'Please solve the captcha again',
    id: 'Harap selesaikan captcha lagi',
    'zh-HK': '請重新完成驗證',
    'zh-CN': '请重新完成验证',
  },
  invalidEmail: {
    'en-US': 'This is not an email address',
    id: 'Ini bukan alamat email',
    'zh-HK': '電郵地址不正確',
    'zh-CN': '邮箱地址不正确',
  },
  invalidPhone: {
    'en-US': 'This is not a phone number',
    id: 'Ini bukan nomor telepon',
    'zh-HK': '手機號碼不正確',
    'zh-CN': '手机号码不正确',
  },
  notAllowed: {
    'en-US': 'You are not allowed to do this',
    id: 'Anda tidak diizinkan melakukan ini',
    'zh-HK': '你沒有權限進行此操作',
    'zh-CN': '你没有权限进行此操作',
  },
  notFound: {
    'en-US': 'This no longer exists',
    id: 'Ini sudah tidak ada',
    'zh-HK': '內容已不存在',
    'zh-CN': '内容已不存在',
  },
  alreadyHandled: {
    'en-US': 'This task has already been dealt with',
    id: 'Tugas ini sudah ditangani',
    'zh-HK': '此待辦已處理',
    'zh-CN': '该待办已处理',
  },
  noRoute: {
    'en-US': 'Unknown address',
    id: 'Alamat tidak dikenal',
    'zh-HK': '未知的地址',
    'zh-CN': '未知的地址',
  },
  failed: {
    'en-US': 'Something went wrong, please try again',
    id: 'Terjadi kesalahan, silakan coba lagi',
    'zh-HK': '發生錯誤，請重試',
    'zh-CN': '发生错误，请重试',
  },
  fillIn: {
    'en-US': 'Please fill in the required fields',
    id: 'Harap isi kolom yang wajib diisi',
    'zh-HK': '請填寫必填欄位',
    'zh-CN': '请填写必填字段',
  },
  tooLong: {
    'en-US': 'This text is too long',
    id: 'Teks ini terlalu panjang',
    'zh-HK': '文字過長',
    'zh-CN': '文字过长',
  },
  invalidValue: {
    'en-US': 'This value is not valid',
    id: 'Nilai ini tidak valid',
    'zh-HK': '此值無效',
    'zh-CN': '此值无效',
  },
  noSuchAccount: {
    'en-US': 'There is no account with this address',
    id: 'Tidak ada akun dengan alamat ini',
    'zh-HK': '沒有使用此地址的帳號',
    'zh-CN': '没有使用此地址的账号',
  },
  emailTaken: {
    'en-US': 'This email is already registered',
    id: 'Email ini sudah terdaftar',
    'zh-HK': '此電郵已註冊',
    'zh-CN': '此邮箱已注册',
  },
  phoneTaken: {
    'en-US': 'This phone number is already registered',
    id: 'Nomor telepon ini sudah terdaftar',
    'zh-HK': '此手機號碼已註冊',
    'zh-CN': '此手机号码已注册',
  },
  recentlyCancelled: {
    'en-US': 'An account with this number was cancelled less than three months ago',
    id: 'Akun dengan nomor ini dibatalkan kurang dari tiga bulan yang lalu',
    'zh-HK': '使用此號碼的帳號在三個月內被註銷',
    'zh-CN': '使用此号码的账号在三个月内被注销',
  },
  weakPassword: {
    'en-US': 'Please use at least 8 characters with letters and digits',
    id: 'Gunakan minimal 8 karakter dengan huruf dan angka',
    'zh-HK': '請使用至少 8 位包含字母和數字的密碼',
    'zh-CN': '请使用至少 8 位包含字母和数字的密码',
  },
  passwordsDiffer: {
    'en-US': 'The two passwords differ',
    id: 'Kedua kata sandi berbeda',
    'zh-HK': '兩次輸入的密碼不一致',
    'zh-CN': '两次输入的密码不一致',
  },
  wrongOldPassword: {
    'en-US': 'The current password is incorrect',
    id: 'Kata sandi saat ini salah',
    'zh-HK': '目前密碼錯誤',
    'zh-CN': '当前密码错误',
  },
  stillOwner: {
    'en-US': 'Hand over your teams before you cancel your account',
    id: 'Serahkan tim Anda sebelum membatalkan akun',
    'zh-HK': '註銷帳號前請先轉讓你的團隊',
    'zh-CN': '注销账号前请先转让你的团队',
  },
  noSuchTeam: {
    'en-US': 'There is no team with this code',
    id: 'Tidak ada tim dengan kode ini',
    'zh-HK': '沒有使用此編碼的團隊',
    'zh-CN': '没有使用此编码的团队',
  },
  alreadyMember: {
    'en-US': 'You already belong to this team or have asked to join it',
    id: 'Anda sudah menjadi anggota tim ini atau sudah meminta bergabung',
    'zh-HK': '你已是此團隊成員或已申請加入',
    'zh-CN': '你已是该团队成员或已申请加入',
  },
  alreadyInvited: {
    'en-US': 'This person already belongs to the team or has been invited',
    id: 'Orang ini sudah menjadi anggota tim atau sudah diundang',
    'zh-HK': '此人已是團隊成員或已獲邀請',
    'zh-CN': '此人已是团队成员或已被邀请',
  },
  notInvited: {
    'en-US': 'This invitation is no longer valid',
    id: 'Undangan ini sudah tidak berlaku',
    'zh-HK': '此邀請已失效',
    'zh-CN': '此邀请已失效',
  },
  nameTaken: {
    'en-US': 'This name is already in use',
    id: 'Nama ini sudah digunakan',
    'zh-HK': '此名稱已被使用',
    'zh-CN': '此名称已被使用',
  },
  valueTaken: {
    'en-US': 'Another record already has this value',
    id: 'Data lain sudah memiliki nilai ini',
    'zh-HK': '已有其他記錄使用此值',
    'zh-CN': '已有其他记录使用此值',
  },
  unreadable: {
    'en-US': 'The server could not read this request',
    id: 'Server tidak dapat membaca permintaan ini',
    'zh-HK': '伺服器無法讀取此請求',
    'zh-CN': '服务器无法读取此请求',
  },
  tooMuch: {
    'en-US': 'This is too much to be saved at once',
    id: 'Ini terlalu banyak untuk disimpan sekaligus',
    'zh-HK': '內容過多，無法一次儲存',
    'zh-CN': '内容过多，无法一次保存',
  },
  fileTooLarge: {
    'en-US': 'This file is too large',
    id: 'Berkas ini terlalu besar',
    'zh-HK': '檔案過大',
    'zh-CN': '文件过大',
  },
} satisfies Record<string, Record<Language, string>>

/**
 * The union of the keys above, taken from the object itself so that there is no second list to
 * keep in step. It stays this exact because `satisfies` checks `texts` without widening it;
 * annotated as a `Record<string, …>`, its keys would be plain `string` and a misspelt name would
 * pass. `Refusal` accepts only these names, so renaming or removing an entry shows up in the type
 * check wherever it is thrown, as with `new Refusal(400, 'fillIn')` in `Fields`. The name is also
 * the `message` of the thrown error, so it is the key, not a translated sentence, that a log of
 * the error would show.
 */
export type TextName = keyof typeof texts
