import type { Plugin } from 'vite';

/** Names at /later-parts.json the scripts and styles that the app loads on first use, so that it can save them before. */
export function laterParts(): Plugin {
  return {
    name: 'later-parts',
    generateBundle(_options, bundle) {
      const parts = Object.values(bundle)
        .filter((file) =>
          file.type === 'chunk' ? !file.isEntry : /\/(?!index-)[^/]+\.css$/.test(file.fileName),
        )
        .map(({ fileName }) => `/${fileName}`);
      this.emitFile({ type: 'asset', fileName: 'later-parts.json', source: JSON.stringify(parts) });
    },
  };
}
