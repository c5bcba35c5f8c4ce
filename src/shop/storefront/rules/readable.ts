const LEAST_CONTRAST = 4.5;

/** How bright people see "#RRGGBB", from 0 to 1; NaN for anything else. */
function luminanceOf(color: string): number {
  const value = /^#[\da-f]{6}$/i.test(color) ? Number.parseInt(color.slice(1), 16) : Number.NaN;
  const [red, green, blue] = [16, 8, 0].map((shift) => {
    const share = (Number.isNaN(value) ? value : (value >> shift) & 255) / 255;
    return share <= 0.03928 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
  }) as [number, number, number];
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

/** Owners choose both colours freely; buttons take them only where everybody can read the text. */
export function isReadableOn(text: string, ground: string): boolean {
  const [dark = 0, light = 0] = [luminanceOf(text), luminanceOf(ground)].sort((a, b) => a - b);
  return (light + 0.05) / (dark + 0.05) >= LEAST_CONTRAST;
}
