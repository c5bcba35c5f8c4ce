const clean = (part: string) =>
  part
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .replace(/[^A-Za-z0-9._-]+/g, '-')
    // A part made of points alone would lead out of its folder.
    .replace(/^\.+$/, '-') || '-';

/** The name of a stored file from the names of its folders and its own. The storage refuses most other signs. */
export const objectName = (...parts: readonly string[]) => parts.map(clean).join('/');
