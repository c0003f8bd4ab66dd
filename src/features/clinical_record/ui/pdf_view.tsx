import { GlobalWorkerOptions, getDocument, type PDFDocumentProxy } from 'pdfjs-dist';
import workerUrl from 'pdfjs-dist/build/pdf.worker.min.mjs?url';
import { useEffect, useRef, useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { LoadingIndicator } from '@/core/ui/loading_indicator';

GlobalWorkerOptions.workerSrc = workerUrl;

/** Stays sharp when the person enlarges the page with two fingers. */
const sharpness = 2;

interface PdfViewProps {
  content: Uint8Array;
  onError: (error: unknown) => void;
}

/** The pages of a PDF, one below the other. */
export default function PdfView({ content, onError }: PdfViewProps) {
  const [file, setFile] = useState<PDFDocumentProxy>();
  const reportError = useRef(onError);
  reportError.current = onError;

  useEffect(() => {
    // The reader takes the bytes away from whoever hands them over.
    const loading = getDocument({ data: content.slice(), isEvalSupported: false });
    let isShown = true;
    loading.promise.then(
      (opened) => isShown && setFile(opened),
      (error: unknown) => isShown && reportError.current(error),
    );
    return () => {
      isShown = false;
      loading.destroy().catch(console.warn);
    };
  }, [content]);

  if (!file) return <LoadingIndicator />;
  return (
    <div className="flex h-full flex-col gap-8 overflow-y-auto bg-dark-blue/15 pt-8">
      {Array.from({ length: file.numPages }, (_, index) => (
        <PdfPage
          // biome-ignore lint/suspicious/noArrayIndexKey: pages are known by their number.
          key={index}
          file={file}
          number={index + 1}
          onError={(error) => reportError.current(error)}
        />
      ))}
    </div>
  );
}

interface PdfPageProps {
  file: PDFDocumentProxy;
  number: number;
  onError: (error: unknown) => void;
}

function PdfPage({ file, number, onError }: PdfPageProps) {
  const texts = useLocalizations();
  const canvas = useRef<HTMLCanvasElement>(null);
  const [text, setText] = useState('');
  const reportError = useRef(onError);
  reportError.current = onError;

  useEffect(() => {
    let isShown = true;
    const draw = async () => {
      const page = await file.getPage(number);
      const { items } = await page.getTextContent();
      if (!isShown || !canvas.current) return;
      setText(items.map((item) => ('str' in item ? item.str : '')).join(' '));
      const width = canvas.current.clientWidth * devicePixelRatio * sharpness;
      const viewport = page.getViewport({ scale: width / page.getViewport({ scale: 1 }).width });
      Object.assign(canvas.current, { width: viewport.width, height: viewport.height });
      await page.render({ canvas: canvas.current, viewport }).promise;
    };
    draw().catch((error: unknown) => isShown && reportError.current(error));
    return () => {
      isShown = false;
    };
  }, [file, number]);

  return (
    <canvas
      ref={canvas}
      className="w-full shrink-0 bg-white"
      role="img"
      aria-label={`${texts.text('filesScreen.page')} ${number}: ${text}`}
    />
  );
}
