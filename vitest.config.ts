import { defineConfig } from 'vitest/config';

/** Tests that can't run on Windows, and why. */
const NOT_ON_WINDOWS = [
  // They replace other programs with Unix shell scripts.
  'shell/src/boxes/linux.test.ts',
  'shell/src/boxes/mac.test.ts',
  'e2e/main/start.test.ts',
  // The lock of a browser profile is a symbolic link, which Windows doesn't use.
  'shell/src/browser/profile.test.ts',
  // It renames and replaces files while they are open.
  'main/db/moved.test.ts',
  // It finds and kills processes as on Unix.
  'e2e/main/package.test.ts',
];
const leftOut = process.platform === 'win32' ? NOT_ON_WINDOWS : [];

export default defineConfig({
  test: {
    projects: [
      {
        test: {
          name: 'unit',
          include: ['{packages/*,bridge,main,service,renderer,shell,scripts}/**/*.test.{ts,tsx}'],
          exclude: ['**/node_modules/**', '**/dist/**', ...leftOut],
          // The long ones go through whole centuries; a busy machine takes its time.
          testTimeout: 60_000,
          expect: { poll: { timeout: 20_000 } },
        },
      },
      {
        test: {
          name: 'e2e',
          include: ['e2e/**/*.test.ts'],
          exclude: ['**/node_modules/**', ...leftOut],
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
