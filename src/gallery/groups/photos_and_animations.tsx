import { ConfigHolder } from '@/core/configuration/config_holder';
import { FadeTransitionWidget, RippleEffectWidget, ShakeTransitionWidget } from '@/core/ui/animations';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { AppImage } from '@/core/ui/app_image';
import { AuthorizedImage, CircleAuthorizedImage } from '@/core/ui/authorized_image';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { platform } from '@/platform/platform';
import { AppColors } from '@/resources/app_colors';
import type { Group } from '../group';
import { Kept } from '../kept';

const photo = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 80" width="120" height="80">
  <rect width="120" height="80" fill="#d99f87"/><circle cx="60" cy="34" r="20" fill="#fff"/>
  <ellipse cx="60" cy="84" rx="36" ry="26" fill="#00445e"/></svg>`;

// A server that knows one photo and is slow with another.
platform.http = {
  async send({ url }) {
    if (url.endsWith('/slow')) await new Promise(() => {});
    const status = url.endsWith('/photo') ? 200 : 404;
    return { status, headers: {}, body: new TextEncoder().encode(photo) };
  },
};
await ConfigHolder.updateApiUrl('https://server.example', { withVerification: false });

const again = (child: (key: number) => React.ReactNode) => (
  <Kept start={0}>
    {(count, setCount) => (
      <>
        {child(count)}
        <AppButtonWidget text="Again" outlined onTap={() => setCount(count + 1)} />
      </>
    )}
  </Kept>
);

const trophy = <AppImage asset="assets/images/trophy.svg" className="mx-auto size-80 text-main-blue" />;

export default {
  specimens: {
    'Photos of people': (
      <div className="flex gap-8">
        <CircleAuthorizedImage path="/photo" size={80} />
        <CircleAuthorizedImage path="/photo" size={32} />
        <CircleAuthorizedImage path="/missing" size={80} />
        <CircleAuthorizedImage path={null} size={32} />
      </div>
    ),
    'Pictures: contained, covering, in their own size': (
      <div className="flex items-start gap-8">
        <AuthorizedImage path="/photo" prefixBaseUrl size={80} fit="contain" />
        <AuthorizedImage path="/photo" prefixBaseUrl size={80} fit="cover" />
        <AuthorizedImage path="/photo" prefixBaseUrl />
      </div>
    ),
    'Logo that can not be loaded': (
      <AuthorizedImage
        path="/missing"
        prefixBaseUrl
        size={140}
        errorPlaceholder={<AppImage asset="assets/images/institution-logo.svg" className="size-140" />}
      />
    ),
    'Picture that takes long': (
      <AuthorizedImage
        path="/slow"
        prefixBaseUrl
        frameBuilder={(image, isLoaded) => (isLoaded ? image : <LoadingIndicator />)}
      />
    ),
    Fade: again((key) => (
      <FadeTransitionWidget key={key} durationMs={1000}>
        {trophy}
      </FadeTransitionWidget>
    )),
    Shake: again((key) => <ShakeTransitionWidget key={key}>{trophy}</ShakeTransitionWidget>),
    Ripple: (
      <RippleEffectWidget
        color={AppColors.mainBlue15}
        child={<CircleAuthorizedImage path="/photo" size={80} />}
      />
    ),
  },
} satisfies Group;
