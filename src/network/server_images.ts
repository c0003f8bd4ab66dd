import { sessionManager } from '@/core/session/session_manager';
import { dioClient } from './dio_client';

/** Whoever goes back to a list, or scrolls in it, sees its pictures again without a new request. */
const keptMs = 30_000;

/** People are seen all day, on every list: their pictures stay until the sign-out, as far as there is room. */
const peoplesBytes = 20_000_000;
/** Somebody may have a new one. */
const peoplesAgeMs = 24 * 60 * 60_000;

interface LoadedImage {
  /** An address of this page's memory. */
  source: Promise<string>;
  shownBy: number;
  isPerson: boolean;
  loadedAt: number;
  /** Known once it is there. */
  bytes: number;
  end?: ReturnType<typeof setTimeout>;
}

export interface ImageKind {
  /** For everybody: it is asked for without a token. */
  isPublic?: boolean;
  /** It shows what somebody looks like. */
  isPerson?: boolean;
}

/** The server's pictures. Each is loaded once, however often it is shown. */
export class ServerImages {
  /** The last one that was asked for stands last. */
  private readonly images = new Map<string, LoadedImage>();

  constructor() {
    sessionManager.onLogOut(() => {
      for (const address of this.images.keys()) this.forget(address);
    });
  }

  /** The caller says when the picture is no longer shown. */
  show(address: string, kind: ImageKind = {}): { source: Promise<string>; release: () => void } {
    const image = this.find(address) ?? this.load(address, kind);
    this.images.delete(address);
    this.images.set(address, image);
    clearTimeout(image.end);
    image.shownBy += 1;
    return {
      source: image.source,
      release: () => {
        image.shownBy -= 1;
        if (image.shownBy > 0) return;
        if (this.images.get(address) !== image) free(image);
        else if (image.isPerson) this.makeRoom();
        else image.end = setTimeout(() => this.forget(address, image), keptMs);
      },
    };
  }

  private find(address: string) {
    const image = this.images.get(address);
    if (!image?.isPerson || Date.now() - image.loadedAt < peoplesAgeMs) return image;
    this.images.delete(address);
    // Whoever shows it now goes on doing so.
    if (image.shownBy === 0) free(image);
    return undefined;
  }

  private load(address: string, { isPublic = false, isPerson = false }: ImageKind): LoadedImage {
    const picture = download(address, isPublic);
    const image: LoadedImage = {
      source: picture.then((blob) => URL.createObjectURL(blob)),
      ...{ shownBy: 0, isPerson, loadedAt: Date.now(), bytes: 0 },
    };
    picture.then(
      ({ size }) => {
        image.bytes = size;
        this.makeRoom();
      },
      // Tried again by the next one who shows it.
      () => this.forget(address, image),
    );
    return image;
  }

  /** Those that were seen last stay, and whatever is on show. */
  private makeRoom() {
    const people = [...this.images].filter(([_, { isPerson }]) => isPerson);
    let bytes = people.reduce((sum, [_, image]) => sum + image.bytes, 0);
    for (const [address, image] of people) {
      if (bytes <= peoplesBytes) return;
      if (image.shownBy > 0) continue;
      bytes -= image.bytes;
      this.forget(address);
    }
  }

  private forget(address: string, image = this.images.get(address)) {
    if (!image || this.images.get(address) !== image) return;
    this.images.delete(address);
    clearTimeout(image.end);
    free(image);
  }
}

const free = ({ source }: LoadedImage) => void source.then(URL.revokeObjectURL, () => {});

async function download(address: string, isPublic: boolean): Promise<Blob> {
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
  return new Blob([bytes], { type });
}

export const serverImages = new ServerImages();
