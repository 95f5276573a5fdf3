/*
 * Shows the `zhuanPan` group of rows and adds a warning while 'qimen.zhuanpan.centerGong' reads as
 * anything but 'kun2'. The test uses the result of `readSetting`, not the raw stored text.
 */
import { useApp } from '../../../app';
import { readSetting } from '../../../settings/table';
import { Card } from '../../../ui/Card';
import { SettingRows } from '../SettingRows';
import { QIMEN_ROWS } from './rows';
import './panels.css';

export function QimenZhuanPanSetting() {
  const centerGong = useApp((app) => readSetting(app.settings, 'qimen.zhuanpan.centerGong'));
  return (
    <Card title="转盘设置" className="qimen-panel">
      <p className="hint">三项转盘专有参数，随盘存快照；改完点页头「应用设置」才对已开页签生效。</p>
      <SettingRows rows={QIMEN_ROWS.zhuanPan} />
      {centerGong !== 'kun2' && (
        <p className="setting-warning">
          非默认口径（页头有「中宫寄…」提示）；随盘存快照，旧案例不受影响。
        </p>
      )}
    </Card>
  );
}
