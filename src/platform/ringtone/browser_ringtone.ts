import type { Ringtone } from './ringtone';

// Two soft double tones, as a telephone rings, in seconds and hertz.
const ring = { tones: [440, 480], starts: [0, 0.6, 2.4, 3], length: 0.45, volume: 0.15 };

/** Whichever context of the application rings, all of them can end it. */
const ringing = new BroadcastChannel('ringtone');
let audio: AudioContext | undefined;

function silence() {
  audio?.close().catch(console.warn);
  audio = undefined;
}

function playHere() {
  silence();
  audio = new AudioContext();
  const volume = audio.createGain();
  volume.gain.value = ring.volume;
  volume.connect(audio.destination);
  for (const frequency of ring.tones) {
    for (const start of ring.starts) {
      const tone = new OscillatorNode(audio, { frequency });
      tone.connect(volume);
      tone.start(audio.currentTime + start);
      tone.stop(audio.currentTime + start + ring.length);
    }
  }
}

ringing.onmessage = ({ data }) => (data === 'play' ? playHere() : silence());

export const browserRingtone: Ringtone = {
  getUri: async () => null,
  async play() {
    // A service worker has no sound of its own: the open pages ring for it.
    if ('AudioContext' in self) playHere();
    else ringing.postMessage('play');
  },
  async stop() {
    silence();
    ringing.postMessage('stop');
  },
};
