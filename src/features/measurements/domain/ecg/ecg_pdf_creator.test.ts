import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs';
import { expect, test } from 'vitest';
import { EcgPdfCreator } from './ecg_pdf_creator';

const lead = (name: string, seconds: number) => ({
  lead: name,
  points: Array.from({ length: seconds * 150 }, (_, index) => ({ x: index / 150, y: Math.sin(index / 20) })),
});

/** The texts of each page, from top to bottom, as another program reads them. */
async function textsOf(file: File): Promise<string[][]> {
  const reader = await getDocument({ data: new Uint8Array(await file.arrayBuffer()), verbosity: 0 }).promise;
  const pages = Array.from({ length: reader.numPages }, async (_, index) => {
    const { items } = await (await reader.getPage(index + 1)).getTextContent();
    const written = items.flatMap((item) => ('str' in item && item.str.trim() ? item : []));
    written.sort((one, other) => other.transform[5] - one.transform[5]);
    return written.map(({ str }) => str);
  });
  return Promise.all(pages);
}

const scales = ['10 mm/sec', '25 mm/mV'];

test.each([
  ['a minute of one lead', [lead('I', 60)], [['I'], ['I'], ['I']]],
  ['what just fits', [lead('I', 25)], [['I']]],
  [
    'three leads',
    ['I', 'II', 'III'].map((name) => lead(name, 30)),
    [
      ['I', 'II', 'III'],
      ['I', 'II', 'III'],
    ],
  ],
  [
    'two leads',
    ['I', 'II'].map((name) => lead(name, 60)),
    [
      ['I', 'II', 'I'],
      ['II', 'I', 'II'],
    ],
  ],
  ['a lead that ends early', [lead('I', 40), lead('II', 3)], [['I', 'II', 'I']]],
])('%s', async (_, waves, leads) => {
  const file = await EcgPdfCreator.generatePDF(waves);
  expect([file.name, file.type]).toEqual(['ecg.pdf', 'application/pdf']);
  expect(await textsOf(file)).toEqual(leads.map((page) => [...page, ...scales]));
});

test('an empty recording gives no report', async () => {
  await expect(EcgPdfCreator.generatePDF([lead('I', 0)])).rejects.toThrow('nothing in the recording');
});
