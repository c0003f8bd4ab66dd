import { useLayoutEffect, useRef } from 'react';

/** A line smaller than this share of its size can't be read any more: then the text takes several lines. */
const smallestScale = 0.65;
const scaleOfSeveralLines = 0.8;

interface FittedTextProps {
  text: string;
  className?: string;
}

/** One line of text, scaled down to the width that it is given. */
export function FittedText({ text, className = '' }: FittedTextProps) {
  const box = useRef<HTMLSpanElement>(null);
  const line = useRef<HTMLSpanElement>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another text has another width.
  useLayoutEffect(() => {
    const fitLine = () => scaleDown(line.current!, box.current!.clientWidth);
    const observer = new ResizeObserver(fitLine);
    observer.observe(box.current!);
    document.fonts.addEventListener('loadingdone', fitLine);
    return () => {
      observer.disconnect();
      document.fonts.removeEventListener('loadingdone', fitLine);
    };
  }, [text]);

  return (
    <span ref={box} className={`block overflow-hidden ${className}`}>
      <span ref={line} className="inline-block whitespace-nowrap">
        {text}
      </span>
    </span>
  );
}

function scaleDown(line: HTMLElement, available: number) {
  line.style.fontSize = '1em';
  line.style.whiteSpace = 'nowrap';
  const scale = available / (line.offsetWidth + 1);
  if (scale >= 1) return;
  const isOneLine = scale >= smallestScale;
  line.style.fontSize = `${isOneLine ? scale : scaleOfSeveralLines}em`;
  line.style.whiteSpace = isOneLine ? 'nowrap' : 'normal';
  // The longest word may be wider still.
  const overflow = line.offsetWidth / available;
  if (!isOneLine && overflow > 1) line.style.fontSize = `${scaleOfSeveralLines / overflow}em`;
}
