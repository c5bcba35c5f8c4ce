export const EVIDENCE_BUCKET = 'supervisor-files';

const ADDRESS = new RegExp(`/object/(?:sign|public|authenticated)/${EVIDENCE_BUCKET}/([^?]+)`);

/** Where a file lies, from the address under which it was once kept; null for what lies elsewhere. */
export function storedPathOf(kept: string): string | null {
  const [, path] = ADDRESS.exec(kept) ?? [];
  if (path) return decodeURIComponent(path);
  return /^[a-z][a-z0-9+.-]*:/i.test(kept) ? null : kept;
}

/** Whatever else stands in the column never becomes a link. */
export const isPictureAddress = (kept: string) => /^(https?:|data:image\/(png|jpeg);)/i.test(kept);
