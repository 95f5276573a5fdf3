/*
 * Lists the charts opened last, with links to the archive and to the chart page.
 */
import { PageLink } from '../../app';
import { RecentList } from '../../archive/recent/RecentList';
import { Card } from '../../ui/Card';
import { FolderIcon } from '../../ui/icons';
import { Page } from '../../ui/Page';
import { useLoading } from '../../ui/useLoading';
import { WhenLoaded } from '../../ui/WhenLoaded';

/**
 * Also limits the count in the note, which is the number of rows read and not of all that are
 * stored.
 */
const SHOWN = 50;

export function Recent() {
  // Serves two places: the note, which is empty until there are rows, and `WhenLoaded`, which gets
  // the whole loading state and passes on the rows.
  const snapshots = useLoading(() => desk.db.listSnapshots(SHOWN), [], {
    subjects: ['persons', 'snapshots'],
  });
  return (
    <Page
      title="最近打开"
      note={snapshots.value ? `最近打开过的命盘（共 ${snapshots.value.length} 个）` : ''}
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
        <WhenLoaded from={snapshots} failed="读取打开记录失败：">
          {(rows) => <RecentList snapshots={rows} />}
        </WhenLoaded>
      </Card>
    </Page>
  );
}
