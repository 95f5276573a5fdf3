/*
 * Offers two switches for entries of the sidebar. Their rows have no `texts`, which is what makes
 * `SettingRows` draw a switch and store a flag on each change.
 */
import { Card } from '../../ui/Card';
import { SettingRows } from './SettingRows';

export function EntriesSection() {
  return (
    <Card>
      <p className="hint">控制侧边栏总入口的显隐（修改即时生效，无需重启）</p>
      <SettingRows
        rows={{
          'mingpan.community.showCommunity': {
            label: '显示广场入口',
            note: '「广场」= 研习广场 / 认证中心 / 消息中心',
          },
          'mingpan.study.showStudy': {
            label: '显示研习入口',
            note: '「研习」= 知识库 / AI 研习 / 资源市场（含盘面右侧「AI 研习」入口与面板）',
          },
        }}
      />
    </Card>
  );
}
