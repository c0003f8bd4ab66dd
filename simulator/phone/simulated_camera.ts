/*
 * Plays a still picture as a film: every 100 ms it fetches what lies before the phone's camera and
 * paints it on a canvas, whose captured stream is the camera's picture. Zoom, exposure and light
 * are applied while painting, so a change shows from the next painted frame on. Until `close` is
 * called the timer goes on fetching.
 */
import type { Camera, CameraSettings } from '@/platform/camera/camera';
import { frameTaker } from '@/platform/camera/frame_taker';
import type { PhoneLink } from './phone_link';

const [width, height] = [720, 1280];
const frameMs = 100;

/** Films the picture that lies before the phone's camera, also when it is exchanged meanwhile. */
export const simulatedCamera = (phone: PhoneLink): Camera => ({
  async open() {
    let settings: CameraSettings = { zoom: 1, exposure: 0, hasLight: false };
    const film = new Film();
    const look = async () => film.show(await phone.call('takePicture'), settings);
    await look();
    // A frame that fails is only logged and the next one tries again, whereas a failure of the
    // first rejects `open`.
    const timer = setInterval(() => void look().catch(console.warn), frameMs);
    const picture = film.canvas.captureStream();
    const takeFrame = await frameTaker(picture);
    await phone.call('setCamera', 'on');
    return {
      picture,
      zoom: { min: 1, max: 8 },
      exposure: { min: -2, max: 2 },
      canLight: true,
      async change(changes) {
        settings = { ...settings, ...changes };
        await phone.call('setCamera', settings.hasLight ? 'lit' : 'on');
      },
      takeFrame,
      close() {
        clearInterval(timer);
        for (const track of picture.getTracks()) track.stop();
        void phone.call('setCamera', 'off');
      },
    };
  },
});

class Film {
  readonly canvas = Object.assign(document.createElement('canvas'), { width, height });
  private readonly context = this.canvas.getContext('2d')!;
  private developed: { file: File; picture: ImageBitmap } | null = null;

  async show(file: File | null, { zoom, exposure, hasLight }: CameraSettings) {
    const { context } = this;
    context.fillStyle = '#444';
    context.fillRect(0, 0, width, height);
    if (!file) return;
    const picture = await this.develop(file);
    // The larger ratio fills the screen and crops the rest: 1000 by 1000 pixels at zoom 1 become
    // 1280 by 1280, with 280 cut off on either side.
    const scale = Math.max(width / picture.width, height / picture.height) * zoom;
    const [w, h] = [picture.width * scale, picture.height * scale];
    // Exposure counts in doublings: 1 with the light on gives 2 times 1.3, so 2.6.
    context.filter = `brightness(${2 ** exposure * (hasLight ? 1.3 : 1)})`;
    context.drawImage(picture, (width - w) / 2, (height - h) / 2, w, h);
    context.filter = 'none';
  }

  private async develop(file: File) {
    const { developed } = this;
    // Each answer over the port brings a new File object, so name and time of change tell whether
    // the picture is still the same; that saves decoding it for each frame.
    if (developed?.file.name === file.name && developed.file.lastModified === file.lastModified) {
      return developed.picture;
    }
    const picture = await createImageBitmap(file);
    this.developed = { file, picture };
    return picture;
  }
}
