type Point = readonly [x: number, y: number];
/** Red, green and blue, each from 0 to 255. */
export type Ink = readonly [number, number, number];

const numbers = (...values: number[]) => values.map((value) => Number(value.toFixed(3))).join(' ');

/** One page. Lengths are in points of 1/72 inch, from the lower left corner. */
export class PdfPage {
  private readonly commands: string[] = [];

  setPen([red, green, blue]: Ink, width: number) {
    this.commands.push(`${numbers(red / 255, green / 255, blue / 255)} RG ${numbers(width)} w`);
  }

  /** A line from point to point. */
  drawLine([start, ...others]: readonly Point[]) {
    const path = [`${numbers(...start)} m`, ...others.map((point) => `${numbers(...point)} l`), 'S'];
    this.commands.push(path.join('\n'));
  }

  /** In black. Letters beyond ASCII are not possible. */
  drawText(text: string, [x, y]: Point, size: number) {
    const escaped = text.replace(/[\\()]/g, '\\$&');
    this.commands.push(`BT /F1 ${size} Tf ${numbers(x, y)} Td (${escaped}) Tj ET`);
  }

  get content() {
    return this.commands.join('\n');
  }
}

/** As PDF files hold their pages: the zlib format. */
async function compress(text: string) {
  const stream = new Blob([text]).stream().pipeThrough(new CompressionStream('deflate'));
  return new Uint8Array(await new Response(stream).arrayBuffer());
}

/** A PDF file of straight lines and short texts in Helvetica, which every reader has. */
export class PdfDocument {
  private readonly pages: PdfPage[] = [];

  constructor(
    private readonly width: number,
    private readonly height: number,
  ) {}

  addPage(): PdfPage {
    const page = new PdfPage();
    this.pages.push(page);
    return page;
  }

  async toFile(name: string): Promise<File> {
    const encoder = new TextEncoder();
    const parts: Uint8Array<ArrayBuffer>[] = [];
    const offsets: number[] = [];
    let length = 0;
    const write = (part: string | Uint8Array<ArrayBuffer>) => {
      const bytes = typeof part === 'string' ? encoder.encode(part) : part;
      parts.push(bytes);
      length += bytes.length;
    };
    const writeObject = (dictionary: string, stream?: Uint8Array<ArrayBuffer>) => {
      offsets.push(length);
      write(`${offsets.length} 0 obj\n<< ${dictionary} >>\n`);
      if (stream) [`stream\n`, stream, `\nendstream\n`].forEach(write);
      write('endobj\n');
    };

    // The catalogue, the list of pages and the font are the first three objects; each page has two more.
    const numberOf = (page: number) => 4 + 2 * page;
    const kids = this.pages.map((_, page) => `${numberOf(page)} 0 R`).join(' ');
    write('%PDF-1.4\n');
    writeObject('/Type /Catalog /Pages 2 0 R');
    writeObject(`/Type /Pages /Kids [${kids}] /Count ${this.pages.length}`);
    writeObject('/Type /Font /Subtype /Type1 /BaseFont /Helvetica');
    for (const [index, page] of this.pages.entries()) {
      writeObject(
        `/Type /Page /Parent 2 0 R /MediaBox [0 0 ${numbers(this.width, this.height)}] ` +
          `/Resources << /Font << /F1 3 0 R >> >> /Contents ${numberOf(index) + 1} 0 R`,
      );
      const content = await compress(page.content);
      writeObject(`/Filter /FlateDecode /Length ${content.length}`, content);
    }

    const start = length;
    const entries = offsets.map((offset) => `${String(offset).padStart(10, '0')} 00000 n \n`).join('');
    const count = offsets.length + 1;
    write(`xref\n0 ${count}\n0000000000 65535 f \n${entries}`);
    write(`trailer\n<< /Size ${count} /Root 1 0 R >>\nstartxref\n${start}\n%%EOF\n`);
    return new File(parts, name, { type: 'application/pdf' });
  }
}
