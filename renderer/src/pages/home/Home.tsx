import type { SnapshotRow } from '@vondrel/bridge';
import type { ReactNode } from 'react';
import { PageLink, type AppState, useActions } from '../../app';
import { useLoaded } from '../../ui/useLoaded';
import { wuxingColorOf } from '../../charts/wuxing';
import { PageHead } from '../../ui/PageHead';

import { RecentList } from '../../archive/recent/RecentList';
import { BarChart } from './BarChart';
import {
  type ArchiveStats,
  countArchive,
  DIZHI_12,
  EMPTY_STATS,
  SHENGXIAO,
  WX_KEYS,
} from '../../archive/statistics';
import './Home.css';

const SHOWN = 12;

export function Home() {
  const { setPage, setLibraryFilter } = useActions();
  const loaded = useLoaded(load);
  const stats = loaded?.stats ?? EMPTY_STATS;
  const drillDown = (filter: AppState['libraryFilter']) => {
    setLibraryFilter(filter);
    setPage('library');
  };
  const included = `已收录 ${stats.statCount} 盘 · 打开命盘后自动计入`;
  return (
    <div className="home">
      <div className="home-page">
        <PageHead title="首页" note="档案库统计概览 · 最近打开">
          <PageLink page="library">🗂 档案库</PageLink>
        </PageHead>
        <Counts stats={stats} />
        <div className="home-charts">
          <ChartCard title="紫微星宫位分布" hint={included} none={!stats.statCount && NO_CHART}>
            <BarChart
              data={stats.ziwei}
              order={DIZHI_12}
              onRowClick={(ziwei) => drillDown({ ziwei })}
            />
          </ChartCard>
          <ChartCard title="命宫地支分布" hint={included} none={!stats.statCount && NO_CHART}>
            <BarChart
              data={stats.mingGong}
              order={DIZHI_12}
              titleOf={(ming) => `查看命宫在${ming}的命盘`}
              onRowClick={(ming) => drillDown({ ming })}
            />
          </ChartCard>
          <ChartCard title="生肖分布">
            <BarChart data={stats.shengxiao} order={SHENGXIAO} />
          </ChartCard>
          <ChartCard
            title="八字五行分布"
            hint={`统计 ${stats.wuxingCount} 盘八字（仅含八字记录）`}
            none={!stats.wuxingCount && '暂无八字数据'}
          >
            <BarChart data={stats.wuxing} order={WX_KEYS} colorOf={wuxingColorOf} />
          </ChartCard>
        </div>
        <section className="card home-recent">
          <h2 className="card-title">最近命盘</h2>
          <RecentList snapshots={loaded?.snapshots} />
        </section>
      </div>
    </div>
  );
}

const NO_CHART = '暂无命盘数据';

interface Loaded {
  stats: ArchiveStats;
  snapshots: SnapshotRow[];
}

async function load(): Promise<Loaded> {
  try {
    const [persons, groups, snapshots, stats] = await Promise.all([
      desk.db.listPersons(),
      desk.db.listGroups(),
      desk.db.listSnapshots(SHOWN),
      desk.db.listPersonStats(),
    ]);
    return { stats: countArchive(persons, groups, stats), snapshots };
  } catch (error) {
    console.error('home stats load failed', error);
    return { stats: EMPTY_STATS, snapshots: [] };
  }
}

function Counts({ stats }: { stats: ArchiveStats }) {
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
          <dd>{count}</dd>
        </div>
      ))}
    </dl>
  );
}

interface ChartCardProps {
  title: string;
  hint?: string;
  /** Shown in place of the chart. */
  none?: string | false;
  children: ReactNode;
}

function ChartCard({ title, hint, none, children }: ChartCardProps) {
  return (
    <section className="card home-chart">
      <h2 className="card-title">{title}</h2>
      {none ? <p className="home-none">{none}</p> : children}
      {!none && hint && <p className="home-hint">{hint}</p>}
    </section>
  );
}
