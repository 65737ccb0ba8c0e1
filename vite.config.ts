import { defineConfig } from 'vitest/config'

export default defineConfig({
  build: { target: 'es2022', chunkSizeWarningLimit: 1500 },
  server: { host: '127.0.0.1', port: 5173, strictPort: true },
  test: {
    include: ['{src,server,tests,assets}/**/*.test.ts'],
    exclude: ['tests/browser/**', 'node_modules/**'],
  },
})
