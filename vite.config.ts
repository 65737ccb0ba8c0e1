import { defineConfig } from 'vitest/config'

/** The local back end hands the app its development settings; without one the packaged ones hold. */
const backend = `http://127.0.0.1:${process.env.HTTP_PORT ?? 8080}`
const proxy = { '/config/appStatic.json': backend, '/recharge/till': backend }

export default defineConfig({
  build: { target: 'es2022', chunkSizeWarningLimit: 1500 },
  server: { host: '127.0.0.1', port: 5173, strictPort: true, proxy },
  preview: { host: '127.0.0.1', port: 5173, strictPort: true, proxy },
  test: {
    include: ['{src,server,tests,assets}/**/*.test.ts'],
    exclude: ['tests/browser/**', 'node_modules/**'],
  },
})
