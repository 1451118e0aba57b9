/*
 * Builds the stocktaking worksheet with three finished counts. A count links to a product and also
 * carries that product's barcode, once as a referenced field and once as a printable label. Both
 * are filled through `barcodeOf`, so they follow the products' own numbering.
 */
import type { Dayjs } from 'dayjs'
import { parcelPictures } from './files.ts'
import { barcodeOf } from './products.ts'
import { rowIdOf, type DemoWorksheet } from './worksheet.ts'

/** Whoever counts the goods scans the product and its shelf, and then types no more than a number. */
export function stockCounts(today: Dayjs): DemoWorksheet {
  // The records come from the product numbers 3, 7 and 12. Product 7, at index 1, lies on shelf
  // `B2`, was counted yesterday and gives 20 + 7 = 27 pieces. `code` and `label` are stored as
  // values, so they must be derived from the same number as the link in `product`. The references
  // in the fields use full ids such as `stockCounts-product`, because just the keys of `fields`
  // are prefixed later.
  return {
    id: 'stockCounts',
    name: 'Stocktaking 盘点',
    icon: 'saomiaolian',
    section: 'orders-warehouse',
    fields: {
      shelf: {
        type: 'TEXT',
        name: 'Shelf',
        titleFlag: true,
        required: true,
        scanBeforeOpenFormFlag: true,
        extra: { allowScanningInputFlag: true },
      },
      product: {
        type: 'REFERENCE_RECORD',
        name: 'Product',
        referenceWorksheetId: 'products',
        referenceRecordType: 'SINGLE',
        referenceShowComponentIds: ['products-name', 'products-barcode'],
        allowScanningInputFlag: true,
        scanBeforeOpenFormFlag: true,
        scanInputComponentIds: ['products-barcode'],
        extra: { present: 'CARD' },
      },
      code: {
        type: 'REFERENCE_FIELD',
        name: 'Its barcode',
        referenceRecordId: 'stockCounts-product',
        referenceComponentId: 'products-barcode',
      },
      label: {
        type: 'DATA_BARCODE',
        name: 'Label',
        referenceComponentId: 'stockCounts-code',
        extra: { type: 'BARCODE' },
      },
      counted: { type: 'DIGIT', name: 'Counted', extra: { point: 0, suffix: 'pcs' } },
      day: { type: 'DATE', name: 'Day', extra: { dateFormatter: 'DAY' } },
      photos: { type: 'IMAGE', name: 'Photos' },
      list: { type: 'FILE', name: 'Count list', extra: { multiple: false } },
      record: {
        type: 'DATA_BARCODE',
        name: 'Code of this count',
        extra: { type: 'QR_CODE', dataSourceType: 'RECORD_LINK' },
      },
    },
    records: [3, 7, 12].map((product, index) => ({
      shelf: `B${index + 1}`,
      product: [rowIdOf('products', product)],
      code: barcodeOf(product),
      label: barcodeOf(product),
      counted: 20 + product,
      day: today.subtract(index, 'day').format('YYYY-MM-DD'),
      photos: [parcelPictures[index]],
    })),
  }
}
