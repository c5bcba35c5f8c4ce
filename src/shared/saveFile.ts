/** Hands a file made by the app to the user, under this name. */
export function saveFile(name: string, content: BlobPart, type: string) {
  const address = URL.createObjectURL(new Blob([content], { type }));
  const link = document.createElement('a');
  link.href = address;
  link.download = name;
  link.click();
  // Some browsers begin to read only after this event is over.
  setTimeout(() => URL.revokeObjectURL(address), 10_000);
}
