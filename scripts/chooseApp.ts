import type { Plugin, Rollup } from 'vite';
import { VISITOR_ADDRESS } from '../src/shared/visitorPaths.ts';

const OWN_FILES =
  /[ \t]*<(?:script type="module"[^>]* src="\/(?:assets|src)\/[^"]*"><\/script>|link rel="(?:modulepreload|stylesheet)"[^>]*>)\n?/g;

type Built = Rollup.OutputBundle;

/** A script with all that it imports before it runs, or also with what it asks for as soon as it does. */
export function filesBefore(bundle: Built, entry: string, next?: RegExp): Rollup.OutputChunk[] {
  const found = new Set<Rollup.OutputChunk>();
  const add = (name: string) => {
    const file = bundle[name];
    if (file?.type !== 'chunk' || found.has(file)) return;
    found.add(file);
    file.imports.forEach(add);
  };
  for (const file of Object.values(bundle)) {
    if (file.type !== 'chunk' || !file.isEntry || file.name !== entry) continue;
    add(file.fileName);
    if (next) file.dynamicImports.filter((name) => next.test(name)).forEach(add);
  }
  return [...found];
}

// In single quotes: the worker saves for the salesperson what the page names in double ones.
const scriptTag = (address: string, when = '') =>
  `<script type='module'${when} crossorigin src='${address}'></script>`;
const styleTag = (address: string) => `<link rel='stylesheet' crossorigin href='${address}'>`;

function visitorTags(bundle: Built | undefined): string {
  if (!bundle) return scriptTag('/src/app/visitors/main.ts');
  const chunks = filesBefore(bundle, 'visitors', /\/start-/);
  const styles = new Set(chunks.flatMap(({ viteMetadata }) => [...(viteMetadata?.importedCss ?? [])]));
  return [
    ...chunks.map(({ fileName, isEntry }) =>
      // At once: any other script waits for the styles.
      isEntry
        ? scriptTag(`/${fileName}`, ' async')
        : `<link rel='modulepreload' crossorigin href='/${fileName}'>`,
    ),
    ...[...styles].map((name) => styleTag(`/${name}`)),
  ].join('');
}

const asText = (tags: string) => `\`${tags.replaceAll('</script>', '<\\/script>')}\``;

/**
 * One page answers at every address, and its scripts belong to the salesperson. Written while the page is read, tags
 * are fetched as early as those of the page itself, and a visitor downloads his own only.
 */
export function chooseApp(): Plugin {
  return {
    name: 'choose-app',
    // For the worker, which stands alone and can share no module with the app.
    config: () => ({ define: { __VISITOR_ADDRESS__: JSON.stringify(VISITOR_ADDRESS.source) } }),
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle, path }) {
        if (path !== '/index.html') return html;
        const own = html.match(OWN_FILES)?.map((tag) => tag.trim()) ?? [];
        if (own.length === 0) throw new Error('index.html names no script of the app.');
        const choice = `<script>
      document.write(
        ${VISITOR_ADDRESS}.test(location.pathname)
          ? ${asText(visitorTags(bundle))}
          : ${asText(own.join(''))},
      );
    </script>\n`;
        // Where the first one stood: scripts of modules wait for the page anyway.
        const place = html.search(OWN_FILES);
        return `${html.slice(0, place)}    ${choice}${html.slice(place).replace(OWN_FILES, '')}`;
      },
    },
  };
}
