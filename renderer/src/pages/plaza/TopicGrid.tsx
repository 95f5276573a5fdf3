/*
 * Draws the list page of the square: two rows of tabs that filter it, the tool buttons, and one
 * card for each loaded topic. It holds no state of its own. A picked tab goes to onFilter as a
 * complete new filter, and the owner passes in the filter and the rows to show.
 */
import type { Consultation } from '@vondrel/bridge';
import type { Pagination } from '../../app';
import { GrowingList } from '../../community/GrowingList';
import { STUDY_FIELD_LABEL } from '../../lib/studyFields';
import { Page } from '../../ui/Page';
import { Tabs } from '../../ui/Tabs';
import { PlazaCard } from './PlazaCard';

const STATUS_TABS = [
  { key: 'latest', label: '最新' },
  { key: 'completed', label: '已完成' },
] as const;
/**
 * The order of the keys is the order of the tabs. A key without an entry in STUDY_FIELD_LABEL
 * shows as itself, not as a blank tab.
 */
const FIELD_TABS = [
  { key: '', label: '全部' },
  ...['ZIWEI', 'BAZI', 'OTHER'].map((key) => ({ key, label: STUDY_FIELD_LABEL[key] ?? key })),
];

export interface SquareFilter {
  /**
   * Derived from STATUS_TABS, whose keys stay literal types through "as const", so a tab added
   * there is accepted here too.
   */
  status: (typeof STATUS_TABS)[number]['key'];
  /** Empty for all fields. */
  field: string;
}
export const ANY_TOPIC: SquareFilter = { status: 'latest', field: '' };

interface TopicGridProps {
  rows: Pagination<Consultation>;
  filter: SquareFilter;
  onFilter: (filter: SquareFilter) => void;
  onTopic: (consultNo: string) => void;
  onLeaderboard: () => void;
  onMine: (view: 'my' | 'myResponses') => void;
  onPost: () => void;
}

/** The topics of the square. */
export function TopicGrid({ rows, filter, onFilter, onTopic, ...on }: TopicGridProps) {
  // Each row of tabs copies the filter and replaces one part: picking 已完成 keeps the chosen field,
  // and picking a field keeps the status.
  return (
    <Page
      title="研习广场"
      layout="fixed"
      note={
        <>
          <Tabs
            label="状态"
            items={STATUS_TABS}
            active={filter.status}
            onPick={(status) => onFilter({ ...filter, status })}
          />
          <Tabs
            label="领域"
            items={FIELD_TABS}
            active={filter.field}
            onPick={(field) => onFilter({ ...filter, field })}
          />
        </>
      }
      tools={
        <>
          <button type="button" className="btn btn-bare" title="刷新列表" onClick={rows.refresh}>
            刷新
          </button>
          <button
            type="button"
            className="btn btn-bare"
            title="研习者排行榜（按好评率与等级排序）"
            onClick={on.onLeaderboard}
          >
            研习者榜
          </button>
          <button type="button" className="btn btn-bare" onClick={() => on.onMine('my')}>
            我的咨询
          </button>
          <button type="button" className="btn btn-bare" onClick={() => on.onMine('myResponses')}>
            我的回应
          </button>
          <button type="button" className="btn btn-primary" onClick={on.onPost}>
            发布话题
          </button>
        </>
      }
    >
      <GrowingList rows={rows} empty="暂无内容" className="plaza-grid">
        {rows.list.map((item) => (
          <PlazaCard key={item.consultNo} item={item} onClick={() => onTopic(item.consultNo)} />
        ))}
      </GrowingList>
    </Page>
  );
}
