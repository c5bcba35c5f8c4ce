/** A pack with its name on the label. */
export function packPicture(name: string) {
  const word = name.split(' ')[0]!;
  // The same word gets the same colour each time. For "Suco" the letter codes add up to 410, times
  // 7 is 2870, which leaves a hue of 350.
  const hue = [...word].reduce((sum, letter) => sum + letter.charCodeAt(0) * 7, 0) % 360;
  return `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 120"><rect x="26" y="8" width="68" height="104" rx="9" fill="hsl(${hue} 55% 45%)"/><rect x="26" y="46" width="68" height="34" fill="#fff"/><text x="60" y="67" font-family="sans-serif" font-size="11" font-weight="700" text-anchor="middle">${word}</text></svg>`,
  )}`;
}
