import { iceServers } from './ice_servers';

const supportedActivityTypes = [
  'ARCHERY',
  'BADMINTON',
  'BASEBALL',
  'BASKETBALL',
  'BIKING',
  'HAND_BIKING',
  'BOXING',
  'CRICKET',
  'CURLING',
  'ELLIPTICAL',
  'FENCING',
  'FOOTBALL_AMERICAN',
  'FOOTBALL_AUSTRALIAN',
  'FOOTBALL_SOCCER',
  'GOLF',
  'GYMNASTICS',
  'HANDBALL',
  'HIGH_INTENSITY_INTERVAL_TRAINING',
  'HIKING',
  'HOCKEY',
  'JUMP_ROPE',
  'KICKBOXING',
  'MARTIAL_ARTS',
  'OTHER',
  'PILATES',
  'RACQUETBALL',
  'ROWING',
  'RUGBY',
  'RUNNING',
  'SAILING',
  'SKATING',
  'CROSS_COUNTRY_SKIING',
  'DOWNHILL_SKIING',
  'SNOWBOARDING',
  'SOFTBALL',
  'SQUASH',
  'STAIR_CLIMBING',
  'STAIR_CLIMBING_MACHINE',
  'SURFING',
  'SWIMMING',
  'TABLE_TENNIS',
  'TENNIS',
  'VOLLEYBALL',
  'WALKING',
  'WATER_POLO',
  'YOGA',
] as const;

// Wishes, not conditions: a call with a poor picture is better than none.
const mediaConstraints: MediaStreamConstraints = {
  audio: true,
  video: { width: { ideal: 640 }, height: { ideal: 480 }, frameRate: { ideal: 30 }, facingMode: 'user' },
};

const offerConstraints: RTCOfferOptions = { offerToReceiveAudio: true, offerToReceiveVideo: true };

export const AppConstants = {
  get peerConnectionConfiguration(): RTCConfiguration {
    return { iceServers: iceServers() };
  },
  mediaConstraints,
  offerConstraints,
  /** In the order in which they are offered; "activityTypes.…" names them. */
  supportedActivityTypes,
  imageFileExtensions: ['png', 'jpeg', 'jpg', 'bmp', 'gif'],
} as const;
