import { useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import type { Page } from '@/core/navigation/route_entry';
import { BackButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { LoadingLocalizedErrorMessage } from '@/core/ui/loading_error_message';
import { HelpMaterialController } from '../domain/help_material.controller';
import { HelpVideoThumbnail } from './help_video_thumbnail';
import { useFreeOrientation } from './use_free_orientation';

export const page = (): Page => ({ Screen: HelpVideoDetailsScreen });

/** The video that was tapped in the list. It stays the same when the list is loaded anew. */
function HelpVideoDetailsScreen() {
  const texts = useLocalizations();
  const [video] = useState(() => getIt(HelpMaterialController).selectedVideo);
  useFreeOrientation();
  return (
    <main className="flex h-full flex-col bg-white">
      <CustomAppBarWidget
        title={texts.text('helpMaterialScreen.title')}
        leading={<BackButtonAppBarWidget />}
      />
      {video ? (
        <article className="m-auto grid justify-items-center gap-16 px-20 pb-20">
          <HelpVideoThumbnail video={video} />
          <h2 className="text-balance text-center font-semibold text-16">{video.title}</h2>
        </article>
      ) : (
        <LoadingLocalizedErrorMessage topPadding={48} />
      )}
    </main>
  );
}
