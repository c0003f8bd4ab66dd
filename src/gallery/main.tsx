import { createRoot } from 'react-dom/client';
import './gallery.css';
import { showGroup } from './group.screen';
import { Overview } from './overview';

// Without a language the page is the desk on which one group lies in every language and size.
const address = new URLSearchParams(location.search);
const language = address.get('language');
const group = address.get('group');
const textScale = address.get('text');

if (language && group) {
  document.documentElement.style.setProperty('--text-scale', textScale);
  await showGroup({ group, language, dialog: address.get('dialog') });
} else {
  createRoot(document.getElementById('root')!).render(<Overview group={group} textScale={textScale} />);
}
