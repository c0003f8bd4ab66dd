import { sessionManager } from '@/core/session/session_manager';
import { dioClient } from './dio_client';

/** Whoever goes back to a list, or scrolls in it, sees its pictures again without a new request. */
const keptMs = 30_000;

interface LoadedImage {
  /** An address of this page's memory. */
  source: Promise<string>;
  shownBy: number;
  end?: ReturnType<typeof setTimeout>;
}

/** The server's pictures. Each is loaded once, however often it is shown. */
export class ServerImages {
  private readonly images = new Map<string, LoadedImage>();

  constructor() {
    sessionManager.onLogOut(() => {
      for (const address of this.images.keys()) this.forget(address);
    });
  }

  /** The caller says when the picture is no longer shown. One for everybody is asked for without a token. */
  show(address: string, isPublic = false): { source: Promise<string>; release: () => void } {
    const image = this.images.get(address) ?? this.load(address, isPublic);
    clearTimeout(image.end);
    image.shownBy += 1;
    return {
      source: image.source,
      release: () => {
        image.shownBy -= 1;
        if (image.shownBy === 0) image.end = setTimeout(() => this.forget(address, image), keptMs);
      },
    };
  }

  private load(address: string, isPublic: boolean): LoadedImage {
    const image: LoadedImage = { source: download(address, isPublic), shownBy: 0 };
    this.images.set(address, image);
    // Tried again by the next one who shows it.
    image.source.catch(() => this.forget(address, image));
    return image;
  }

  private forget(address: string, image = this.images.get(address)) {
    if (!image || this.images.get(address) !== image) return;
    this.images.delete(address);
    clearTimeout(image.end);
    image.source.then(URL.revokeObjectURL, () => {});
  }
}

async function download(address: string, isPublic: boolean): Promise<string> {
  const { statusCode, data } = await dioClient.get(address, {
    responseType: 'bytes',
    useDefaultHeaders: !isPublic,
    useDefaultQueryParams: false,
    isKept: false,
  });
  if (statusCode !== 200) throw new Error(`The server answered with ${statusCode} for the image ${address}`);
  const bytes = data as Uint8Array<ArrayBuffer>;
  // A browser recognises every picture by its first bytes, except drawings.
  const type = bytes[0] === '<'.charCodeAt(0) ? 'image/svg+xml' : '';
  return URL.createObjectURL(new Blob([bytes], { type }));
}

export const serverImages = new ServerImages();
