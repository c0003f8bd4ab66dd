import { GlobalWorkerOptions, getDocument, type PDFDocumentProxy, type RenderTask } from 'pdfjs-dist';
import workerUrl from 'pdfjs-dist/build/pdf.worker.min.mjs?url';
import { useEffect, useRef, useState } from 'react';
import { Virtualizer } from 'virtua';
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
  const scroller = useRef<HTMLDivElement>(null);
  const reportError = useRef(onError);
  reportError.current = onError;

  useEffect(() => {
    // The reader takes the bytes away from whoever hands them over.
    const loading = getDocument({
      data: content.slice(),
      isEvalSupported: false,
      wasmUrl: import.meta.env.PDF_DECODERS,
    });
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
    <div ref={scroller} className="h-full overflow-y-auto bg-dark-blue/15">
      {/* Drawn pages take much memory: only those that are seen are there. */}
      <Virtualizer scrollRef={scroller}>
        {Array.from({ length: file.numPages }, (_, index) => (
          <PdfPage
            // biome-ignore lint/suspicious/noArrayIndexKey: pages are known by their number.
            key={index}
            file={file}
            number={index + 1}
            onError={(error) => reportError.current(error)}
          />
        ))}
      </Virtualizer>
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
  const [isDrawn, setIsDrawn] = useState(false);
  const reportError = useRef(onError);
  reportError.current = onError;

  useEffect(() => {
    let isShown = true;
    let drawing: RenderTask | undefined;
    const draw = async () => {
      const page = await file.getPage(number);
      const { items } = await page.getTextContent();
      if (!isShown || !canvas.current) return;
      setText(items.map((item) => ('str' in item ? item.str : '')).join(' '));
      const width = canvas.current.clientWidth * devicePixelRatio * sharpness;
      const viewport = page.getViewport({ scale: width / page.getViewport({ scale: 1 }).width });
      setIsDrawn(true);
      Object.assign(canvas.current, { width: viewport.width, height: viewport.height });
      drawing = page.render({ canvas: canvas.current, viewport });
      await drawing.promise;
    };
    draw().catch((error: unknown) => isShown && reportError.current(error));
    return () => {
      isShown = false;
      drawing?.cancel();
    };
  }, [file, number]);

  return (
    <div className="pb-8">
      <canvas
        ref={canvas}
        // As high as a usual page until its own height is known.
        className={`w-full bg-white ${isDrawn ? '' : 'aspect-[210/297]'}`}
        role="img"
        aria-label={`${texts.text('filesScreen.page')} ${number}: ${text}`}
      />
    </div>
  );
}
