import path from 'node:path';
import react from '@vitejs/plugin-react';
import { defineConfig, type Plugin } from 'vite';
import { LOWEST_VERSION } from '../shell/src/browser/lowestVersion.ts';

/** The first frame waits for the script of the page, which puts on the stored skin. */
const firstFrameWaits: Plugin = {
  name: 'first-frame-waits',
  transformIndexHtml: (html) =>
    html.replace('<script type="module" ', '<script type="module" blocking="render" '),
};

export default defineConfig({
  root: import.meta.dirname,
  plugins: [react(), firstFrameWaits],
  build: {
    outDir: '../dist/pages',
    // Windows that are open keep finding the files that they were built with.
    emptyOutDir: false,
    target: `chrome${LOWEST_VERSION}`,
    chunkSizeWarningLimit: 4000,
    rolldownOptions: {
      input: ['index.html', 'float-window.html', 'answers.html'].map((name) =>
        path.join(import.meta.dirname, name),
      ),
    },
  },
});
