const allOnes = 0xffffffff;

/** The checksum of Ethernet and of ZIP files. */
export class ConverterCRC32 {
  private readonly table = Uint32Array.from({ length: 256 }, (_, byte) => {
    let entry = byte;
    for (let bit = 0; bit < 8; bit += 1) entry = (entry >>> 1) ^ (entry & 1 ? 0xedb88320 : 0);
    return entry;
  });

  /** Of the first bytes, as many as the length says. */
  getCRC32(data: Uint8Array, length: number): number {
    const register = data
      .subarray(0, length)
      .reduce((sum, byte) => (sum >>> 8) ^ this.table[(sum ^ byte) & 0xff], allOnes);
    return (register ^ allOnes) >>> 0;
  }
}
