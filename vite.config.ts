import { fileURLToPath } from 'node:url';
import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vitest/config';
import application from './package.json' with { type: 'json' };
import { buildSettings } from './scripts/build_settings.ts';
import { componentTests } from './scripts/component_tests.ts';
import { iconSprite } from './scripts/icon_sprite.ts';
import { notices } from './scripts/notices.ts';
import { offlineShell } from './scripts/offline_shell.ts';
import { pdfDecoders } from './scripts/pdf_decoders.ts';
import { pictureFirst } from './scripts/picture_first.ts';
import { textsAsData } from './scripts/texts_as_data.ts';

const at = (path: string) => fileURLToPath(new URL(path, import.meta.url));

// The simulated phones belong to development and demonstrations: `--mode demo` builds them too.
const pages = (mode: string) => [
  'index.html',
  'passive.html',
  ...(mode === 'production'
    ? []
    : ['simulated.html', 'simulated_passive.html', 'simulated_push.html', 'simulator.html']),
];

/**
 * The first screens are loaded with all their parts at once. To name the parts of the others too would make every
 * start longer: they are found step by step, in the store that the service worker has filled.
 */
const namedParts = (name: string, parts: string[], { hostType }: { hostType: 'html' | 'js' }) =>
  hostType === 'html' || /\/(splash|login|home)/.test(name)
    ? parts
    : parts.filter((part) => part.endsWith('.css'));

const testProject = (name: string, include: string, more = {}) => ({
  extends: true as const,
  test: { name, include: [include], ...more },
});

const licences = notices();

export default defineConfig(({ mode }) => ({
  plugins: [
    buildSettings(),
    react(),
    tailwindcss(),
    iconSprite(),
    textsAsData(),
    pictureFirst(),
    pdfDecoders(),
    offlineShell(mode, [licences.collect()]),
    licences.collect(),
    licences.write,
    licences.placeholder,
  ],
  worker: { plugins: () => [licences.collect()] },
  resolve: { alias: { '@': at('./src'), '@assets': at('./assets') } },
  define: {
    'import.meta.env.APP_NAME': JSON.stringify(application.name),
    'import.meta.env.APP_VERSION': JSON.stringify(application.version),
  },
  build: {
    outDir: mode === 'production' ? 'dist/app' : `dist/${mode}`,
    emptyOutDir: true,
    target: 'es2023',
    modulePreload: { resolveDependencies: namedParts },
    rolldownOptions: {
      input: pages(mode),
      // The log and the errors name classes. The names of functions would cost every start some 8 kB.
      output: {
        keepNames: true,
        minify: { compress: true, codegen: true, mangle: { keepNames: { class: true, function: false } } },
      },
    },
  },
  test: {
    // The application's log is of use where a test fails.
    silent: 'passed-only',
    // A busy machine is slow, and right all the same.
    testTimeout: 60_000,
    expect: { poll: { timeout: 20_000 } },
    projects: [
      testProject('unit', '{src,host,demo,simulator,scripts}/**/*.test.ts'),
      testProject('components', 'src/**/*.test.tsx', { browser: componentTests() }),
      testProject('journeys', 'e2e/**/*.test.ts', {
        // A step fails after half a minute, here as in the browser.
        expect: { poll: { timeout: 30_000 } },
        testTimeout: 300_000,
        hookTimeout: 120_000,
        // A click may meet a browser that is late. What must never be lost is tested without a second chance.
        retry: 1,
        globalSetup: './e2e/build_pages.ts',
      }),
    ],
  },
}));
