import type { Camera, CameraSettings, Range } from './camera';
import { frameTaker } from './frame_taker';

/** What phones add to the abilities of a track. */
interface PhoneAbilities {
  zoom?: Range;
  exposureCompensation?: Range;
  torch?: boolean;
}

const request: MediaStreamConstraints = {
  video: { facingMode: 'environment', width: { ideal: 1280 }, height: { ideal: 720 } },
};

const toConstraints = ({ zoom, exposure, hasLight }: Partial<CameraSettings>) =>
  ({ zoom, exposureCompensation: exposure, torch: hasLight }) as MediaTrackConstraintSet;

export const browserCamera: Camera = {
  async open() {
    const picture = await navigator.mediaDevices.getUserMedia(request);
    const [track] = picture.getVideoTracks();
    const close = () => track!.stop();
    try {
      // Only then does the camera know what it can do.
      const takeFrame = await frameTaker(picture);
      const abilities = track!.getCapabilities() as PhoneAbilities;
      let settings: Partial<CameraSettings> = {};
      return {
        picture,
        zoom: abilities.zoom ?? { min: 1, max: 1 },
        exposure: abilities.exposureCompensation ?? { min: 0, max: 0 },
        canLight: abilities.torch ?? false,
        change(changes) {
          // What isn't said again would go back to how it was.
          settings = { ...settings, ...changes };
          return track!.applyConstraints({ ...track!.getConstraints(), advanced: [toConstraints(settings)] });
        },
        takeFrame,
        close,
      };
    } catch (error) {
      close();
      throw error;
    }
  },
};
