import { useLocalizations } from '@/core/domain/use_controller';
import type { TextKey } from '@/core/localization/text_key';
import { type Destination, openDestination } from '@/core/navigation/destination';
import { useRoute } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { AppImage } from '@/core/ui/app_image';
import { BackButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import type { ImageAsset } from '@/resources/image_assets';
import * as Utils from '@/utils/utils';

export const page = (): Page => ({ Screen: AddNutritionScreen });

interface Way {
  icon: ImageAsset;
  title: TextKey;
  description: TextKey;
  to: Destination;
}

const ways: readonly Way[] = [
  {
    icon: 'assets/images/hidratos-de-carbono.svg',
    title: 'nutritionScreen.carbsCardTitle',
    description: 'nutritionScreen.carbsCardDescription',
    to: { route: '/add_carbohydrates' },
  },
  {
    icon: 'assets/images/add-food.svg',
    title: 'nutritionScreen.searchCardTitle',
    description: 'nutritionScreen.searchCardDescription',
    to: { route: '/add_foods_screen' },
  },
  {
    icon: 'assets/images/add-recipe.svg',
    title: 'nutritionScreen.recipeCardTitle',
    description: 'nutritionScreen.recipeCardDescription',
    to: { route: '/recipes_screen' },
  },
];

/** The ways to note what was eaten. The one that is chosen takes this screen's place. */
function AddNutritionScreen() {
  const texts = useLocalizations();
  const route = useRoute();

  function choose(way: Way) {
    route.close();
    openDestination(way.to).catch(Utils.logFailure);
  }

  return (
    <main className="flex h-full flex-col bg-white">
      <CustomAppBarWidget title={texts.text('nutritionScreen.title')} leading={<BackButtonAppBarWidget />} />
      <div className="flex min-h-0 grow flex-col gap-16 overflow-y-auto p-20">
        <div className="my-auto flex flex-col gap-16">
          {ways.map((way) => (
            <button
              key={way.title}
              type="button"
              className="flex min-h-120 items-center gap-16 rounded-20 bg-main-blue/10 p-20 text-left"
              onClick={() => choose(way)}
            >
              <AppImage asset={way.icon} className="size-48 shrink-0 text-main-blue" />
              <span className="min-w-0">
                <span className="block font-bold text-18 text-readable-blue">{texts.text(way.title)}</span>
                <span className="block pt-4">{texts.text(way.description)}</span>
              </span>
            </button>
          ))}
        </div>
      </div>
    </main>
  );
}
