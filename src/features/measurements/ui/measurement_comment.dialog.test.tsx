import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { ConfigHolder } from '@/core/configuration/config_holder';
import { connectivityManager } from '@/core/connectivity/connectivity_manager';
import { sessionManager } from '@/core/session/session_manager';
import { showDialog } from '@/core/testing/show_dialog';
import { MeasurementModel } from '@/models/measurement.model';
import { MeasurementCommentDialog } from './measurement_comment.dialog';

const measurement = new MeasurementModel({
  date: '2026-03-05',
  values: ['72'],
  state: 0,
  dataTypeGroupCode: 'HBR',
  manual: false,
  comment: 'After lunch',
  id: 7,
});

test('a stored note can be changed while there is a network, and is not lost when the server fails', async () => {
  const phone = await showDialog(<MeasurementCommentDialog measurement={measurement} />);
  sessionManager.credentials = sessionManager.credentials.copyWith({ entity: '1001' });
  const sent: string[] = [];
  const statuses = [500, 200];
  phone.http = {
    async send({ method, url, body }) {
      sent.push(`${method} ${new URL(url).pathname.split('/').at(-1)} ${body}`);
      return { status: statuses.shift()!, headers: {}, body: new TextEncoder().encode('{}') };
    },
  };
  await ConfigHolder.updateApiUrl('https://server.example/app', { withVerification: false });
  const note = page.getByRole('textbox');
  const button = (name: string) => page.getByRole('button', { name });
  await expect.element(note).toHaveValue('After lunch');
  await expect.element(note).toHaveAttribute('readonly');

  connectivityManager.init();
  phone.setNetwork('none');
  await expect.element(button('Change note')).not.toBeInTheDocument();
  phone.setNetwork('wifi');
  await button('Change note').click();
  await note.fill('After dinner');
  expect(sent).toEqual([]);
  await button('Keep note').click();
  await expect.element(page.getByText('The note could not be changed.')).toBeVisible();
  await button('Keep note').click();
  await expect.element(page.getByText('The note was changed.')).toBeVisible();
  await expect.element(note).not.toBeInTheDocument();
  expect(sent.slice(1)).toEqual([expect.stringMatching(/^PUT 7 .*comment=After(%20|\+)dinner/)]);
});
