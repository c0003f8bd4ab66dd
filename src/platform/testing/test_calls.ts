import type { Calls } from '../calls/calls';

class TestTrack {
  enabled = true;
  isStopped = false;
  constructor(readonly kind: 'audio' | 'video') {}
  stop() {
    this.isStopped = true;
  }
  getSettings = () => ({});
}

/** Camera, microphone or both, as far as a test can do without pictures and sound. */
export class TestStream extends EventTarget {
  readonly tracks: TestTrack[];
  constructor(
    readonly id: string,
    kinds: readonly ('audio' | 'video')[],
  ) {
    super();
    this.tracks = kinds.map((kind) => new TestTrack(kind));
  }
  getTracks = () => this.tracks;
  getAudioTracks = () => this.tracks.filter(({ kind }) => kind === 'audio');
  getVideoTracks = () => this.tracks.filter(({ kind }) => kind === 'video');
  addTrack = (track: TestTrack) => void this.tracks.push(track);
  removeTrack = (track: TestTrack) => void this.tracks.splice(this.tracks.indexOf(track), 1);
}

/** One end of a connection whose other end the test plays. */
export class TestPeerConnection extends EventTarget {
  iceConnectionState: RTCIceConnectionState = 'new';
  iceGatheringState: RTCIceGatheringState = 'new';
  connectionState: RTCPeerConnectionState = 'new';
  isClosed = false;
  readonly remoteDescriptions: unknown[] = [];
  readonly remoteCandidates: unknown[] = [];
  stats: Record<string, unknown>[] = [];

  addTrack() {}
  getSenders = () => [];
  createOffer = async () => ({ type: 'offer', sdp: 'our offer' });
  createAnswer = async () => ({ type: 'answer', sdp: 'our answer' });
  setLocalDescription = async () => {};
  async setRemoteDescription(description: unknown) {
    this.remoteDescriptions.push(description);
  }
  async addIceCandidate(candidate: unknown) {
    if (this.remoteDescriptions.length === 0) throw new Error('The other phone is not described yet');
    this.remoteCandidates.push(candidate);
  }
  getStats = async () => new Map(this.stats.map((report, index) => [String(report.id ?? index), report]));
  close() {
    this.isClosed = true;
  }

  setIceState(state: RTCIceConnectionState) {
    this.iceConnectionState = state;
    this.dispatchEvent(new Event('iceconnectionstatechange'));
  }

  fail() {
    this.connectionState = 'failed';
    this.dispatchEvent(new Event('connectionstatechange'));
  }

  /** The other phone begins to send a stream. */
  receive(stream: TestStream) {
    for (const track of stream.tracks) {
      this.dispatchEvent(Object.assign(new Event('track'), { track, streams: [stream] }));
    }
  }
}

/** Camera, microphone and connections of a phone in memory. */
export class TestCalls implements Calls {
  readonly streams: TestStream[] = [];
  readonly connections: TestPeerConnection[] = [];
  /** The streams that can be heard. */
  readonly heard = new Set<unknown>();
  /** Set to let the camera take its time, or fail. */
  beforeCapture: (constraints: MediaStreamConstraints) => Promise<void> = async () => {};

  async capture(constraints: MediaStreamConstraints) {
    await this.beforeCapture(constraints);
    const kinds = (['audio', 'video'] as const).filter((kind) => constraints[kind]);
    const stream = new TestStream(`local-${this.streams.length}`, kinds);
    this.streams.push(stream);
    return stream as unknown as MediaStream;
  }

  connect() {
    const connection = new TestPeerConnection();
    this.connections.push(connection);
    return connection as unknown as RTCPeerConnection;
  }

  playSound(stream: MediaStream) {
    this.heard.add(stream);
    return () => void this.heard.delete(stream);
  }

  /** Whether a camera or microphone is still open. */
  get isRecording() {
    return this.streams.some(({ tracks }) => tracks.some(({ isStopped }) => !isStopped));
  }
}
