import type { Plugin } from 'vite';
import { filesBefore } from './chooseApp.ts';

/**
 * Asks the browser to compile the whole main script while it loads, and to keep all of that for the next start.
 * Otherwise a slow phone compiles half of it anew, function by function, each time the home page is drawn.
 */
export function compileAhead(): Plugin {
  return {
    name: 'compile-ahead',
    enforce: 'post',
    generateBundle: {
      // The mark counts in the first line only, so nothing may be put before it later.
      order: 'post',
      handler(_options, bundle) {
        for (const file of filesBefore(bundle, 'index')) {
          file.code = `//# allFunctionsCalledOnLoad\n${file.code}`;
        }
      },
    },
  };
}
