import useEmblaCarousel from 'embla-carousel-react';
import { type MouseEvent, useEffect, useRef } from 'react';
import type { SurveyController } from '../domain/survey.controller';
import { SurveyCard } from './survey_card';

const options = {
  // The first and the last card come to the middle too.
  containScroll: false,
  breakpoints: { '(prefers-reduced-motion: reduce)': { duration: 0 } },
} as const;

/** Cards side by side, of which one is in front. */
export function SurveyCarousel({ controller }: { controller: SurveyController }) {
  const { surveys, selectedSurveyIndex } = controller;
  const [viewport, carousel] = useEmblaCarousel(options);

  useEffect(() => {
    if (!carousel) return;
    const follow = () => controller.setSelectedSurveyIndex(carousel.selectedScrollSnap());
    // A finger that lets go would start a movement of its own.
    const arrive = () => {
      if (carousel.internalEngine().options.duration === 0)
        carousel.scrollTo(carousel.selectedScrollSnap(), true);
    };
    // Also when cards have come or gone.
    const keepInFront = () => {
      const { selectedSurveyIndex } = controller;
      if (carousel.selectedScrollSnap() !== selectedSurveyIndex) carousel.scrollTo(selectedSurveyIndex, true);
    };
    keepInFront();
    carousel.on('select', follow).on('pointerUp', arrive).on('reInit', keepInFront);
    return () => {
      carousel.off('select', follow).off('pointerUp', arrive).off('reInit', keepInFront);
    };
  }, [carousel, controller]);

  const list = useRef<HTMLUListElement>(null);
  const isChosenByDot = useRef(false);
  // Whoever can't see the card come hears which one it is.
  useEffect(() => {
    if (!isChosenByDot.current) return;
    isChosenByDot.current = false;
    const heading = list.current?.children[selectedSurveyIndex]?.querySelector<HTMLElement>('h2');
    if (heading) heading.tabIndex = -1;
    heading?.focus({ preventScroll: true });
  }, [selectedSurveyIndex]);

  function choose(index: number) {
    isChosenByDot.current = index !== selectedSurveyIndex;
    carousel?.scrollTo(index);
  }

  /** A tap on a neighbour, which peeks in at the side, brings it to the front. */
  function turnToNeighbour({ clientX, currentTarget }: MouseEvent) {
    const { left, width } = currentTarget.getBoundingClientRect();
    const place = (clientX - left) / width;
    if (place < 0.1) carousel?.scrollPrev();
    if (place > 0.9) carousel?.scrollNext();
  }

  return (
    <>
      {/* biome-ignore lint/a11y: the dots do the same for the keyboard. */}
      <div ref={viewport} className="min-h-0 grow overflow-hidden" onClick={turnToNeighbour}>
        <ul ref={list} className="flex h-full touch-pan-y touch-pinch-zoom">
          {surveys.map((survey, index) => (
            <li
              key={survey.idSession}
              className={`h-full w-4/5 shrink-0 px-4 transition-transform duration-200 ${index === selectedSurveyIndex ? '' : 'scale-90'}`}
              inert={index !== selectedSurveyIndex}
            >
              <SurveyCard survey={survey} onOpen={() => controller.setSurveyToAnswer(index)} />
            </li>
          ))}
        </ul>
      </div>
      <div className="flex h-64 shrink-0 items-center justify-center pb-[env(safe-area-inset-bottom)]">
        {surveys.map(({ idSession, title }, index) => (
          <button
            key={idSession}
            type="button"
            className="grid h-48 min-w-24 place-items-center px-4"
            aria-label={title ?? ''}
            aria-current={index === selectedSurveyIndex}
            onClick={() => choose(index)}
          >
            <span
              className={`block h-8 rounded-8 transition-all ${index === selectedSurveyIndex ? 'w-24 bg-readable-blue' : 'w-8 bg-main-blue/45'}`}
            />
          </button>
        ))}
      </div>
    </>
  );
}
