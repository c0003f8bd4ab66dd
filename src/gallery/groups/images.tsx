import { AppImage } from '@/core/ui/app_image';
import { type ImageAsset, imageAssets } from '@/resources/image_assets';
import type { Group } from '../group';

const nameOf = (asset: string) => asset.replace(/^assets\/images\/|\.\w+$/g, '');

/** In the size and colour of most icons. */
const AllImages = () => (
  <ul className="grid grid-cols-6 gap-y-16">
    {(Object.keys(imageAssets) as ImageAsset[]).map((asset) => (
      <li key={asset} className="text-center text-9 wrap-anywhere">
        <AppImage asset={asset} className="mx-auto size-24 text-main-blue" />
        {nameOf(asset)}
      </li>
    ))}
  </ul>
);

export default { specimens: { 'All images': <AllImages /> } } satisfies Group;
