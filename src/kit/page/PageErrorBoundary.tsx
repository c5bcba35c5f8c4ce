/*
 * Catches errors thrown while the children are drawn and puts a card with a retry button in their
 * place. React first calls `getDerivedStateFromError`, whose state makes `render` choose the card,
 * and then `componentDidCatch`, which logs. Errors in event handlers or in promises nobody reads
 * while drawing do not arrive here.
 */
import { Button } from '@mantine/core';
import { IconAlertTriangle, IconCloudOff, IconRefresh } from '@tabler/icons-react';
import { Component, type ErrorInfo, type ReactNode } from 'react';
import { errorMessageOf } from '@/shared/errors';
import { MessageCard } from '../lists/MessageCard';

type Props = { children: ReactNode; fallbackTitle?: string; fallbackMessage?: string };
/**
 * The error is wrapped because anything can be thrown, even null or undefined; the object still
 * counts as a failure.
 */
type State = { failure: { error: unknown } | null };

/** A page that fails while it is drawn says so in its place, and can be drawn again without starting the app anew. */
export class PageErrorBoundary extends Component<Props, State> {
  override state: State = { failure: null };

  static getDerivedStateFromError(error: unknown): State {
    return { failure: { error } };
  }

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo) {
    console.error('[PageErrorBoundary]', error, componentStack);
  }

  override render() {
    const { failure } = this.state;
    // Retrying clears `failure` and leads back here: the children are mounted afresh, without
    // their earlier state, and a new error brings the card back.
    if (!failure) return this.props.children;
    // Read when the card is drawn; a connection that returns later does not change the text by
    // itself.
    const isOffline = !navigator.onLine;
    const title = isOffline ? 'Modo offline: dados limitados' : 'Ocorreu um erro ao carregar a tela';
    const message = isOffline
      ? 'Alguns dados só ficam disponíveis com conexão. Tente novamente quando estiver online.'
      : 'Tente novamente. Se o problema persistir, recarregue a página.';
    return (
      <div role="alert" style={{ display: 'grid', placeContent: 'center', minHeight: '70dvh', padding: 16 }}>
        <MessageCard
          icon={isOffline ? IconCloudOff : IconAlertTriangle}
          tone={isOffline ? 'neutral' : 'danger'}
          title={this.props.fallbackTitle ?? title}
          text={
            <>
              {this.props.fallbackMessage ?? message}
              <details style={{ marginTop: 12 }}>
                <summary>Detalhes técnicos</summary>
                <code style={{ overflowWrap: 'anywhere' }}>{errorMessageOf(failure.error)}</code>
              </details>
            </>
          }
          actions={
            <Button
              variant="default"
              leftSection={<IconRefresh size={18} aria-hidden />}
              onClick={() => this.setState({ failure: null })}
            >
              Tentar novamente
            </Button>
          }
        />
      </div>
    );
  }
}
