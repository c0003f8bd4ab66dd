import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname } from 'node:path';
import type { Plugin } from 'vite';

const require = createRequire(import.meta.url);
const library = require.resolve('pdfjs-dist/package.json');
const { version } = require(library);

/** For the pictures that scanners make: JPEG 2000, JBIG2 and fax. */
const decoders = ['openjpeg.wasm', 'jbig2.wasm'];

/** What the reader of PDF files asks for by its own names, in a folder of its version. */
export function pdfDecoders(): Plugin {
  const folder = `assets/pdf-${version}`;
  return {
    name: 'pdf-decoders',
    config: (_, { command }) => ({
      define: {
        'import.meta.env.PDF_DECODERS': JSON.stringify(
          command === 'build' ? `/${folder}/` : '/node_modules/pdfjs-dist/wasm/',
        ),
      },
    }),
    generateBundle() {
      for (const name of decoders) {
        const originalFileName = `${dirname(library)}/wasm/${name}`;
        const source = readFileSync(originalFileName);
        this.emitFile({ type: 'asset', fileName: `${folder}/${name}`, originalFileName, source });
      }
    },
  };
}
