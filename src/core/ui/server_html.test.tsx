import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { showDialog } from '../testing/show_dialog';
import { ServerHtml } from './server_html';

test('a text of the server runs nothing, and only pages and mail open, outside the application', async () => {
  const html = `
    <img src="x:" onerror="document.title = 'taken over'"><script>document.title = 'taken over'</script>
    <style>a { display: none }</style><p style="color: red">Our terms</p>
    <a href="https://rosewood.example/privacy"><b>Privacy</b></a>
    <a href="mailto:help@rosewood.example">Mail</a>
    <a href="javascript:document.title = 'taken over'">Script</a>
    <a href="tel:112">Call</a>
    <a href="/home">Home</a>`;
  const { surroundings } = await showDialog(<ServerHtml html={html} />);
  const address = document.URL;
  for (const text of ['Our terms', 'Privacy', 'Mail', 'Script', 'Call', 'Home']) {
    await page.getByText(text).click();
  }
  expect(surroundings.openedUrls).toEqual([
    'https://rosewood.example/privacy',
    'mailto:help@rosewood.example',
  ]);
  expect(document.title).not.toBe('taken over');
  expect(document.URL).toBe(address);
});
