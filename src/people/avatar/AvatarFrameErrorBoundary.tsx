/*
 * Catches what its children throw while rendering and draws nothing in their place, so the tree
 * around them stays mounted. The failed state is never reset, so another attempt needs a new
 * instance, for example through a changed key.
 */
import { Component, type ErrorInfo, type ReactNode } from 'react';

interface State {
  failed: boolean;
}

/** Shows the avatar without a frame when rendering the frame throws. */
export class AvatarFrameErrorBoundary extends Component<{ children: ReactNode }, State> {
  override state: State = { failed: false };

  static getDerivedStateFromError(): State {
    return { failed: true };
  }

  override componentDidCatch(error: unknown, info: ErrorInfo) {
    console.error('[AvatarFrameOverlay] frame unavailable', error, info.componentStack);
  }

  override render() {
    return this.state.failed ? null : this.props.children;
  }
}
