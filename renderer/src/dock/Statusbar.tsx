import { useApp } from '../app';
import { Notices } from './Notices';
import './statusbar.css';

interface StatusbarProps {
  /** Short descriptions of the chart on screen. */
  labels: readonly string[];
  /** The size of the board in percent of its size in the default window. */
  zoom: number;
}

export function Statusbar({ labels, zoom }: StatusbarProps) {
  const user = useApp((app) => app.user);
  const userReady = useApp((app) => app.userReady);
  return (
    <footer className="bar statusbar">
      {labels.map((label, index) => (
        <span key={index}>{label}</span>
      ))}
      <button
        type="button"
        title="点击恢复默认窗口大小（盘面 100%）"
        onClick={() => void desk.window.restoreSize()}
      >
        缩放 {zoom}%
      </button>
      <span className="statusbar-user">
        {user && (
          <>
            已登录 · <span translate="no">{user.nickname}</span>
          </>
        )}
        {!user && userReady && '本地数据 · 未登录'}
      </span>
      <Notices />
    </footer>
  );
}
