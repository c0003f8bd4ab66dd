/*
 * Encodes the microphone's track as AAC into an MP4 file held in memory, and hands back the two
 * ways to end the recording.
 */
import { registerAacEncoder } from '@mediabunny/aac-encoder';
import {
  BufferTarget,
  canEncodeAudio,
  MediaStreamAudioTrackSource,
  Mp4OutputFormat,
  Output,
} from 'mediabunny';
import type { Recording } from './audio';

/** Enough for a voice, and small. */
const voice = { numberOfChannels: 1, sampleRate: 32_000 };
const bitrate = 32_000;

/** Browsers record voices in a form that other phones can't play: this one they can. */
export async function recordVoice(): Promise<Recording> {
  const [stream, isSupported] = await Promise.all([
    navigator.mediaDevices.getUserMedia({ audio: true }),
    canEncodeAudio('aac', { ...voice, bitrate }),
  ]);
  // The added encoder is registered only where the browser can't encode AAC with these settings
  // itself.
  if (!isSupported) registerAacEncoder();
  const [track] = stream.getAudioTracks() as MediaStreamAudioTrack[];
  const source = new MediaStreamAudioTrackSource(track!, { codec: 'aac', bitrate, transform: voice });
  let failure: unknown;
  // An encoding error can come at any time while recording: it is kept for stop, which throws it
  // instead of returning a file, and doesn't surface as an unhandled rejection.
  source.errorPromise.catch((error: unknown) => {
    failure = error;
  });
  const output = new Output({ format: new Mp4OutputFormat(), target: new BufferTarget() });
  output.addAudioTrack(source);
  await output.start().catch((error) => {
    // The browser holds the microphone open until its track is stopped.
    track!.stop();
    throw error;
  });
  return {
    async stop() {
      track!.stop();
      await output.finalize();
      if (failure) throw failure;
      return new Blob([output.target.buffer!], { type: 'audio/mp4' });
    },
    async cancel() {
      track!.stop();
      await output.cancel();
    },
  };
}
