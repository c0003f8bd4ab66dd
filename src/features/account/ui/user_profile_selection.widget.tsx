import { useLocalizations } from '@/core/domain/use_controller';
import { AppImage } from '@/core/ui/app_image';
import type { ImageAsset } from '@/resources/image_assets';
import type { ProfileCode } from '@/utils/supported_profiles';
import type { UserProfileScreenController } from '../domain/user_profile.controller';

const icons: Record<ProfileCode, ImageAsset> = {
  USR: 'assets/images/health.svg',
  FCT: 'assets/images/medic-avatar.svg',
  ICT: 'assets/images/home.svg',
  VOL: 'assets/images/patients.svg',
  SUP: 'assets/images/tasks.svg',
  INS: 'assets/images/institution.svg',
};

/** For people with several profile codes: under which one they go on. */
export function UserProfileSelectionWidget({ controller }: { controller: UserProfileScreenController }) {
  const texts = useLocalizations();
  const { profiles, supportedProfiles, selectedProfile } = controller;
  if (profiles.length < 2) return null;
  return (
    <div className="flex max-w-full gap-8 overflow-x-auto pt-20">
      {supportedProfiles.map((code) => (
        <button
          key={code}
          type="button"
          className="group flex w-100 shrink-0 flex-col items-center gap-4 pt-4 text-14 -outline-offset-2 aria-pressed:font-bold"
          aria-pressed={code === selectedProfile}
          onClick={() => controller.setSelectedProfile(code)}
        >
          <span className="grid size-56 place-items-center rounded-56 bg-white/15 group-aria-pressed:ring-3 group-aria-pressed:ring-white">
            <AppImage asset={icons[code]} className="size-32" />
          </span>
          {texts.text(`profiles.${code.toLowerCase() as Lowercase<ProfileCode>}`)}
        </button>
      ))}
    </div>
  );
}
