import { Component, type ReactNode } from 'react';

interface PreviewErrorBoundaryProps {
  fallback: ReactNode;
  children: ReactNode;
}

/** Shows the fallback once its content has failed; give it a new `key` to try again. */
export class PreviewErrorBoundary extends Component<PreviewErrorBoundaryProps, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override render() {
    return this.state.hasFailed ? this.props.fallback : this.props.children;
  }
}
