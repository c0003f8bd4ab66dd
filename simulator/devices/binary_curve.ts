// The curve sect163r2, on which newer fitness bands agree with a phone on a secret. Its numbers are polynomials with
// 163 coefficients of one bit. Each has a byte of its own here: so a plain product has no carries, and the lowest bit
// of each byte is what counts.

const coefficients = 163;
const bytesPerNumber = 24;

const place = (power: number) => BigInt(8 * power);
const one = 1n;
const lowestBits = BigInt(`0x${'01'.repeat(2 * coefficients)}`);

function numberOf(hex: string) {
  const bits = [...hex].map((digit) => Number.parseInt(digit, 16).toString(2).padStart(4, '0')).join('');
  return BigInt(`0x${[...bits].map((bit) => `0${bit}`).join('')}`);
}

const b = numberOf('20a601907b8c953ca1481eb10512f78744a3205fd');
const baseX = numberOf('3f0eba16286a2d57ea0991168d4994637e8343e36');
const baseY = numberOf('0d51fbc6c71a0094fa2cdd545b11c5c0c797324f1');

function product(...factors: bigint[]) {
  return factors.reduce((left, right) => {
    let result = (left * right) & lowestBits;
    for (let high = result >> place(coefficients); high; high = result >> place(coefficients)) {
      result ^=
        (high << place(coefficients)) ^ high ^ (high << place(3)) ^ (high << place(6)) ^ (high << place(7));
    }
    return result;
  });
}

const square = (number: bigint) => product(number, number);

/** By raising it to the power of the field's size less two. */
function inverse(number: bigint) {
  let power = number;
  for (let step = 2; step < coefficients; step += 1) power = product(square(power), number);
  return square(power);
}

/** The point taken as often as the secret says: only the distance between two neighbours is followed on the way. */
function multiple([x, y]: readonly [bigint, bigint], secret: string) {
  let [x1, z1] = [x, one];
  let [x2, z2] = [square(square(x)) ^ b, square(x)];
  for (const bit of secret.slice(secret.indexOf('1') + 1)) {
    if (bit === '1') [x1, z1, x2, z2] = [x2, z2, x1, z1];
    const [cross, other] = [product(x1, z2), product(x2, z1)];
    z2 = square(cross ^ other);
    x2 = product(x, z2) ^ product(cross, other);
    [x1, z1] = [square(square(x1)) ^ product(b, square(square(z1))), square(product(x1, z1))];
    if (bit === '1') [x1, z1, x2, z2] = [x2, z2, x1, z1];
  }
  const foundX = product(x1, inverse(z1));
  const slope = product(x1 ^ product(x, z1), x2 ^ product(x, z2)) ^ product(square(x) ^ y, z1, z2);
  return [foundX, product(x ^ foundX, slope, inverse(product(x, z1, z2))) ^ y] as const;
}

const isOnCurve = ([x, y]: readonly [bigint, bigint]) =>
  (square(y) ^ product(x, y)) === (product(square(x), x) ^ square(x) ^ b);

// As bands write them: 24 bytes for each number, the lowest first.

const hexOf = (bytes: readonly number[]) =>
  bytes
    .map((byte) => byte.toString(16).padStart(2, '0'))
    .reverse()
    .join('');

function bytesOf(number: bigint) {
  const bits = number.toString(16).padStart(16 * bytesPerNumber, '0');
  return Array.from({ length: bytesPerNumber }, (_, index) => {
    const end = bits.length - 16 * index;
    return Number.parseInt(bits.slice(end - 16, end).replaceAll(/0(.)/g, '$1'), 2);
  });
}

/** A secret number below half of the points' number, with its point. */
export function newKeys() {
  const bits = Array.from({ length: 160 }, () => (Math.random() < 0.5 ? '0' : '1')).join('');
  const secret = `1${bits}`;
  return { secret, point: multiple([baseX, baseY], secret).flatMap(bytesOf) };
}

/** Null when the other side's point is none. */
export function sharedPoint(secret: string, point: readonly number[]) {
  const [x, y] = [0, bytesPerNumber].map((start) =>
    numberOf(hexOf(point.slice(start, start + bytesPerNumber))),
  );
  return isOnCurve([x, y]) ? multiple([x, y], secret).flatMap(bytesOf) : null;
}
