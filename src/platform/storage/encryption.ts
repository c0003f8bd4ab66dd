export interface Sealed {
  nonce: Uint8Array<ArrayBuffer>;
  bytes: ArrayBuffer;
}

/** The name belongs to the seal: moved to another place, the text can't be read. */
export async function encryptText(key: CryptoKey, text: string, name: string): Promise<Sealed> {
  const nonce = crypto.getRandomValues(new Uint8Array(12));
  const bytes = await crypto.subtle.encrypt(parameters(nonce, name), key, new TextEncoder().encode(text));
  return { nonce, bytes };
}

/** Throws an `OperationError` when another key has encrypted the text. */
export async function decryptText(key: CryptoKey, sealed: Sealed, name: string): Promise<string> {
  return new TextDecoder().decode(
    await crypto.subtle.decrypt(parameters(sealed.nonce, name), key, sealed.bytes),
  );
}

const parameters = (iv: Uint8Array<ArrayBuffer>, name: string) => ({
  name: 'AES-GCM',
  iv,
  additionalData: new TextEncoder().encode(name),
});
