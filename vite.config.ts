import { defineConfig } from 'vitest/config'

/** The local back end hands the app its development settings; without one the packaged ones hold. */
const backend = `http://127.0.0.1:${process.env.HTTP_PORT ?? 8080}`
const proxy = { '/config/appStatic.json': backend, '/recharge/till': backend }
const page = { host: '127.0.0.1', port: Number(process.env.PAGE_PORT ?? 5173), strictPort: true, proxy }

export default defineConfig({
  build: { target: 'es2022', chunkSizeWarningLimit: 1500 },
  server: page,
  preview: page,
  test: {
    include: ['{src,server,tests,assets}/**/*.test.ts'],
    exclude: ['tests/browser/**', 'node_modules/**'],
  },
})
