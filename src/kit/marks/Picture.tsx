import { IconPhoto, type TablerIcon } from '@tabler/icons-react';
import { type CSSProperties, useState } from 'react';
import styles from './Picture.module.css';

type Props = {
  src: string | null | undefined;
  /** Empty where the text beside it already names the thing. */
  alt: string;
  /** Pixels of a square, or give `width` and `height`. */
  size?: number;
  width?: CSSProperties['width'];
  height?: CSSProperties['height'];
  fit?: 'cover' | 'contain';
  /** Shown when there is no image, or it cannot be loaded. */
  fallback?: TablerIcon;
  /** The fallback pulses in its place until the image has come. */
  fadesIn?: boolean;
};

/** An image that keeps its place while it loads and when it is missing. */
export function Picture({
  src,
  alt,
  size = 56,
  width = size,
  height = size,
  fit = 'cover',
  fallback,
  fadesIn,
}: Props) {
  const [brokenSrc, setBrokenSrc] = useState<string | null>(null);
  const [loadedSrc, setLoadedSrc] = useState<string | null>(null);
  const Fallback = fallback ?? IconPhoto;
  const isShown = src && src !== brokenSrc;
  const isComing = fadesIn && isShown && src !== loadedSrc;
  return (
    <span className={styles.picture} style={{ width, height }}>
      {isShown && (
        <img
          src={src}
          alt={alt}
          loading="lazy"
          style={{ objectFit: fit }}
          data-coming={isComing || undefined}
          onLoad={fadesIn ? () => setLoadedSrc(src) : undefined}
          onError={() => setBrokenSrc(src)}
        />
      )}
      {(!isShown || isComing) && (
        <Fallback
          size={Math.min(size * 0.45, 40)}
          stroke={1.5}
          data-coming={isComing || undefined}
          {...(alt && !isShown ? { role: 'img', 'aria-label': alt } : { 'aria-hidden': true })}
        />
      )}
    </span>
  );
}
