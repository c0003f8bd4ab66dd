import { expect, test } from 'vitest';
import { MinAppVersionModel } from '@/core/configuration/server_config.model';
import { updateOffer } from './update_check';

test.each([
  ['1.2.0', '1.3.0', '1.4.0', 3, 'required'],
  ['1.3.0-beta', '1.3.0', null, 3, 'required'],
  ['1.2.0', '1.3.0', null, 0, 'required'],
  ['1.2.0', '1.0.0', '1.3.0', 1, 'recommended'],
  ['1.2.0', '1.0.0', '1.3.0', 0, null],
  ['1.3.0', '1.0.0', '1.3.0', 3, null],
  // Without a required version nobody is locked out.
  ['1.2.0', null, '1.3.0', 3, 'recommended'],
  ['1.2.0', null, null, 3, null],
  // What can't be read is passed over, and the rest still counts.
  ['1.2.0', 'two', '1.3.0', 3, 'recommended'],
  ['1.2.0', '1.3.0', '1.x', 3, 'required'],
  ['dev', '1.3.0', '1.4.0', 3, null],
] as const)(
  'version %s, required %s, recommended %s, %i offers left: %s',
  (version, minAppVersionRequired, appVersionRecommended, offersLeft, offer) => {
    const record = new MinAppVersionModel({ minAppVersionRequired, appVersionRecommended });
    expect(updateOffer(version, record, offersLeft)).toBe(offer);
  },
);
