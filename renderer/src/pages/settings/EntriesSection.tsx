import { type PageKey, useApp } from '../../app';
import { Card } from '../../ui/Card';
import { type Rows, SettingRows } from './SettingRows';

const ENTRIES: readonly { pages: readonly PageKey[]; rows: Rows }[] = [
  {
    pages: ['plaza', 'certification', 'message'],
    rows: {
      'mingpan.community.showCommunity': {
        label: '显示广场入口',
        note: '「广场」= 研习广场 / 认证中心 / 消息中心',
      },
    },
  },
  {
    pages: ['kb', 'study', 'market'],
    rows: {
      'mingpan.study.showStudy': {
        label: '显示研习入口',
        note: '「研习」= 知识库 / AI 研习 / 资源市场（含盘面右侧「AI 研习」入口与面板）',
      },
    },
  },
];

/** The entries that lead to some page. */
const entriesFor = (pages: readonly PageKey[]) =>
  ENTRIES.filter((entry) => entry.pages.some((page) => pages.includes(page)));

export const hasEntries = (pages: readonly PageKey[]): boolean => entriesFor(pages).length > 0;

export function EntriesSection() {
  const pages = useApp((app) => app.pages);
  return (
    <Card>
      <p className="hint">控制侧边栏总入口的显隐（修改即时生效，无需重启）</p>
      {entriesFor(pages).map(({ rows }) => (
        <SettingRows key={Object.keys(rows).join()} rows={rows} />
      ))}
    </Card>
  );
}
