import { Component, type ReactNode } from 'react';

interface DrawingGuardProps {
  children: ReactNode;
  /** Stands in place of a screen that can't be drawn. */
  otherwise: (retry: () => void) => ReactNode;
}

/** A screen that fails while drawing takes no other with it. The error itself goes to the error reports. */
export class DrawingGuard extends Component<DrawingGuardProps, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override render() {
    if (!this.state.hasFailed) return this.props.children;
    return this.props.otherwise(() => this.setState({ hasFailed: false }));
  }
}
