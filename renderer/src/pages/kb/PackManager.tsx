import type { PackRow } from '@vondrel/bridge';
import { EmptyState } from '../../ui/EmptyState';
import { Modal } from '../../ui/Modal';
import { DownloadButton } from './DownloadButton';
import { fmtSize, isHere, isInstalled, nameOfPack, type Shelf } from './shelf';
import type { Downloads } from './useDownloads';

interface PackManagerProps {
  shelf: Shelf;
  downloads: Downloads;
  onDelete: (row: PackRow) => void;
  onBrowse: (row: PackRow) => void;
  onClose: () => void;
}

const STATES = { installed: '已装', update: '可更新', available: '未装' };

/** All packs with their versions and sizes. */
export function PackManager(props: PackManagerProps) {
  const { shelf, downloads, onDelete, onBrowse, onClose } = props;
  const { rows, remoteOk } = shelf;
  const here = rows.filter(isHere);
  const size = here.reduce((sum, row) => sum + row.size, 0);
  const away = remoteOk ? '' : ' · 内容源暂不可达（仅本地）';
  return (
    <Modal
      title="分册管理"
      width={620}
      onClose={onClose}
      footer={
        <>
          <p className="hint kb-sum">
            {here.length} 册已装 · 共约 {fmtSize(size)}
            {away}
          </p>
          <button type="button" className="btn" onClick={onClose}>
            关闭
          </button>
        </>
      }
    >
      {rows.length === 0 && (
        <EmptyState text="暂无分册">
          <p className="hint">（内容源发布后自动拉取可用内容包）</p>
        </EmptyState>
      )}
      <ul className="kb-volumes">
        {rows.map((row) => {
          const { id, status, version, localVersion } = row;
          const name = nameOfPack(shelf, id);
          const installed = isInstalled(row);
          return (
            <li key={id}>
              <div>
                <p title={name}>
                  <span>{name}</span>
                  {status === 'update' && <small className="badge badge-brand">新版</small>}
                </p>
                <p className="hint">
                  版本 v{installed ? localVersion : version} · {fmtSize(row.size)} ·{' '}
                  {STATES[status]}
                </p>
              </div>
              {installed ? (
                <button
                  type="button"
                  className="btn btn-danger"
                  disabled={downloads.busyPack !== undefined || !remoteOk}
                  title={
                    remoteOk
                      ? '卸载本册（已收藏条目不受影响，可重新下载）'
                      : '内容源暂不可达：卸载后将无法重新下载（等内容源恢复后再删）'
                  }
                  onClick={() => onDelete(row)}
                >
                  卸载
                </button>
              ) : (
                <DownloadButton
                  packId={id}
                  label={status === 'update' ? '更新' : '下载'}
                  className="btn"
                  downloads={downloads}
                />
              )}
              <button type="button" className="btn" onClick={() => onBrowse(row)}>
                浏览
              </button>
            </li>
          );
        })}
      </ul>
    </Modal>
  );
}
