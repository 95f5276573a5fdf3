import { Component, type ReactNode } from 'react';
import { reportError } from '../lib/reportError';
import { FailedState } from './EmptyState';
import './Drawable.css';

interface DrawableProps {
  /** If this changes, the children are drawn again. */
  board: unknown;
  /** Called if the board can't be drawn. The caller then shows something else in its place. */
  onBroken?: () => void;
  children: ReactNode;
}

/**
 * Boards that were stored or sent may be malformed. This error boundary keeps them from taking down
 * the page, so that their tab can still be closed.
 */
export class Drawable extends Component<DrawableProps, { board?: unknown; isBroken: boolean }> {
  override state = { board: undefined, isBroken: false };

  static getDerivedStateFromProps({ board }: DrawableProps, state: { board?: unknown }) {
    return board === state.board ? null : { board, isBroken: false };
  }

  static getDerivedStateFromError() {
    return { isBroken: true };
  }

  override componentDidCatch(error: unknown) {
    reportError('chart', error);
    this.props.onBroken?.();
  }

  override render() {
    const { onBroken, children } = this.props;
    if (!this.state.isBroken) return children;
    return (
      !onBroken && (
        <div className="undrawable">
          <FailedState
            text="这张盘的内容有误，无法显示。可以关闭它，其他盘不受影响"
            onRetry={() => this.setState({ isBroken: false })}
          />
        </div>
      )
    );
  }
}
