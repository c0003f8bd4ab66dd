/*
 * Builds one public HTML page for each language in pages, at /privacy/en.html and
 * /privacy/pt.html. These are bare Route objects without the wrappers of the other routes, so
 * neither a token nor fields are read. A further key in pages becomes a path and the lang
 * attribute at once.
 */
import type { Route } from './route';

const pages = {
  en: {
    title: 'Your privacy',
    lines: [
      'This is a demonstration: nothing that you enter leaves this computer, and all of it is forgotten at the end.',
      'Your care team sees your measurements, your answers and your notes. Nobody else does.',
    ],
  },
  pt: {
    title: 'A sua privacidade',
    lines: [
      'Isto é uma demonstração: nada do que introduz sai deste computador, e tudo é esquecido no fim.',
      'A sua equipa de cuidados vê as suas medições, respostas e notas. Mais ninguém as vê.',
    ],
  },
};

/** What the operator tells about privacy, for anyone to read. */
export const privacyPages: readonly Route[] = Object.entries(pages).map(([language, { title, lines }]) => ({
  method: 'GET',
  path: `/privacy/${language}.html`,
  // Makes a new Response for each request, since the body of a Response can be read only once.
  answer: () =>
    new Response(
      `<!doctype html><html lang="${language}"><meta name="viewport" content="width=device-width"><title>${title}</title>
<body style="font: 16px/1.5 sans-serif; color: #00445e"><h1>${title}</h1>${lines.map((line) => `<p>${line}</p>`).join('')}</body></html>`,
      { headers: { 'content-type': 'text/html;charset=utf-8' } },
    ),
}));
