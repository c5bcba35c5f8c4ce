import { useEffect, useState } from 'react';
import { watchPosition } from '@/shared/device';
import type { Position } from '@/shared/geo';

/** Where the salesperson is, while the screen is open; null until the device knows. */
export function useWatchedPosition(): Position | null {
  const [position, setPosition] = useState<Position | null>(null);
  useEffect(() => watchPosition(setPosition), []);
  return position;
}
