import { listOf, nested, record, text } from '@/models/record';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';

/** A TURN server, through which a call finds its way between two networks. */
class IceServer extends record({ urls: listOf(text), username: text, credential: text }) {}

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
  /** The servers are the operator's: "iceServers" of the remote configuration lists them as JSON. */
  get peerConnectionConfiguration(): RTCConfiguration {
    try {
      const servers = listOf(nested(() => IceServer)).read(
        JSON.parse(platform.remoteConfig.get('iceServers') ?? '[]'),
      );
      return { iceServers: servers.map((server) => ({ ...server, urls: [...server.urls] })) };
    } catch {
      // The error would quote the text, and the credentials in it.
      void Utils.logError('The list of ICE servers cannot be read');
      return { iceServers: [] };
    }
  },
  mediaConstraints,
  offerConstraints,
  /** In the order in which they are offered; "activityTypes.…" names them. */
  supportedActivityTypes,
  imageFileExtensions: ['png', 'jpeg', 'jpg', 'bmp', 'gif'],
} as const;
