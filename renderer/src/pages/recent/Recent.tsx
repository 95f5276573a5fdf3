import type { SnapshotRow } from '@vondrel/bridge';
import { useLoaded } from '../../ui/useLoaded';
import { PageHead } from '../../ui/PageHead';
import { PageLink } from '../../app';
import { RecentList } from '../../archive/recent/RecentList';
import './Recent.css';

const SHOWN = 50;

export function Recent() {
  const snapshots = useLoaded((): Promise<SnapshotRow[]> =>
    desk.db.listSnapshots(SHOWN).catch(() => []),
  );
  return (
    <div className="recent">
      <div className="recent-column">
        <PageHead title="最近打开" note={`最近打开过的命盘（共 ${snapshots?.length ?? 0} 个）`}>
          <PageLink page="library">🗂 档案库</PageLink>
          <PageLink page="chart">→ 排盘</PageLink>
        </PageHead>
        <section className="card">
          <h2 className="card-title">打开记录</h2>
          <RecentList snapshots={snapshots} />
        </section>
      </div>
    </div>
  );
}
