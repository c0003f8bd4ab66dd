import type { Files } from './files';

/** Asks once the person has just tapped something: a browser allows it only then. */
function choose(attributes: { accept: string; capture?: string }): Promise<File | null> {
  const input = Object.assign(document.createElement('input'), { type: 'file', ...attributes });
  return new Promise((resolve) => {
    input.addEventListener('change', () => resolve(input.files?.[0] ?? null));
    input.addEventListener('cancel', () => resolve(null));
    input.click();
  });
}

const downloadMs = 60_000;

export const browserFiles: Files = {
  pickFile: (extensions) => choose({ accept: extensions.map((extension) => `.${extension}`).join(',') }),
  pickImage: (source) =>
    choose({ accept: 'image/*', ...(source === 'camera' && { capture: 'environment' }) }),
  async save(file) {
    const href = URL.createObjectURL(file);
    Object.assign(document.createElement('a'), { href, download: file.name }).click();
    // The browser reads it after the click, and doesn't say when it has.
    setTimeout(() => URL.revokeObjectURL(href), downloadMs);
  },
};
