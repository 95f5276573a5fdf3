import { type PageKey, useApp } from '../../app';
import { Card } from '../../ui/Card';
import { type SettingRow, SettingRows } from './SettingRows';

const ENTRIES: readonly { pages: readonly PageKey[]; row: SettingRow }[] = [
  {
    pages: ['plaza', 'certification', 'message'],
    row: {
      key: 'mingpan.community.showCommunity',
      label: '显示广场入口',
      note: '「广场」= 研习广场 / 认证中心 / 消息中心',
    },
  },
  {
    pages: ['kb', 'study', 'market'],
    row: {
      key: 'mingpan.study.showStudy',
      label: '显示研习入口',
      note: '「研习」= 知识库 / AI 研习 / 资源市场（含盘面右侧「AI 研习」入口与面板）',
    },
  },
];

/** The rows about entries that lead to some page. */
const rowsFor = (pages: readonly PageKey[]): SettingRow[] =>
  ENTRIES.filter((entry) => entry.pages.some((page) => pages.includes(page))).map(({ row }) => row);

export const hasEntries = (pages: readonly PageKey[]): boolean => rowsFor(pages).length > 0;

export function EntriesSection() {
  const pages = useApp((app) => app.pages);
  return (
    <Card>
      <p className="hint">控制侧边栏总入口的显隐（修改即时生效，无需重启）</p>
      <SettingRows rows={rowsFor(pages)} />
    </Card>
  );
}
