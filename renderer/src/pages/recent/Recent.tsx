import type { SnapshotRow } from '@vondrel/bridge';
import { PageLink } from '../../app';
import { RecentList } from '../../archive/recent/RecentList';
import { Card } from '../../ui/Card';
import { FolderIcon } from '../../ui/icons';
import { Page } from '../../ui/Page';
import { useLoaded } from '../../ui/useLoaded';

const SHOWN = 50;

export function Recent() {
  const snapshots = useLoaded(
    (): Promise<SnapshotRow[]> => desk.db.listSnapshots(SHOWN).catch(() => []),
    ['persons', 'snapshots'],
  );
  return (
    <Page
      title="最近打开"
      note={`最近打开过的命盘（共 ${snapshots?.length ?? 0} 个）`}
      layout="column"
      tools={
        <>
          <PageLink page="library">
            <FolderIcon />
            档案库
          </PageLink>
          <PageLink page="chart">→ 排盘</PageLink>
        </>
      }
    >
      <Card title="打开记录">
        <RecentList snapshots={snapshots} />
      </Card>
    </Page>
  );
}
