import { Component, type ReactNode } from 'react';

interface PagerPageProps {
  isShown: boolean;
  children: ReactNode;
}

interface State {
  wasShown: boolean;
  failure: { error: unknown } | null;
}

/** A page that fails beside the shown one, such as by a lost connection, begins anew when the player gets there. */
export class PagerPage extends Component<PagerPageProps, State> {
  override state: State = { wasShown: false, failure: null };

  static getDerivedStateFromError(error: unknown): Partial<State> {
    return { failure: { error } };
  }

  static getDerivedStateFromProps({ isShown }: PagerPageProps, { wasShown }: State): Partial<State> | null {
    if (isShown === wasShown) return null;
    return isShown ? { wasShown: true, failure: null } : { wasShown: false };
  }

  override render() {
    const { failure } = this.state;
    // Handled by the route's error page, which offers a retry.
    if (failure && this.props.isShown) throw failure.error;
    return failure ? null : this.props.children;
  }
}
