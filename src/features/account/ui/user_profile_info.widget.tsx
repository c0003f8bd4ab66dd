import { useLocalizations } from '@/core/domain/use_controller';
import { AppImage } from '@/core/ui/app_image';
import type { UserProfileModel } from '@/models/user_profile.model';
import type { ImageAsset } from '@/resources/image_assets';

/** What is known about a person, as far as it is. */
export function UserProfileInfoWidget({ profile }: { profile: UserProfileModel }) {
  const texts = useLocalizations();
  const { userHasBasicInformation, userHasContactInformation, birthDateString, ageString } = profile;
  const years = texts.counted('profileScreen.years', Number(ageString));
  const age = birthDateString && `${birthDateString} | ${ageString} ${years}`;
  return (
    <div className="px-20 pt-20 pb-12">
      {userHasBasicInformation && (
        <section className="pb-12 font-semibold">
          <Heading text={texts.text('profileScreen.basicInfo')} />
          <Entry asset="assets/images/age.svg" text={age} />
          <div className="grid grid-fit-140 gap-x-12">
            <div>
              <Entry asset="assets/images/gender.svg" text={profile.gender} />
              <Entry asset="assets/images/status.svg" text={profile.maritalStatus} />
            </div>
            <div>
              <Entry asset="assets/images/height.svg" text={profile.height} />
              <Entry asset="assets/images/education.svg" text={profile.academicDegree} />
            </div>
          </div>
        </section>
      )}
      {userHasContactInformation && (
        <section>
          <Heading text={texts.text('profileScreen.contactInfo')} />
          <Entry asset="assets/images/address.svg" text={profile.addressString} />
          <Entry asset="assets/images/phone-number.svg" text={profile.phone} />
          <Entry
            asset="assets/images/phone-number.svg"
            label={texts.text('editProfileScreen.emergencyPhone')}
            text={profile.emergencyPhone}
          />
          <Entry asset="assets/images/email.svg" text={profile.email} />
        </section>
      )}
      {!userHasBasicInformation && !userHasContactInformation && (
        <div className="py-20 text-center">
          <Heading text={texts.text('profileScreen.emptyTitle')} />
          <p>{texts.text('profileScreen.emptySubtitle')}</p>
        </div>
      )}
    </div>
  );
}

const Heading = ({ text }: { text: string }) => (
  <h2 className="pb-4 font-semibold text-18 text-readable-blue">{text}</h2>
);

interface EntryProps {
  asset: ImageAsset;
  /** What it is, where it could be taken for another. */
  label?: string;
  text: string | null;
}

const Entry = ({ asset, label, text }: EntryProps) =>
  text && (
    <p className="flex min-h-48 items-center gap-12">
      <AppImage asset={asset} className="size-32 text-main-blue" />
      <span className="min-w-0 wrap-anywhere">
        {text}
        {label && <span className="block text-14 text-dark-blue/75">{label}</span>}
      </span>
    </p>
  );
