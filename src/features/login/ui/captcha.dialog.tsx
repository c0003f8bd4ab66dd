import { useEffect, useRef, useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { useRoute } from '@/core/navigation/route_context';
import { RoundButton } from '@/core/ui/round_button';
import { platform } from '@/platform/platform';
import { captchaPageUrl } from '../domain/captcha_page';

/** The name under which the server's page posts its answer. */
const channel = import.meta.env.VITE_CAPTCHA_CHANNEL ?? 'Captcha';

/** Shows the server's question whether somebody is a person, and closes with the answer. */
export function CaptchaDialog({ onAnswer }: { onAnswer: (answer: string) => void }) {
  const texts = useLocalizations();
  const route = useRoute();
  const frame = useRef<HTMLIFrameElement>(null);
  const [page] = useState(() => platform.webViews.open(captchaPageUrl(), channel));

  useEffect(
    () =>
      page.listen(frame.current!, (answer) => {
        onAnswer(answer);
        route.close();
      }),
    [page, route, onAnswer],
  );

  return (
    <section className="absolute inset-x-16 inset-y-48 flex flex-col overflow-hidden rounded-20 bg-white">
      <header className="flex items-center justify-between py-8 pr-8 pl-20">
        <h1 className="font-bold text-18">{texts.text('loginScreen.captchaTitle')}</h1>
        <RoundButton
          asset="assets/images/close.svg"
          label={texts.text('core.close')}
          onTap={() => route.close()}
        />
      </header>
      <iframe
        ref={frame}
        className="w-full grow"
        title={texts.text('loginScreen.captchaTitle')}
        src={page.source}
      />
    </section>
  );
}
