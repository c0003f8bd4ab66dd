import type { Location, Position } from './location';

const options: PositionOptions = { enableHighAccuracy: true, timeout: 30_000 };

export const browserLocation: Location = {
  // A browser tells only whether the person allows it to locate them.
  isServiceEnabled: async () => 'geolocation' in navigator,
  getPosition: () =>
    new Promise<Position>((resolve, reject) =>
      navigator.geolocation.getCurrentPosition(
        ({ coords: { latitude, longitude, accuracy }, timestamp }) =>
          resolve({ latitude, longitude, accuracy, time: new Date(timestamp) }),
        ({ message }) => reject(new Error(`The position is not known: ${message}`)),
        options,
      ),
    ),
  // No addresses: whoever were asked for them would learn where somebody is.
};
