import { ForaIR20, ForaIR21, ForaP30, ForaP80, ForaPO200 } from './fora_devices';

/** The devices that the demo platform has registered. */
export const readyDevices = () => [
  new ForaP80('02:00:00:00:00:80'),
  new ForaP30('02:00:00:00:00:30'),
  new ForaPO200('02:00:00:00:02:00'),
  new ForaIR20('02:00:00:00:00:20'),
  new ForaIR21('02:00:00:00:00:21'),
  Object.assign(new ForaP80('02:00:00:00:00:F0'), { remark: 'of nobody here' }),
];
