import { useEffect, useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { useRoute } from '@/core/navigation/route_context';
import { AppImage } from '@/core/ui/app_image';

const seconds = 5;

/** Thanks for the answers, counts down and closes with true. The system's back closes it earlier. */
export function EndSurveyDialog() {
  const texts = useLocalizations();
  const route = useRoute();
  const [count, setCount] = useState(seconds);

  useEffect(() => {
    const timer = setInterval(() => setCount((current) => current - 1), 1000);
    return () => clearInterval(timer);
  }, []);
  useEffect(() => {
    if (count === 0) route.close(true);
  }, [count, route]);

  return (
    <section className="absolute inset-x-0 bottom-0 flex flex-col items-center gap-12 rounded-t-30 bg-white px-20 pt-16 pb-safe-32 text-center">
      <span className="self-end font-bold text-20 text-readable-blue" aria-hidden="true">
        {count}
      </span>
      <h2 className="font-bold text-20">{texts.text('endSurveyDialog.surveyEnd')}</h2>
      <p role="status">{texts.text('endSurveyDialog.thankYou')}</p>
      <span className="grid size-120 place-items-center rounded-120 bg-main-blue/15 text-main-blue">
        <AppImage asset="assets/images/home-measurements.svg" className="size-72" />
      </span>
    </section>
  );
}
