import { Anchor } from '@mantine/core';
import { Link } from 'react-router';
import { useIsAdmin } from '../data/roles';

type Props = {
  /** For those who can't set it themselves: whom to ask for what. */
  ask: string;
  /** What the link does, and where it leads. */
  deed: string;
  to: string;
};

/** Something has to be set first: an administrator is led there, everybody else is told whom to ask. */
export const AdminHint = ({ ask, deed, to }: Props) =>
  useIsAdmin().data ? (
    <Anchor component={Link} to={to}>
      {deed}
    </Anchor>
  ) : (
    ask
  );
