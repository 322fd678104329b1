import path from 'node:path'
import { defineConfig } from 'vitest/config'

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
    include: ['src/**/*.test.{ts,tsx}', 'service/**/*.test.ts'],
    setupFiles: ['./scripts/testSetup.ts'],
    // Some tests load half of the app, which takes its time on a busy machine.
    testTimeout: 20_000,
    server: { deps: { inline: [/react-native/, /^expo/, /@expo/] } },
  },
})
