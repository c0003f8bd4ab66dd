import { UserProfileInfoWidget } from '@/features/account/ui/user_profile_info.widget';
import { UserProfileUtilizationWidget } from '@/features/account/ui/user_profile_utilization.widget';
import { UserProfileModel } from '@/models/user_profile.model';
import type { Group } from '../group';

const unknown = new UserProfileModel({
  idEntity: 1,
  name: 'Maria Santos',
  username: 'maria',
  imgUrl: '',
  defaultLanguage: 'en',
});
const known = unknown.copyWith({
  dateOfBirth: '1948-11-30',
  gender: 'Female',
  maritalStatus: 'Widowed',
  height: '161',
  academicDegree: 'Master of Education',
  address: '12 Orchard Street',
  city: 'Rosewood',
  phone: '+351912000111',
  emergencyPhone: '+351934000222',
  email: 'maria.santos@mail.example.com',
});

export default {
  specimens: {
    'What is known about a person': <UserProfileInfoWidget profile={known} />,
    'Nothing is known': <UserProfileInfoWidget profile={unknown} />,
    'Help with something, or not': (
      <div className="flex gap-8">
        {[true, false].map((isSelected) => (
          <UserProfileUtilizationWidget
            key={String(isSelected)}
            iconAsset="assets/images/medication-option.svg"
            label="Medication"
            isSelected={isSelected}
            onTap={() => {}}
          />
        ))}
      </div>
    ),
  },
} satisfies Group;
