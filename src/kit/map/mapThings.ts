import type { ReactNode } from 'react';
import type { Position } from '@/shared/geo';

/** A point on the map. Colours are hexadecimal: they are drawn on a canvas, which knows no variables. */
export type MapMarker = {
  id: string;
  position: Position;
  color: string;
  /** Across, in pixels; 28 when left out. */
  size?: number;
  /** A number or one sign. */
  text?: string | number;
  border?: string;
  borderWidth?: number;
  shape?: 'circle' | 'square';
  /** Ringed, as what is chosen. */
  isMarked?: boolean;
  /** Drawn above the others. */
  isAbove?: boolean;
};

/** A line or, with `isArea`, the polygon that it encloses. */
export type MapShape = {
  id: string;
  points: readonly Position[];
  color: string;
  isArea?: boolean;
  width?: number;
  opacity?: number;
  /** As in "8, 6". */
  dash?: string;
  fill?: string;
  fillOpacity?: number;
  /** Follows the pointer; its lines stand under each other. */
  tooltip?: readonly string[];
};

export type MapProps = {
  /** What the map shows, for assistive technology. */
  label: string;
  /** A number of pixels, or any length of CSS. */
  height?: number | string;
  markers?: readonly MapMarker[];
  shapes?: readonly MapShape[];
  /** The view is fitted to markers and lines when they first appear, and again whenever this changes. */
  fitKey?: string | number;
  /** Space around what is fitted, in pixels, and how near it may come. */
  fitPadding?: number;
  fitMaxZoom?: number;
  /** Brings one place to the centre, at this zoom or the present nearer one. */
  focus?: { position: Position; zoom: number } | null;
  /** Where a map without markers opens. */
  start?: { position: Position; zoom: number };
  /** What a pressed marker tells. React draws it: names that hold markup stay text. */
  popupOf?: (id: string) => ReactNode;
  onPopupClose?: (id: string) => void;
  onMarkerClick?: (id: string) => void;
  onMapClick?: (position: Position) => void;
  /** Dragging draws a rectangle in place of moving the map. */
  isSelecting?: boolean;
  /** The markers inside the rectangle, edges included; `contains` tells it of places that are not drawn. */
  onSelect?: (ids: string[], contains: (position: Position) => boolean) => void;
  /** Stands over the map, such as a bar for what is selected. */
  children?: ReactNode;
};
