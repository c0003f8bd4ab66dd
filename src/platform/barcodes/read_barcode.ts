import Quagga, { type QuaggaJSResultObject } from '@ericblade/quagga2';

/**
 * How far the bars of a digit may lie from where they belong, on average. The check digit lets every tenth misreading
 * through; such a one lies further off.
 */
const mostError = 0.09;

/** Those of products, which food databases know. */
const readers = ['ean_reader', 'ean_8_reader'] as const;

export async function readBarcode(picture: Blob): Promise<string | null> {
  const src = URL.createObjectURL(picture);
  try {
    const result: QuaggaJSResultObject | undefined = await Quagga.decodeSingle({
      src,
      locate: true,
      locator: { halfSample: true, patchSize: 'medium' },
      decoder: { readers: [...readers] },
    });
    const found = result?.codeResult;
    return found?.code && errorOf(found) <= mostError ? found.code : null;
  } finally {
    URL.revokeObjectURL(src);
  }
}

function errorOf({ decodedCodes }: QuaggaJSResultObject['codeResult']) {
  const errors = decodedCodes.flatMap(({ error }) => error ?? []);
  return errors.reduce((sum, error) => sum + error, 0) / errors.length;
}
