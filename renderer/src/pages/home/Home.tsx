/*
 * Builds the start page from one combined load: the archive is read and counted once, and the
 * counts, the charts and the recent list all draw from that result. Two of the charts also lead on
 * to the library, filtered by the row that was clicked.
 */
import type { ReactNode } from 'react';
import { PageLink, type AppState, useActions } from '../../app';
import { allPersons, allPersonStats } from '../../archive/longLists';
import { RecentList } from '../../archive/recent/RecentList';
import {
  type ArchiveStats,
  countArchive,
  DIZHI_12,
  SHENGXIAO,
  WX_KEYS,
} from '../../archive/statistics';
import { wuxingColorOf } from '../../charts/wuxing';
import { Card } from '../../ui/Card';
import { FolderIcon, SettingsIcon } from '../../ui/icons';
import { Page } from '../../ui/Page';
import { useLoading } from '../../ui/useLoading';
import { WhenLoaded } from '../../ui/WhenLoaded';
import { BarChart } from './BarChart';
import './Home.css';

/**
 * Limits how many snapshots are requested for the recent list.
 */
const SHOWN = 12;

export function Home() {
  // The subjects correspond to the four reads in load. A further read there needs its subject here
  // too.
  const archive = useLoading(load, [], {
    subjects: ['persons', 'groups', 'snapshots', 'personStats'],
  });
  const tools = (
    <>
      <PageLink page="library" className="btn btn-bare">
        <FolderIcon />
        档案库
      </PageLink>
      <PageLink page="settings" className="btn btn-bare">
        <SettingsIcon />
        设置
      </PageLink>
    </>
  );
  return (
    <Page title="首页" note="档案库统计概览 · 最近打开" layout="wide" tools={tools}>
      <WhenLoaded from={archive} failed="读取档案失败：">
        {({ stats, snapshots }) => (
          <>
            <Counts stats={stats} />
            <Charts stats={stats} />
            <Card title="最近命盘" className="home-recent">
              <RecentList snapshots={snapshots} />
            </Card>
          </>
        )}
      </WhenLoaded>
    </Page>
  );
}

async function load() {
  // The reads don't depend on each other and run in parallel. If one fails, load rejects as a
  // whole, so the page never gets partial figures.
  const [persons, groups, snapshots, stats] = await Promise.all([
    allPersons(),
    desk.db.listGroups(),
    desk.db.listSnapshots(SHOWN),
    allPersonStats(),
  ]);
  // The persons, groups and their stats are reduced to counts here; only the snapshots are passed
  // on as they are.
  return { stats: countArchive(persons, groups, stats), snapshots };
}

function Counts({ stats }: { stats: ArchiveStats }) {
  // As const keeps each pair a tuple of number and label; otherwise both would have the type of
  // either. The labels also serve as keys, so they must differ.
  const counts = [
    [stats.total, '命盘总数'],
    [stats.groups, '分组数'],
    [stats.male, '男性'],
    [stats.female, '女性'],
    [stats.solar, '公历生辰'],
    [stats.lunar, '农历生辰'],
  ] as const;
  return (
    <dl className="card home-counts">
      {counts.map(([count, label]) => (
        <div key={label}>
          <dt>{label}</dt>
          <dd className={count === 0 ? 'home-zero' : undefined}>{count}</dd>
        </div>
      ))}
    </dl>
  );
}

interface ChartEntry {
  title: string;
  /**
   * The element is created in any case, but React renders it only if the chart has data.
   */
  chart: ReactNode;
  /**
   * Shown below the chart, and replaced by the text of none when there is no data.
   */
  hint?: string;
  /** The text that replaces a chart without data; false if there is data. */
  none: string | false;
}

function Charts({ stats }: { stats: ArchiveStats }) {
  const { setPage, setLibraryFilter } = useActions();
  // Sets the filter along with the page, so the library opens on the matching charts. A click on 子
  // passes { ziwei: '子' } from the first chart and { ming: '子' } from the second.
  const drillDown = (filter: AppState['libraryFilter']) => {
    setLibraryFilter(filter);
    setPage('library');
  };
  const included = `已收录 ${stats.statCount} 盘 · 缺出生日期的不计入`;
  // Each none is an expression of the form "no data && text". A count of 0 gives the text, a count
  // of 5 gives false. The conditions differ because the charts count different records: the first
  // two share statCount, the zodiac chart looks at its own keys, and the five elements have
  // wuxingCount.
  const charts: ChartEntry[] = [
    {
      title: '紫微星宫位分布',
      hint: included,
      none: !stats.statCount && '暂无命盘数据',
      chart: (
        <BarChart
          data={stats.ziwei}
          order={DIZHI_12}
          onRowClick={(ziwei) => drillDown({ ziwei })}
        />
      ),
    },
    {
      title: '命宫地支分布',
      hint: included,
      none: !stats.statCount && '暂无命盘数据',
      chart: (
        <BarChart
          data={stats.mingGong}
          order={DIZHI_12}
          titleOf={(ming) => `查看命宫在${ming}的命盘`}
          onRowClick={(ming) => drillDown({ ming })}
        />
      ),
    },
    {
      title: '生肖分布',
      none: Object.keys(stats.shengxiao).length === 0 && '暂无生肖数据',
      chart: <BarChart data={stats.shengxiao} order={SHENGXIAO} />,
    },
    {
      title: '八字五行分布',
      hint: `统计 ${stats.wuxingCount} 盘八字（仅含八字记录）`,
      none: !stats.wuxingCount && '暂无八字数据',
      chart: <BarChart data={stats.wuxing} order={WX_KEYS} colorOf={wuxingColorOf} />,
    },
  ];
  // The none text takes precedence over the hint, so a section shows at most one line of text, and
  // no paragraph if it has neither.
  return (
    <Card className="home-charts">
      {charts.map(({ title, chart, hint, none }) => (
        <section key={title} className="home-chart">
          <h2>{title}</h2>
          {!none && chart}
          {(none || hint) && <p className="hint">{none || hint}</p>}
        </section>
      ))}
    </Card>
  );
}
