import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { MessageType } from '@/core/ui/message_type';
import { Catalogue } from '@/features/sharing/ui/catalogue';
import { CatalogueItem, type CatalogueItemBehaviour } from '@/features/sharing/ui/catalogue_item';
import * as Utils from '@/utils/utils';
import type { AvailableHelpVideo } from '../data/available_help_video.model';
import { ChooseHelpVideoGroupDialog } from './choose_help_video_group.dialog';

interface HelpVideoCatalogueProps {
  /** Whoever holds the catalogue, and filters it. */
  controller: {
    readonly filteredHelpVideos: readonly AvailableHelpVideo[];
    readonly selectedGroups: readonly string[];
    readonly possibleGroups: readonly string[];
    setHelpVideoSearchTerm(term: string): void;
    setSelectedGroups(groups: readonly string[]): void;
  };
  searchTerm: string;
  behaviourOf: (video: AvailableHelpVideo) => CatalogueItemBehaviour;
}

/** The help videos, to search by title and group. */
export function HelpVideoCatalogue({ controller, searchTerm, behaviourOf }: HelpVideoCatalogueProps) {
  const texts = useLocalizations();
  const { filteredHelpVideos, selectedGroups, possibleGroups } = controller;
  const noVideos = texts.text('assignHelpVideoScreen.noVideos');

  function chooseGroups() {
    if (possibleGroups.length === 0) {
      void Utils.showMessageDialog(noVideos, MessageType.alert);
      return;
    }
    void rootNavigator.showDialog(() => (
      <ChooseHelpVideoGroupDialog
        onSelected={(groups) => controller.setSelectedGroups(groups)}
        selectedGroups={selectedGroups}
        possibleGroups={possibleGroups}
      />
    ));
  }

  return (
    <Catalogue
      searchHint={texts.text('assignHelpVideoScreen.search')}
      searchTerm={searchTerm}
      onSearch={(term) => controller.setHelpVideoSearchTerm(term)}
      themes={{
        label: texts.text('assignHelpVideoScreen.group'),
        icon: 'assets/images/group.svg',
        selected: selectedGroups,
        choose: chooseGroups,
        clear: () => controller.setSelectedGroups([]),
      }}
      items={filteredHelpVideos.map((video) => (
        <CatalogueItem
          key={video.idVideo}
          icon="assets/images/video.svg"
          title={video.title}
          theme={video.group}
          {...behaviourOf(video)}
        />
      ))}
      emptyText={noVideos}
    />
  );
}
