import type { Calls } from './calls';

export const browserCalls: Calls = {
  capture: (constraints) => navigator.mediaDevices.getUserMedia(constraints),
  connect: (configuration) => new RTCPeerConnection(configuration),
  playSound(stream) {
    const speaker = new Audio();
    speaker.srcObject = stream;
    // Ended before it has begun, it refuses to play.
    speaker.play().catch((refusal: Error) => console.debug(refusal.message));
    return () => {
      speaker.srcObject = null;
    };
  },
};
