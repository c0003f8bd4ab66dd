import { readFileSync } from 'node:fs';

export interface StoredFile {
  id: number;
  /** With its extension, by which the application tells what it is. */
  name: string;
  bytes: Uint8Array<ArrayBuffer>;
}

/** The files that people have attached to something. */
export class Files {
  private readonly files: StoredFile[] = [];

  add(name: string, bytes: Uint8Array): StoredFile {
    const file = { id: 4101 + this.files.length, name, bytes: new Uint8Array(bytes) };
    this.files.push(file);
    return file;
  }

  find(id: number) {
    return this.files.find((file) => file.id === id);
  }
}

/** A page with a few lines of text, as the smallest PDF that viewers take. */
export function plainPdf(lines: readonly string[]): Uint8Array {
  const text = lines.map((line) => `(${line.replace(/[()\\]/g, '\\$&')}) ' `).join('');
  return pdfWith(
    `BT /F1 14 Tf 20 TL 50 780 Td ${text}ET`,
    '/Font<</F1 5 0 R>>',
    '<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>',
  );
}

/** A letter on paper, as a scanner has put it into a PDF: one picture, in JPEG 2000. */
export function scannedPdf(): Uint8Array {
  const picture = readFileSync(new URL('scanned_letter.jp2', import.meta.url));
  const look = `/Width 496/Height 702/Filter/JPXDecode/Length ${picture.length}`;
  return pdfWith(
    'q 595 0 0 842 0 0 cm /Scan Do Q',
    '/XObject<</Scan 5 0 R>>',
    `<</Type/XObject/Subtype/Image${look}>>stream\n${picture.toString('latin1')}\nendstream`,
  );
}

function pdfWith(content: string, resources: string, fifthObject: string): Uint8Array {
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[3 0 R]/Count 1>>',
    `<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Contents 4 0 R/Resources<<${resources}>>>>`,
    `<</Length ${content.length}>>stream\n${content}\nendstream`,
    fifthObject,
  ];
  let pdf = '%PDF-1.4\n';
  const offsets = objects.map((object, index) => {
    const offset = pdf.length;
    pdf += `${index + 1} 0 obj${object}endobj\n`;
    return `${String(offset).padStart(10, '0')} 00000 n \n`;
  });
  const table = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${offsets.join('')}`;
  const trailer = `trailer<</Size ${objects.length + 1}/Root 1 0 R>>\nstartxref\n${pdf.length}\n%%EOF`;
  return Buffer.from(pdf + table + trailer, 'latin1');
}
