import { Component, type ErrorInfo, type ReactNode } from 'react';
import { asShown } from '../lib/chinese/display';
import { copyExactly } from '../lib/copyText';
import { writeLog } from '../lib/reportError';
import './ErrorBoundary.css';

interface Props {
  children: ReactNode;
  /**
   * Called after a failure. Opens another page if this one has failed before, and then returns
   * true.
   */
  escape?: (error: Error) => boolean;
}

interface Caught {
  error: Error | null;
}

/** Shows an error message and a way back if its children fail to render. */
export class ErrorBoundary extends Component<Props, Caught> {
  override state: Caught = { error: null };

  static getDerivedStateFromError(thrown: unknown): Caught {
    return { error: thrown instanceof Error ? thrown : new Error(String(thrown)) };
  }

  override componentDidCatch(error: Error, { componentStack }: ErrorInfo) {
    const detail = error.stack ?? error.message;
    writeLog('error', `[ErrorBoundary] ${detail}\n${componentStack ?? ''}`);
    // Building the same page again would fail again, so another one is opened.
    if (this.props.escape?.(error)) this.build();
  }

  /** Renders the children again from scratch. */
  build = () => this.setState({ error: null });

  override render() {
    const { error } = this.state;
    return error ? <Recovery message={error.message} onBack={this.build} /> : this.props.children;
  }
}

function Recovery({ message, onBack }: { message: string; onBack: () => void }) {
  return (
    <main className="recovery">
      <h1>界面出现问题</h1>
      <p className="selectable">{message}</p>
      <div>
        <button type="button" className="btn" onClick={() => void copyDiagnostics()}>
          复制诊断信息
        </button>
        <button type="button" className="btn btn-primary" onClick={onBack}>
          返回
        </button>
      </div>
    </main>
  );
}

/** Uses `alert`, because the application's own dialogs are part of the tree that failed. */
async function copyDiagnostics(): Promise<void> {
  try {
    await copyExactly(await desk.log.exportInfo());
    window.alert(asShown('诊断信息已复制到剪贴板，请粘贴发给开发者'));
  } catch {
    window.alert(asShown('复制失败，请直接联系开发者'));
  }
}
