import { useQuery } from '@/backend/queries';
import type { Position } from '@/shared/geo';
import { fetchOsrmRoute } from '@/shared/roads';

/** About a hundred metres: on the move the road is not asked for at each step. */
const rounded = ({ latitude, longitude }: Position) => `${latitude.toFixed(3)},${longitude.toFixed(3)}`;

/** The road through the points; `null` where the service does not tell it. */
export const useRoadRoute = (points: readonly Position[]) =>
  useQuery({
    queryKey: ['rota-estrada', points.map(rounded).join(';')],
    reads: [],
    enabled: points.length > 1,
    staleTime: 10 * 60_000,
    retry: false,
    queryFn: () => fetchOsrmRoute(points),
  });
