interface Detector {
  detect(image: ImageBitmapSource): Promise<{ rawValue: string }[]>
}

interface WindowWithDetector {
  BarcodeDetector?: {
    new (options: { formats: string[] }): Detector
    getSupportedFormats(): Promise<readonly string[]>
  }
}

/** The browser's own reader; one is loaded where it has none for QR codes. */
export async function qrDetector(): Promise<Detector> {
  const { BarcodeDetector: Own } = window as WindowWithDetector
  const formats = await Own?.getSupportedFormats()
  if (Own && formats?.includes('qr_code')) return new Own({ formats: ['qr_code'] })
  const { BarcodeDetector } = await import('qr/decode.js')
  return new BarcodeDetector({ formats: ['qr_code'] })
}
