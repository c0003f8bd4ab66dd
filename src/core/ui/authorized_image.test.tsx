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
  const isRevoked = vi.spyOn(URL, 'revokeObjectURL');
  const screen = await render(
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

  // Somebody who comes back soon needs no new request; after that the memory is free again.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  try {
    await screen.rerender(<p>Another screen</p>);
    vi.advanceTimersByTime(10_000);
    await screen.rerender(<CircleAuthorizedImage path="/photos/1" size={32} />);
    vi.advanceTimersByTime(60_000);
    await expect.poll(allShown).toBe(true);
    expect(requests).toHaveLength(1);
    expect(isRevoked).not.toHaveBeenCalled();
    await screen.rerender(<p>Another screen</p>);
    vi.advanceTimersByTime(60_000);
    await expect.poll(() => isRevoked.mock.calls.length).toBe(1);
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
