import { CandidateTestResultModel } from '@/models/candidate_test_result.model';
import type { PeerConnection } from '@/platform/calls/calls';
import { platform } from '@/platform/platform';
import { AppConstants } from '@/resources/app_constants';
import * as Utils from '@/utils/utils';

const { mediaConstraints, offerConstraints } = AppConstants;

/** Which ways out of the phone's network there can be: the operator sets up the servers for them. */
export function expectedWaysOut() {
  const { iceServers = [] } = AppConstants.peerConnectionConfiguration;
  const urls = iceServers.flatMap((server) => server.urls);
  return {
    turn: urls.some((url) => /^turns?:/.test(url)),
    // A server that is reached over TCP only can't say under which address the phone is seen from outside.
    stun: urls.some((url) => /^(stun|turn):/.test(url) && !url.endsWith('transport=tcp')),
  };
}

/** Tries what a call needs, without calling anybody. */
export class WebRtcSelfTest {
  private peerConnection: PeerConnection | undefined;

  /** Opens camera and microphone for a moment; throws when the phone lacks them, or the person refuses. */
  async openMedia() {
    const stream = await platform.calls.capture(mediaConstraints);
    for (const track of stream.getTracks()) track.stop();
    return { video: stream.getVideoTracks().length > 0, audio: stream.getAudioTracks().length > 0 };
  }

  /**
   * Looks for ways out of the phone's network until there is every one that can be expected: a server that is silent
   * would make it last for a minute. Null when there is not even one inside the network.
   */
  async findWaysOut(): Promise<CandidateTestResultModel | null> {
    const configuration = AppConstants.peerConnectionConfiguration;
    const connection = platform.calls.connect(configuration);
    this.peerConnection = connection;
    const expected = expectedWaysOut();
    const candidates: RTCIceCandidate[] = [];
    const result = () => CandidateTestResultModel.fromRTCI(candidates, configuration);
    const isComplete = new Promise<void>((resolve) => {
      connection.addEventListener('icecandidate', ({ candidate }) => {
        if (!candidate?.candidate) return;
        candidates.push(candidate);
        const { hasTurn, hasStun } = result();
        if ((hasTurn || !expected.turn) && (hasStun || !expected.stun)) resolve();
      });
      connection.addEventListener('icegatheringstatechange', () => {
        void Utils.log(`ICE gathering state: ${connection.iceGatheringState}`);
        if (connection.iceGatheringState === 'complete') resolve();
      });
    });
    // The search begins with the local description.
    await connection.setLocalDescription(await connection.createOffer(offerConstraints));
    await isComplete;
    return candidates.length > 0 ? result() : null;
  }

  /** Ends the search, however far it has come. */
  release() {
    this.peerConnection?.close();
  }
}
