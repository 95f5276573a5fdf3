import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    projects: [
      {
        test: {
          name: 'unit',
          include: ['{packages/*,bridge,main,service,renderer,shell,scripts}/**/*.test.{ts,tsx}'],
          exclude: ['**/node_modules/**', '**/dist/**'],
          // The long ones go through whole centuries; a busy machine takes its time.
          testTimeout: 60_000,
          expect: { poll: { timeout: 20_000 } },
        },
      },
      {
        test: {
          name: 'e2e',
          include: ['e2e/**/*.test.ts'],
          globalSetup: 'e2e/harness/setUp.ts',
          // Each file runs a browser of its own.
          maxWorkers: 4,
          testTimeout: 60_000,
          hookTimeout: 60_000,
          // As patient as a locator is.
          expect: { poll: { timeout: 20_000 } },
        },
      },
      {
        test: {
          name: 'bench',
          include: ['{packages/*,bridge,main,renderer,shell,e2e}/**/*.bench.ts'],
          exclude: ['**/node_modules/**', '**/dist/**'],
          fileParallelism: false,
          testTimeout: 600_000,
          disableConsoleIntercept: true,
        },
      },
    ],
  },
});
