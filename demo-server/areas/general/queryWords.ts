/*
 * Declares the query word that belongs to the Excel upload configurations.
 */
import { defineArea } from '../../areas.ts'

export default defineArea({
  queryWords: {
    'excel-upload-config': ['excelUploadConfigType'],
  },
})
