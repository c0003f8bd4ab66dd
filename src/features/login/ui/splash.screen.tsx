import { rootNavigator } from '@/core/navigation/navigator';
import { useRoute } from '@/core/navigation/route_context';

export function SplashScreen() {
  useRoute();
  return (
    <main className="grid h-full place-items-center text-32 font-bold text-main-blue">
      <button type="button" onClick={() => rootNavigator.replaceNamed('/login_screen')}>
        Kelvora
      </button>
    </main>
  );
}
