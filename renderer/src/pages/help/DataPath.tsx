/*
 * Shows the path that the desk bridge reports and copies it on request; the button stays disabled
 * until there is a path.
 */
import { copyExactly } from '../../lib/copyText';
import { useFlash } from '../../ui/useFlash';
import { useLoaded } from '../../ui/useLoaded';

/**
 * Handles the rejection here, so useLoaded gets a promise that resolves either way.
 */
const readPath = () =>
  desk.db.getDataPath().then(
    (answer) => answer.path,
    () => '',
  );

/** Where the database file lies. */
export function DataPath() {
  const path = useLoaded(readPath);
  const [copied, flashCopied] = useFlash(1500);
  // A failed copy is swallowed and the label simply stays as it was.
  const copyPath = () =>
    copyExactly(path ?? '').then(
      () => flashCopied('已复制'),
      () => {},
    );
  return (
    <div className="help-path">
      <code title={path}>{path || '加载中…'}</code>
      <button type="button" className="btn" disabled={!path} onClick={() => void copyPath()}>
        {copied || '复制路径'}
      </button>
      <span className="hint">备份数据请复制该文件</span>
    </div>
  );
}
