/*
 * Catches errors that React meets while rendering a game's scene and shows a dialog in its place.
 * An error sets the failed flag and is then logged and reported. The flag stays until the reset
 * key changes or the page reloads.
 */
import { Component, type ErrorInfo, type ReactNode } from 'react';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';

interface GameCrashBoundaryProps {
  /** Name of the scene in the log. */
  label: string;
  /** A new value renders the scene again after an error. */
  resetKey: unknown;
  onError?: (error: unknown) => void;
  children: ReactNode;
}

interface State {
  hasFailed: boolean;
  /** The `resetKey` with which the error occurred. */
  resetKey: unknown;
}

/** Error boundary around a game's scene. */
export class GameCrashBoundary extends Component<GameCrashBoundaryProps, State> {
  override state: State = { hasFailed: false, resetKey: this.props.resetKey };

  static getDerivedStateFromError(): Partial<State> {
    return { hasFailed: true };
  }

  /**
   * Runs before each render, also the one after an error, so an equal key must return null or the
   * flag would be lost. The key is kept in state because this static method cannot see the
   * previous props.
   */
  static getDerivedStateFromProps({ resetKey }: GameCrashBoundaryProps, state: State): State | null {
    return Object.is(resetKey, state.resetKey) ? null : { hasFailed: false, resetKey };
  }

  /**
   * Logging belongs here and not in the static method above, which must stay free of side effects.
   */
  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo) {
    console.error(`[GameCrashBoundary:${this.props.label}]`, error, componentStack);
    this.props.onError?.(error);
  }

  override render() {
    if (!this.state.hasFailed) return this.props.children;
    // The dialog cannot be dismissed, since there is no scene behind it to return to.
    return (
      <AppDialog
        open
        onClose={() => {}}
        dismissible={false}
        avatarType={3}
        layer="question"
        title="مشکلی پیش آمد"
      >
        <p className="text-center leading-7 font-bold">
          مشکلی در نمایش صحنه بازی پیش آمد. لطفاً صفحه را رفرش کنید.
        </p>
        <Button3D text="رفرش" color="green" width="100%" className="mt-4" onClick={() => location.reload()} />
      </AppDialog>
    );
  }
}
