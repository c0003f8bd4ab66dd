/** A polynomial over two elements, in six words of 32 bits; the first holds the lowest powers. */
type BitVector = Uint32Array;

/** Null is the point at infinity. */
type Point = { readonly x: BitVector; readonly y: BitVector } | null;

const wordCount = 6;
const elementLength = wordCount * 4;
/** A reduced element has a bit for each power below this. */
const fieldDegree = 163;

// The published curve sect163r2, also called B-163: y² + xy = x³ + x² + b.
const _polynomial = bitVector('800000000000000000000000000000000000000c9');
const _coeffB = bitVector('20a601907b8c953ca1481eb10512f78744a3205fd');
const _baseX = bitVector('3f0eba16286a2d57ea0991168d4994637e8343e36');
const _baseY = bitVector('0d51fbc6c71a0094fa2cdd545b11c5c0c797324f1');
const one = bitVector('1');

/**
 * Agrees with a fitness band on a secret over an open connection. A private key has 24 bytes; a public key and the
 * secret are points of 48 bytes, x first.
 */
export class ConverterECDH {
  /** Null when the private key is too small to keep a secret. */
  generatePublicKey(privateKey: Uint8Array): Uint8Array | null {
    const scalar = _convertBytesToInt(privateKey, 0);
    if (_bitvecDegree(scalar) < fieldDegree >> 1) return null;
    return bytesOf(_gf2PointMul({ x: _baseX, y: _baseY }, scalar));
  }

  /** Null when the other side's key is no point of the curve. */
  generateSharedKey(privateKey: Uint8Array, publicKey: Uint8Array): Uint8Array | null {
    const point = { x: _convertBytesToInt(publicKey, 0), y: _convertBytesToInt(publicKey, elementLength) };
    if (!_gf2PointOnCurve(point)) return null;
    return bytesOf(_gf2PointMul(point, _convertBytesToInt(privateKey, 0)));
  }
}

// Points

/** The scalar's bits from 162 up don't count: so it stays below the number of points. */
function _gf2PointMul(point: Point, scalar: BitVector): Point {
  let product: Point = null;
  for (let bit = fieldDegree - 2; bit >= 0; bit -= 1) {
    product = _gf2pointDouble(product);
    if (hasBit(scalar, bit)) product = _gf2pointAdd(product, point);
  }
  return product;
}

function _gf2pointDouble(point: Point): Point {
  if (!point || _bitvecDegree(point.x) === 0) return null;
  const slope = _gf2FieldAdd(_gf2FieldMul(_gf2FieldInv(point.x), point.y), point.x);
  const x = _gf2FieldAdd(_gf2FieldMul(slope, slope), slope, one);
  const y = _gf2FieldAdd(_gf2FieldMul(point.x, point.x), _gf2FieldMul(_gf2FieldAdd(slope, one), x));
  return { x, y };
}

function _gf2pointAdd(first: Point, second: Point): Point {
  if (!first || !second) return first ?? second;
  const width = _gf2FieldAdd(first.x, second.x);
  const height = _gf2FieldAdd(first.y, second.y);
  if (_bitvecDegree(width) === 0) return _bitvecDegree(height) === 0 ? _gf2pointDouble(first) : null;
  const slope = _gf2FieldMul(_gf2FieldInv(width), height);
  const x = _gf2FieldAdd(_gf2FieldMul(slope, slope), slope, width, one);
  const y = _gf2FieldAdd(_gf2FieldMul(slope, _gf2FieldAdd(first.x, x)), x, first.y);
  return { x, y };
}

function _gf2PointOnCurve({ x, y }: { x: BitVector; y: BitVector }) {
  if (_bitvecDegree(x) > fieldDegree || _bitvecDegree(y) > fieldDegree) return false;
  const square = _gf2FieldMul(x, x);
  const right = _gf2FieldAdd(_gf2FieldMul(square, x), square, _coeffB);
  const left = _gf2FieldAdd(_gf2FieldMul(y, y), _gf2FieldMul(x, y));
  return _bitvecDegree(_gf2FieldAdd(left, right)) === 0;
}

// Elements of the field

const _gf2FieldAdd = (...elements: BitVector[]) =>
  new Uint32Array(wordCount).map((_, word) => elements.reduce((sum, element) => sum ^ element[word], 0));

function _gf2FieldMul(x: BitVector, y: BitVector) {
  const product = new Uint32Array(wordCount);
  const raised = x.slice();
  for (let bit = 0; bit < fieldDegree; bit += 1) {
    if (hasBit(y, bit)) addTo(product, raised);
    raise(raised);
  }
  return product;
}

/** By one power, in place: most of the time goes here. */
function raise(element: BitVector) {
  for (let word = wordCount - 1; word > 0; word -= 1) {
    element[word] = (element[word] << 1) | (element[word - 1] >>> 31);
  }
  element[0] <<= 1;
  if (hasBit(element, fieldDegree)) addTo(element, _polynomial);
}

/** Of anything but zero. */
function _gf2FieldInv(x: BitVector) {
  let [rest, inverse] = [x.slice(), one.slice()];
  let [otherRest, other] = [_polynomial.slice(), new Uint32Array(wordCount)];
  while (_bitvecDegree(rest) > 1) {
    let distance = _bitvecDegree(rest) - _bitvecDegree(otherRest);
    if (distance < 0) {
      [rest, otherRest] = [otherRest, rest];
      [inverse, other] = [other, inverse];
      distance = -distance;
    }
    addTo(rest, otherRest, distance);
    addTo(inverse, other, distance);
  }
  return inverse;
}

// Bits

/** The summand can be shifted up. */
function addTo(sum: BitVector, summand: BitVector, shift = 0) {
  const words = shift >> 5;
  const bits = shift & 31;
  for (let word = words; word < wordCount; word += 1) {
    sum[word] ^= summand[word - words] << bits;
    if (bits > 0 && word > words) sum[word] ^= summand[word - words - 1] >>> (32 - bits);
  }
}

const hasBit = (vector: BitVector, bit: number) => ((vector[bit >> 5] >>> (bit & 31)) & 1) === 1;

/** The highest power, counted from one; zero has none. */
function _bitvecDegree(vector: BitVector) {
  for (let word = wordCount - 1; word >= 0; word -= 1) {
    if (vector[word] !== 0) return 32 * (word + 1) - Math.clz32(vector[word]);
  }
  return 0;
}

// Their written forms

function bitVector(hex: string): BitVector {
  const digits = hex.padStart(elementLength * 2, '0');
  const word = (index: number) => Number.parseInt(digits.slice(index * 8, index * 8 + 8), 16);
  return Uint32Array.from({ length: wordCount }, (_, index) => word(wordCount - 1 - index));
}

function _convertBytesToInt(bytes: Uint8Array, offset: number): BitVector {
  const view = new DataView(bytes.buffer, bytes.byteOffset + offset, elementLength);
  return Uint32Array.from({ length: wordCount }, (_, word) => view.getUint32(word * 4, true));
}

function bytesOf(point: Point) {
  const bytes = new Uint8Array(2 * elementLength);
  if (!point) return bytes;
  const view = new DataView(bytes.buffer);
  for (const [index, word] of [...point.x, ...point.y].entries()) view.setUint32(index * 4, word, true);
  return bytes;
}
