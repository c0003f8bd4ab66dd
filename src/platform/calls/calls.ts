/** The browser's own, as far as it goes. */
export type PeerConnection = RTCPeerConnection;

/** What a call needs of the phone. */
export interface Calls {
  /** Opens camera and microphone; throws when the phone lacks one, or the person refuses. */
  capture(constraints: MediaStreamConstraints): Promise<MediaStream>;
  /** A connection to the other phone, to be agreed on. */
  connect(configuration: RTCConfiguration): PeerConnection;
  /** Lets somebody be heard, whatever the screen shows. Answers the function that ends it. */
  playSound(stream: MediaStream): () => void;
}
