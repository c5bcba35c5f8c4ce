import { crc32, deflateSync } from 'node:zlib';

const WIDTH = 120;
const HEIGHT = 160;

function chunk(type: string, data: Buffer): Buffer {
  const content = Buffer.concat([Buffer.from(type, 'latin1'), data]);
  const frame = Buffer.alloc(8);
  frame.writeUInt32BE(data.length, 0);
  frame.writeUInt32BE(crc32(content), 4);
  return Buffer.concat([frame.subarray(0, 4), content, frame.subarray(4)]);
}

/** A slip of paper with lines of print, as the address of a picture: the sample has no stored files. */
export function receiptPicture(lines: number): string {
  const head = Buffer.alloc(13);
  head.writeUInt32BE(WIDTH, 0);
  head.writeUInt32BE(HEIGHT, 4);
  head[8] = 8;
  const rows = Buffer.alloc((WIDTH + 1) * HEIGHT, 0xf7);
  for (let y = 0; y < HEIGHT; y++) {
    const start = y * (WIDTH + 1);
    rows[start] = 0;
    const line = Math.floor((y - 14) / 9);
    if (y < 14 || (y - 14) % 9 > 2 || line >= lines + 3) continue;
    // The shop's name stands in the middle; below it each item has its price at the right.
    const inked = (x: number) =>
      line === 0 ? x > 30 && x < 90 : (x > 12 && x < 50 + ((line * 17) % 30)) || (x > 90 && x < 108);
    for (let x = 0; x < WIDTH; x++) if (inked(x)) rows[start + 1 + x] = line === 0 ? 0x30 : 0x80;
  }
  const picture = Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', head),
    chunk('IDAT', deflateSync(rows)),
    chunk('IEND', Buffer.alloc(0)),
  ]);
  return `data:image/png;base64,${picture.toString('base64')}`;
}
