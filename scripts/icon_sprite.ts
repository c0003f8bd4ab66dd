import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { fileURLToPath } from 'node:url';
import type { Plugin } from 'vite';
import { imageAssets } from '../src/resources/image_assets.ts';

interface IconSet {
  width?: number;
  height?: number;
  icons: Record<string, { body: string; width?: number; height?: number }>;
  aliases?: Record<string, { parent: string }>;
}

const require = createRequire(import.meta.url);
const sets = new Map<string, IconSet>();

/** Those of which some icon is used. */
export const iconSets = [
  ...new Set(Object.values<string>(imageAssets).map((source) => source.split(':')[0])),
].filter((name) => name !== 'own');

function iconOf(source: string): { body: string; viewBox: string } {
  const [setName, name] = source.split(':');
  if (!sets.has(setName)) sets.set(setName, require(`@iconify-json/${setName}/icons.json`));
  const set = sets.get(setName)!;
  const icon = set.icons[name] ?? set.icons[set.aliases?.[name]?.parent ?? ''];
  if (!icon) throw new Error(`The icon set ${setName} has no icon "${name}"`);
  return {
    body: icon.body,
    viewBox: `0 0 ${icon.width ?? set.width ?? 16} ${icon.height ?? set.height ?? 16}`,
  };
}

function ownPicture(asset: string): { body: string; viewBox: string } {
  const file = new URL(`../${asset.replace('.png', '.svg')}`, import.meta.url);
  const [, attributes = '', body] =
    /<svg([^>]*)>([\s\S]*)<\/svg>/.exec(readFileSync(fileURLToPath(file), 'utf8')) ?? [];
  const viewBox = /viewBox="([^"]+)"/.exec(attributes)?.[1];
  if (!viewBox) throw new Error(`${asset} needs a viewBox`);
  const look = attributes.replace(/(xmlns|viewBox)="[^"]*"/g, '');
  return { body: `<g ${look}>${body}</g>`, viewBox };
}

function sprite() {
  const symbols = Object.entries<string>(imageAssets).map(([asset, source]) => {
    const { body, viewBox } = source === 'own' ? ownPicture(asset) : iconOf(source);
    return `<symbol id="${asset}" viewBox="${viewBox}">${body}</symbol>`;
  });
  return `<svg xmlns="http://www.w3.org/2000/svg">${symbols.join('')}</svg>`;
}

/**
 * All icons and drawings in one file, of which a screen shows parts: they cost no script, and no flicker. The
 * built file is named after its content, so that a browser asks for it once and not for every screen.
 */
export function iconSprite(): Plugin {
  const servedAt = '/images.svg';
  const source = sprite();
  const fileName = `assets/images-${createHash('sha256').update(source).digest('base64url').slice(0, 8)}.svg`;
  return {
    name: 'icon-sprite',
    config: (_, { command }) => ({
      define: { 'import.meta.env.IMAGES': JSON.stringify(command === 'build' ? `/${fileName}` : servedAt) },
    }),
    configureServer: (server) => {
      server.middlewares.use(servedAt, (_, response) => {
        response.setHeader('content-type', 'image/svg+xml').end(sprite());
      });
    },
    generateBundle() {
      this.emitFile({ type: 'asset', fileName, source });
    },
  };
}
