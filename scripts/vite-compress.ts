import { readdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, gzip } from 'node:zlib'
import type { Plugin } from 'vite'

const compressible = /\.(html|m?js|css|json|svg|txt|wasm|webmanifest)$/
/** Below this the saving is smaller than the header that announces it. */
const minimumSize = 200

async function compress(file: string): Promise<void> {
  const content = await readFile(file)
  if (content.length < minimumSize) return
  await writeFile(`${file}.br`, await promisify(brotliCompress)(content))
  await writeFile(`${file}.gz`, await promisify(gzip)(content, { level: 9 }))
}

/** Writes a Brotli and a gzip file beside each text file of a build, for the server to send as they are. */
export function compressPlugin(): Plugin {
  return {
    name: 'tulan-compress',
    writeBundle: {
      order: 'post',
      sequential: true,
      async handler({ dir = '' }) {
        const names = await readdir(dir, { recursive: true })
        await Promise.all(
          names.filter((name) => compressible.test(name)).map((name) => compress(join(dir, name))),
        )
      },
    },
  }
}
