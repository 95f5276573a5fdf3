import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    projects: [
      {
        test: {
          name: 'unit',
          include: ['{packages/*,bridge,main,renderer,shell,scripts}/**/*.test.{ts,tsx}'],
          exclude: ['**/node_modules/**', '**/dist/**'],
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
