import type { Plugin } from 'vite';
import { filesBefore } from './chooseApp.ts';

/** Names at /later-parts.json the app's scripts and styles, most of them loaded on first use, so that it can save them before. */
export function laterParts(): Plugin {
  return {
    name: 'later-parts',
    generateBundle(_options, bundle) {
      const found = new Set(filesBefore(bundle, 'index').map(({ fileName }) => fileName));
      for (const name of found) {
        const file = bundle[name];
        if (file?.type === 'chunk')
          for (const next of [...file.imports, ...file.dynamicImports]) found.add(next);
      }
      const parts = Object.values(bundle)
        .filter((file) =>
          file.type === 'chunk'
            ? found.has(file.fileName)
            : /\/(?!visitors-|start-)[^/]+\.css$/.test(file.fileName),
        )
        .map(({ fileName }) => `/${fileName}`);
      this.emitFile({ type: 'asset', fileName: 'later-parts.json', source: JSON.stringify(parts) });
    },
  };
}
