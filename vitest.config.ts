import { defineConfig } from 'vitest/config';

/** Nothing is drawn in these tests, and loading two thousand icons takes them a quarter of a minute. */
const withoutIcons = {
  name: 'without-icons',
  enforce: 'pre' as const,
  resolveId: (id: string) => (id === '@lucide/angular' ? '\0no-icons' : undefined),
  load: (id: string) => (id === '\0no-icons' ? 'export {}' : undefined),
};

export default defineConfig({
  test: {
    projects: [
      {
        // Angular's services are classes with decorators.
        oxc: { decorator: { legacy: true } },
        plugins: [withoutIcons],
        test: {
          name: 'unit',
          include: ['{domain,backend,host,web,scripts}/**/*.test.ts'],
          testTimeout: 20_000,
        },
      },
      {
        test: {
          name: 'e2e',
          include: ['e2e/**/*.test.ts'],
          testTimeout: 120_000,
          hookTimeout: 120_000,
          fileParallelism: false,
        },
      },
    ],
  },
});
