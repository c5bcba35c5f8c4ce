import type { ComponentProps } from 'react';
import { Picture } from '@/kit/marks/Picture';
import { useEvidenceAddress } from '../data/evidence';

type Props = Omit<ComponentProps<typeof Picture>, 'src'> & { kept: string | null | undefined };

/** A stored photo, receipt or signature, however long ago it was sent. */
export const EvidencePicture = ({ kept, ...picture }: Props) => (
  <Picture src={useEvidenceAddress(kept).data} {...picture} />
);
