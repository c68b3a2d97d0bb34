/** What a record screen asks of the upload manager, which registers itself when it is there. */
export interface RecordUploads {
  /** Settles once no file of this record is on its way any more, whatever became of it. */
  settled(ownerId: string): Promise<unknown>
}

export const uploads: RecordUploads = { settled: async () => {} }

export function registerUploads(own: RecordUploads): void {
  Object.assign(uploads, own)
}
