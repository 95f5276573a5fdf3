import { EmptyState } from '../../ui/EmptyState';
import { Column } from './Column';
import { isInstalled, type Listed, type PackTab } from './shelf';

interface PackColumnProps {
  tab: PackTab;
  items: readonly Listed[];
  remoteOk: boolean;
  active: string | undefined;
  onPick: (packId: string) => void;
}

const BADGES = { installed: 'badge', update: 'badge badge-brand', available: undefined };

/** The packs of a tab; one of them is shown beside the list. */
export function PackColumn({ tab, items, remoteOk, active, onPick }: PackColumnProps) {
  const isBooks = tab === 'books';
  return (
    <Column title={isBooks ? '书籍' : '词条来源'}>
      {items.length === 0 && (
        <EmptyState text={isBooks ? '暂无书籍' : '暂无可浏览的词条'}>
          <p className="hint">（内容源发布后自动拉取可用内容包）</p>
        </EmptyState>
      )}
      <ul className="kb-packs">
        {items.map(({ id, name, row }) => (
          <li key={id}>
            <button
              type="button"
              className="kb-pack"
              aria-current={id === active}
              title={name}
              onClick={() => onPick(id)}
            >
              <span className="kb-pack-name">{name}</span>
              <span className="kb-pack-facts">
                {row ? (
                  <>
                    <small className={BADGES[row.status]}>
                      {isInstalled(row)
                        ? `v${row.localVersion}`
                        : row.status === 'update'
                          ? '可更新'
                          : '未装'}
                    </small>
                    {!!row.book && <small>全文</small>}
                    {!!row.entries && <small>词条 {row.entries}</small>}
                  </>
                ) : (
                  // Without the content source it is unknown whether the pack was published.
                  <small>{remoteOk ? '内容包尚未发布' : '未装'}</small>
                )}
              </span>
            </button>
          </li>
        ))}
      </ul>
    </Column>
  );
}
