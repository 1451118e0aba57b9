/*
 * Holds the Indonesian wording of the texts that the app adds to its stored tables. The language
 * module hands it on as `ownTexts`, and `completeMessages` enters each one by its dotted path,
 * only where the table has no text of its own.
 */
import type { OwnTexts } from './en-us'

/**
 * The type demands exactly the keys of the English file, so a key added there must be added here
 * before this compiles. `{field}` is filled by name and must keep its spelling.
 */
const texts: OwnTexts = {
  'e.auth.fields.email': 'Email',
  'e.auth.fields.phone': 'Nomor Telepon',
  'uniApp.worksheetForm.uploadFailed': 'Gagal diunggah',
  'uniApp.worksheetForm.uploadFailedTip': 'Ada berkas yang gagal diunggah. Coba lagi atau hapus',
  'uniApp.worksheetForm.rowsGone': 'Orang lain telah menghapus yang Anda ubah di “{field}”. Simpan sisanya?',
  'uniApp.worksheetForm.rowUnfinished': 'Buka baris yang belum selesai diisi, lalu simpan',
  'uniApp.scanner.title': 'Pindai',
  'uniApp.scanner.aim': 'Arahkan kamera ke kode',
  'uniApp.scanner.noCamera': 'Kamera tidak dapat digunakan. Izinkan di pengaturan, atau pilih gambar kodenya',
  'uniApp.scanner.noCode': 'Tidak ada kode yang terbaca di gambar ini',
  'uniApp.recordChanged': 'Isinya baru saja diubah orang lain. Periksa lagi sebelum memutuskan',
  'uniApp.chartWithheld': 'Atau peran Anda tidak menampilkan semua data yang diperlukannya',
  'uniApp.icon': 'Ikon',
  'uniApp.color': 'Warna',
  'uniApp.richText.bold': 'Tebal',
  'uniApp.richText.italic': 'Miring',
  'uniApp.richText.underline': 'Garis bawah',
  'uniApp.richText.heading': 'Judul',
  'uniApp.richText.bulletList': 'Daftar berpoin',
  'uniApp.richText.orderedList': 'Daftar bernomor',
  'uniApp.richText.quote': 'Kutipan',
  'uniApp.richText.undo': 'Urungkan',
  'uniApp.richText.redo': 'Ulangi',
  'uniApp.signature.writeName': 'Tanda tangani dengan nama saya',
}

export default texts
