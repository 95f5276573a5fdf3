import { errMsg, type SnapshotRow } from '@vondrel/bridge';
import { PageLink } from '../../app';
import { RecentList } from '../../archive/recent/RecentList';
import { Card } from '../../ui/Card';
import { FailedState } from '../../ui/EmptyState';
import { FolderIcon } from '../../ui/icons';
import { Page } from '../../ui/Page';
import { useReloaded } from '../../ui/useLoaded';

const SHOWN = 50;

interface Loaded {
  snapshots: readonly SnapshotRow[];
  failure?: string;
}

const load = (): Promise<Loaded> =>
  desk.db.listSnapshots(SHOWN).then(
    (snapshots) => ({ snapshots }),
    (error: unknown) => ({ snapshots: [], failure: `读取打开记录失败：${errMsg(error)}` }),
  );

export function Recent() {
  const [loaded, reload] = useReloaded(load, ['persons', 'snapshots']);
  return (
    <Page
      title="最近打开"
      note={loaded && !loaded.failure ? `最近打开过的命盘（共 ${loaded.snapshots.length} 个）` : ''}
      layout="column"
      tools={
        <>
          <PageLink page="library" className="btn btn-bare">
            <FolderIcon />
            档案库
          </PageLink>
          <PageLink page="chart" className="btn btn-bare">
            → 排盘
          </PageLink>
        </>
      }
    >
      <Card title="打开记录">
        {loaded?.failure ? (
          <FailedState text={loaded.failure} onRetry={reload} />
        ) : (
          <RecentList snapshots={loaded?.snapshots} />
        )}
      </Card>
    </Page>
  );
}
