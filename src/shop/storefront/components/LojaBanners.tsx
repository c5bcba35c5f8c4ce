/*
 * Shows one campaign at a time, as an image with a caption or, where it has no image, as text on
 * the campaign's colours. The only state is a position; the list, the banner on show and the dots
 * are worked out from it at each render. The arrows count from the place on show and wrap at both
 * ends: with three banners, going back from 0 gives (0 + 3 - 1) % 3 = 2.
 */
import { ActionIcon } from '@mantine/core';
import { IconChevronLeft, IconChevronRight } from '@tabler/icons-react';
import { useState } from 'react';
import type { StoreCampaign } from '../data/shopRows';
import styles from './LojaBanners.module.css';

/**
 * Pixels. A name that is not listed here gets 160 below, the same as grande.
 */
const heights: Record<string, number> = { pequeno: 80, medio: 120, grande: 160 };

export function LojaBanners({ campanhas }: { campanhas: readonly StoreCampaign[] }) {
  const [position, setPosition] = useState(0);
  // An image is enough whatever the tipo; without one, only tipo 'banner' gets in.
  const banners = campanhas.filter(({ banner_url, tipo }) => banner_url || tipo === 'banner');
  // The list may shrink after a turn: position 4 among three banners lands on 1. The 1 in Math.max
  // avoids a remainder by zero, which would be NaN.
  const place = position % Math.max(1, banners.length);
  const banner = banners[place];
  if (!banner) return null;
  const off = banner.desconto_percentual > 0 && (
    <strong className={styles.off}>{banner.desconto_percentual}% OFF</strong>
  );
  return (
    <section
      className={styles.banner}
      aria-label="Campanhas"
      data-many={banners.length > 1 || undefined}
      style={{
        height: heights[banner.altura_banner] ?? 160,
        background: banner.cor_fundo,
        color: banner.cor_texto || '#FFFFFF',
      }}
    >
      {banner.banner_url ? (
        <>
          <img src={banner.banner_url} alt={banner.titulo} />
          <div className={styles.caption}>
            <span>{banner.titulo}</span> {off}
          </div>
        </>
      ) : (
        <>
          <h2>{banner.titulo}</h2>
          {banner.descricao && <p>{banner.descricao}</p>}
          {off}
        </>
      )}
      {banners.length > 1 && (
        <>
          <ActionIcon
            className={styles.turn}
            style={{ left: 4 }}
            variant="transparent"
            aria-label="Campanha anterior"
            onClick={() => setPosition((place + banners.length - 1) % banners.length)}
          >
            <IconChevronLeft aria-hidden />
          </ActionIcon>
          <ActionIcon
            className={styles.turn}
            style={{ right: 4 }}
            variant="transparent"
            aria-label="Próxima campanha"
            onClick={() => setPosition((place + 1) % banners.length)}
          >
            <IconChevronRight aria-hidden />
          </ActionIcon>
          <span className={styles.dots} aria-hidden>
            {banners.map(({ id }) => (
              <span key={id} data-current={id === banner.id || undefined} />
            ))}
          </span>
        </>
      )}
    </section>
  );
}
