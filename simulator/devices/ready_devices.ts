import { ForaIR20, ForaIR21, ForaP30, ForaP80, ForaPO200 } from './fora_devices';
import { ForaDM30, ForaGD82, ForaW310v4, ForaW550 } from './fora_memory_devices';
import { GimaPC80B } from './gima_pc80b';
import { MiBand3 } from './mi_band3';
import { MiBand6 } from './mi_band6';
import { MiBand7 } from './mi_band7';
import { MiBand8 } from './mi_band8';
import { AlphagomedU807, AlphamedUFR102, AOJ20A, BiolandG427B, JpdFR409 } from './single_frame_devices';
import { BerrymedBM1000C, BerrymedPM6100, LepuPC60FW, Nonin3230 } from './streaming_devices';
import { XiaomiMIBCS2 } from './xiaomi_mibcs2';

/** The devices that the demo platform has registered. */
export const readyDevices = () => [
  new ForaP80('02:00:00:00:00:80'),
  new ForaP30('02:00:00:00:00:30'),
  new AlphagomedU807('02:00:00:00:08:07'),
  new ForaPO200('02:00:00:00:02:00'),
  new Nonin3230('02:00:00:00:32:30'),
  new BerrymedBM1000C('02:00:00:00:10:0C'),
  new LepuPC60FW('02:00:00:00:60:F0'),
  new ForaDM30('02:00:00:00:0D:30'),
  new ForaGD82('02:00:00:00:0D:82'),
  new BiolandG427B('02:00:00:00:42:7B'),
  new ForaW310v4('02:00:00:00:03:10'),
  new ForaW550('02:00:00:00:05:50'),
  new XiaomiMIBCS2('02:00:00:00:BC:52'),
  new ForaIR20('02:00:00:00:00:20'),
  new ForaIR21('02:00:00:00:00:21'),
  new AlphamedUFR102('02:00:00:00:01:02'),
  new AOJ20A('02:00:00:00:20:0A'),
  new JpdFR409('02:00:00:00:04:09'),
  new BerrymedPM6100('02:00:00:00:61:00'),
  new GimaPC80B('02:00:00:00:80:0B'),
  new MiBand3('02:00:00:00:0B:A3'),
  new MiBand6('02:00:00:00:0B:A6'),
  new MiBand7('02:00:00:00:0B:A7'),
  new MiBand8('02:00:00:00:0B:A8'),
  Object.assign(new ForaP80('02:00:00:00:00:F0'), { remark: 'of nobody here' }),
];
