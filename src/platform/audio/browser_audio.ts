/*
 * Records through a module that is loaded on demand, and plays a sound through an audio element
 * whose position a timer reports.
 */
import type { Audio as PhoneAudio } from './audio';

const progressMs = 100;

export const browserAudio: PhoneAudio = {
  async record() {
    // Large, and of use only here.
    const { recordVoice } = await import('./record_voice');
    return recordVoice();
  },

  async play(sound, { onProgress, onEnd }) {
    const address = URL.createObjectURL(sound);
    const player = new Audio(address);
    const report = () => {
      // The duration is NaN until the metadata has loaded, and can be infinite.
      if (Number.isFinite(player.duration)) onProgress(player.currentTime * 1000, player.duration * 1000);
    };
    const timer = setInterval(report, progressMs);
    const stop = () => {
      clearInterval(timer);
      player.pause();
      URL.revokeObjectURL(address);
    };
    player.addEventListener('ended', () => {
      report();
      stop();
      onEnd();
    });
    await player.play().catch((error) => {
      // Otherwise the timer and the address would outlive a start that failed.
      stop();
      throw error;
    });
    return stop;
  },
};
