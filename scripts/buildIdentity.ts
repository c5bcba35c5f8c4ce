import type { Plugin } from 'vite';

/**
 * Compiles the build's time into the bundle and serves the very same text at /version.json, so that an
 * open app can tell whether the site has moved on.
 */
export function buildIdentity(): Plugin {
  const buildTime = new Date().toISOString();
  const versionFile = JSON.stringify({ version: buildTime, buildTime });
  return {
    name: 'build-identity',
    config: () => ({ define: { __BUILD_ID__: JSON.stringify(buildTime) } }),
    configureServer(server) {
      server.middlewares.use('/version.json', (_request, response) => {
        response.setHeader('content-type', 'application/json');
        response.setHeader('cache-control', 'no-store');
        response.end(versionFile);
      });
    },
    generateBundle() {
      this.emitFile({ type: 'asset', fileName: 'version.json', source: versionFile });
    },
  };
}
