import openCv from '@techstark/opencv-js/dist/opencv.js?url';
import tesseract from 'tesseract.js-core/tesseract-core-simd-lstm.wasm.js?url';
import trainedData from './7seg.traineddata?url';
import type { DisplayReaders, DisplayReading, PictureArea } from './display_readers';
import type { FromReader, ReaderFiles, ToReader } from './reader_messages';

const absolute = (address: string) => new URL(address, location.href).href;
const files: ReaderFiles = {
  openCv: absolute(openCv),
  tesseract: absolute(tesseract),
  trainedData: absolute(trainedData),
};

function startWorker() {
  const worker = new Worker(new URL('./display_reader.worker.ts', import.meta.url), { type: 'module' });
  const send = (message: ToReader) => worker.postMessage(message);
  send({ files });
  return {
    read: (photo: Blob, area: PictureArea) =>
      new Promise<DisplayReading>((resolve, reject) => {
        worker.onerror = ({ message }) => reject(new Error(`The display reader has stopped: ${message}`));
        worker.onmessage = ({ data }: MessageEvent<FromReader>) => {
          if ('reading' in data) resolve(data.reading);
          else reject(new Error(data.failure));
        };
        send({ photo, area });
      }),
    end: () => worker.terminate(),
  };
}

export const browserDisplayReaders: DisplayReaders = {
  open() {
    let worker: ReturnType<typeof startWorker> | null = startWorker();
    return {
      async read(photo, area) {
        worker ??= startWorker();
        try {
          return await worker.read(photo, area);
        } catch (error) {
          // Without a network its libraries may have been missing: the next try loads them anew.
          worker?.end();
          worker = null;
          throw error;
        }
      },
      close: () => worker?.end(),
    };
  },
};
