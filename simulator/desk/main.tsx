import './desk.css';
import { createRoot } from 'react-dom/client';
import { Desk } from './desk';
import { DeskScreen } from './desk.screen';
import { presetOf } from './preset';

// The phones' pages are of the same site as the desk, or browsers would refuse them their stores.
if (location.hostname !== 'desk.localhost') location.hostname = 'desk.localhost';
else {
  const desk = new Desk(presetOf(location.search));
  window.desk = desk;
  createRoot(document.getElementById('root')!).render(<DeskScreen desk={desk} />);
}
