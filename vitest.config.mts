import os from 'node:os'
import path from 'node:path'
import { defineConfig } from 'vitest/config'

/** Packages of the service can't be loaded into such a world. */
const WITH_SERVICE = 'src/**/live*.test.ts'

// Unit tests run the web halves of the platform in Node.
export default defineConfig({
  resolve: {
    alias: {
      '@': path.resolve(import.meta.dirname, 'src'),
      'react-native': 'react-native-web',
    },
    extensions: ['.web.tsx', '.web.ts', '.web.js', '.tsx', '.ts', '.mjs', '.js', '.json'],
  },
  define: { __DEV__: 'true' },
  test: {
    setupFiles: ['./scripts/testSetup.ts'],
    // Some tests load half of the app, which takes its time on a busy machine.
    testTimeout: 60_000,
    // A single worker, as on a small machine, would put all files into one world.
    maxWorkers: Math.max(2, os.availableParallelism() - 1),
    server: { deps: { inline: [/react-native/, /^expo/, /@expo/] } },
    projects: [
      // Each file has a world of its own without a process of its own, which is a sixth of the work.
      {
        extends: true,
        test: {
          name: 'app',
          pool: 'vmThreads',
          include: ['src/**/*.test.{ts,tsx}'],
          exclude: [WITH_SERVICE],
        },
      },
      { extends: true, test: { name: 'service', include: ['service/**/*.test.ts', WITH_SERVICE] } },
    ],
  },
})
