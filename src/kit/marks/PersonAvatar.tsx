import { Avatar } from '@mantine/core';
import { initialsOf } from '@/shared/text';

type Props = { name: string; src?: string | null; size?: number };

/** A photo, or the initials. Decorative: the name stands beside it. */
export const PersonAvatar = ({ name, src, size = 40 }: Props) => (
  <Avatar
    src={src}
    alt=""
    size={size}
    style={{ flex: 'none' }}
    radius="xl"
    color="accent"
    variant="light"
    aria-hidden
  >
    {initialsOf(name) || '?'}
  </Avatar>
);
