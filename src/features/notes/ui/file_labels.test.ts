import { expect, test } from 'vitest';
import { fileSize } from './file_labels';

test.each([
  [1023, '1023 B'],
  [1536, '2 KB'],
  [1_048_575, '1024 KB'],
  [1_048_576, '1 MB'],
])('%i bytes are %s', (bytes, size) => {
  expect(fileSize(bytes)).toBe(size);
});
