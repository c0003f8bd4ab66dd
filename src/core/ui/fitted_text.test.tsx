import { expect, test } from 'vitest';
import { render } from 'vitest-browser-react';
import '@/app.css';
import { FittedText } from './fitted_text';

test.each([
  'Settings',
  'Health data and watch',
  'Gezondheidsgegevens en horloge, met een lange uitleg erbij',
])('%s fits into its width, however long its words are', async (text) => {
  const { container } = await render(
    <div style={{ width: 150 }}>
      <FittedText className="text-24" text={text} />
    </div>,
  );
  const box = container.querySelector('span')!;
  await expect.poll(() => box.scrollWidth - box.clientWidth).toBeLessThanOrEqual(0);
});
