import { getDocument, OPS } from 'pdfjs-dist/legacy/build/pdf.mjs';
import { expect, test } from 'vitest';
import { EcgPdfCreator } from './ecg_pdf_creator';

const lead = (name: string, seconds: number) => ({
  lead: name,
  points: Array.from({ length: seconds * 150 }, (_, index) => ({ x: index / 150, y: Math.sin(index / 20) })),
});

/** As another program reads it. */
const open = async (file: File) =>
  getDocument({ data: new Uint8Array(await file.arrayBuffer()), verbosity: 0 }).promise;

/** The texts of each page, from top to bottom. */
async function textsOf(file: File): Promise<string[][]> {
  const reader = await open(file);
  const pages = Array.from({ length: reader.numPages }, async (_, index) => {
    const { items } = await (await reader.getPage(index + 1)).getTextContent();
    const written = items.flatMap((item) => ('str' in item && item.str.trim() ? item : []));
    written.sort((one, other) => other.transform[5] - one.transform[5]);
    return written.map(({ str }) => str);
  });
  return Promise.all(pages);
}

interface Line {
  ink: string;
  /** In millimetres from the left edge of the page, and from the lower one. */
  x: [from: number, to: number];
  y: [from: number, to: number];
}

/** What is drawn on a page over its squared paper and the calibration pulse. */
async function traceOn(file: File, page: number): Promise<Line[]> {
  const { fnArray, argsArray } = await (await (await open(file)).getPage(page)).getOperatorList();
  const lines: Line[] = [];
  let ink = '';
  for (const [index, operation] of fnArray.entries()) {
    if (operation === OPS.setStrokeRGBColor) [ink] = argsArray[index];
    if (operation !== OPS.constructPath) continue;
    const [left, bottom, right, top] = [...argsArray[index][2]].map((length) =>
      Math.round((length * 25.4) / 72),
    );
    lines.push({ ink, x: [left, right], y: [bottom, top] });
  }
  const calibration = lines.findIndex((line) => line.ink === '#000000');
  return lines.slice(calibration + 1);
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

test('nothing is drawn where samples were lost, and in grey what is not the heart', async () => {
  const { points } = lead('I', 24);
  const [kept, lifted] = [points.slice(0, 300), points.slice(450, 750)];
  const wave = [
    ...kept,
    { ...points[450], isAfterGap: true as const },
    ...lifted.slice(1, 150),
    ...lifted.slice(150).map((point) => ({ ...point, isLeadOff: true as const })),
    ...points.slice(750),
  ];
  const file = await EcgPdfCreator.generatePDF([{ lead: 'I', points: wave }]);
  // Ten millimetres a second, from the twenty-second on.
  expect((await traceOn(file, 1)).map(({ ink, x }) => [ink, ...x])).toEqual([
    ['#000000', 22, 42],
    ['#000000', 52, 62],
    ['#6e6e6e', 62, 72],
    ['#000000', 72, 262],
  ]);
  expect((await textsOf(file))[0]).toContain('grey: finger off the recorder');
});

test('a gap at the edge of the paper takes its time in the next part too', async () => {
  const points = lead('I', 40).points.filter((_, index) => index < 3750 || index >= 4050);
  const wave = points.map((point) => (point.x === 27 ? { ...point, isAfterGap: true as const } : point));
  const file = await EcgPdfCreator.generatePDF([{ lead: 'I', points: wave }]);
  expect([await traceOn(file, 1), await traceOn(file, 2)].map(([{ x }]) => x)).toEqual([
    [22, 272],
    [36, 166],
  ]);
});

test('high heartbeats of a single lead have room', async () => {
  const [low, high] = [lead('I', 30), lead('I', 30)];
  high.points[100] = { ...high.points[100], y: 3.3 };
  const top = async (page: number, ...waves: (typeof low)[]) =>
    (await traceOn(await EcgPdfCreator.generatePDF(waves), page))[0].y[1];
  // The squares end 192 millimetres above the lower edge. One millivolt is 25 high.
  expect([await top(1, low), await top(1, high), await top(2, high)]).toEqual([187, 189, 187]);
  expect(await top(1, high, low)).toBeGreaterThan(210);
});
