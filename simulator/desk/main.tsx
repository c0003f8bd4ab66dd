import './desk.css';
import { createRoot } from 'react-dom/client';
import { Desk } from './desk';
import { DeskScreen } from './desk.screen';
import { presetOf } from './preset';

// Only localhost has names in front of it, which the phones need.
if (location.hostname === '127.0.0.1') location.hostname = 'localhost';

const desk = new Desk(presetOf(location.search));
window.desk = desk;
createRoot(document.getElementById('root')!).render(<DeskScreen desk={desk} />);
