import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import '@/app.css';
import type { HttpRequest } from '@/platform/http/http_transport';
import { installPlatform } from '@/platform/platform';
import { testPlatform } from '@/platform/testing/test_platform';
import { ConfigHolder } from '../configuration/config_holder';
import { sessionManager } from '../session/session_manager';
import { AuthorizedImage, CircleAuthorizedImage } from './authorized_image';

const drawing =
  '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><rect width="9" height="9"/></svg>';
const elsewhere = `data:image/svg+xml,${encodeURIComponent(drawing)}`;

/** A signed-in phone whose server knows every picture but "/missing". */
async function phoneWithPictures() {
  const requests: HttpRequest[] = [];
  const phone = testPlatform();
  phone.http = {
    async send(request) {
      requests.push(request);
      const status = request.url.endsWith('/missing') ? 404 : 200;
      return { status, headers: {}, body: new TextEncoder().encode(drawing) };
    },
  };
  installPlatform(phone);
  await ConfigHolder.updateApiUrl('https://server.example/app/', { withVerification: false });
  sessionManager.credentials = sessionManager.credentials.copyWith({
    tokenType: 'Bearer',
    accessToken: 'secret',
  });
  return requests;
}

const pictures = () => [...document.querySelectorAll('img')];
const allShown = () => pictures().every((picture) => picture.complete && picture.naturalWidth > 0);

test('the server is asked once for each picture, with the token, and nobody else gets that', async () => {
  const requests = await phoneWithPictures();
  await render(
    <>
      <CircleAuthorizedImage path="/photos/1" size={32} />
      <CircleAuthorizedImage path="/photos/1" size={80} />
      <CircleAuthorizedImage path="" size={80} />
      <AuthorizedImage path={elsewhere} size={32} />
      <AuthorizedImage path="https://elsewhere.example/1" size={32} />
    </>,
  );
  await expect
    .poll(() =>
      pictures()
        .slice(0, 3)
        .filter(({ naturalWidth }) => naturalWidth > 0),
    )
    .toHaveLength(3);
  expect(requests.map(({ url, headers }) => [url, headers.authorization])).toEqual([
    ['https://server.example/app/photos/1', 'Bearer secret'],
  ]);
});

test('a picture is there again for who comes back soon, and one of a person all day', async () => {
  const requests = await phoneWithPictures();
  const isRevoked = vi.spyOn(URL, 'revokeObjectURL');
  const counts = () => [
    ...['letter', 'face'].map((name) => requests.filter(({ url }) => url.endsWith(name)).length),
    isRevoked.mock.calls.length,
  ];
  const pictures = (
    <>
      <AuthorizedImage path="/notes/letter" prefixBaseUrl size={32} />
      <CircleAuthorizedImage path="/photos/face" size={32} />
    </>
  );
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  try {
    const screen = await render(pictures);
    await expect.poll(allShown).toBe(true);
    const comeBackAfter = async (ms: number) => {
      await screen.rerender(<p>Another screen</p>);
      vi.advanceTimersByTime(ms);
      await screen.rerender(pictures);
      await expect.poll(allShown).toBe(true);
    };
    await comeBackAfter(10_000);
    expect(counts()).toEqual([1, 1, 0]);
    await comeBackAfter(60_000);
    expect(counts()).toEqual([2, 1, 1]);
    await comeBackAfter(24 * 3_600_000);
    expect(counts()).toEqual([3, 2, 3]);
  } finally {
    vi.useRealTimers();
  }
});

test('the server isn’t told who looks at a picture that is everybody’s', async () => {
  const requests = await phoneWithPictures();
  await render(<AuthorizedImage path="https://server.example/badge" size={32} isPublic />);
  await expect.poll(allShown).toBe(true);
  expect(requests.map(({ headers }) => headers.authorization)).toEqual([undefined]);
});

test('a picture that can not be loaded leaves its place to another, and is tried again', async () => {
  const requests = await phoneWithPictures();
  const photo = <AuthorizedImage path="/missing" prefixBaseUrl errorPlaceholder={<p>No logo</p>} />;
  const screen = await render(photo);
  await expect.element(page.getByText('No logo')).toBeVisible();
  await screen.rerender(<div>{photo}</div>);
  await expect.poll(() => requests.length).toBe(2);
});
