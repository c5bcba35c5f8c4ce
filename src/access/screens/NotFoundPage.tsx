/*
 * Shows the 404 message for an unknown address and logs the path; the way home is a plain link,
 * which loads the app anew.
 */
import { Button } from '@mantine/core';
import { IconMapQuestion } from '@tabler/icons-react';
import { useEffect } from 'react';
import { useLocation } from 'react-router';
import { MessageScreen } from '@/kit/lists/MessageCard';

export function NotFoundPage() {
  const { pathname } = useLocation();
  // Keyed on the path, so a mere re-render does not log again.
  useEffect(() => {
    console.error('404 Error: User attempted to access non-existent route:', pathname);
  }, [pathname]);

  return (
    <MessageScreen
      icon={IconMapQuestion}
      title="404"
      text="Oops! Page not found"
      actions={
        <Button component="a" href="/" variant="light">
          Return to Home
        </Button>
      }
    />
  );
}
