import { createRoot } from 'react-dom/client';

// A page that paints nothing would never be seen to have painted.
createRoot(document.getElementById('root')!).render('.');
