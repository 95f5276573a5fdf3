/*
 * Shows the `feiPan` group of rows and, while 'qimen.feipan.centerMenIn' reads as off, a hint on
 * what this means for casting. The hint depends on the app settings alone, so it follows the
 * setting wherever it is changed.
 */
import { useApp } from '../../../app';
import { readSetting } from '../../../settings/table';
import { Card } from '../../../ui/Card';
import { InfoIcon } from '../../../ui/icons';
import { SettingRows } from '../SettingRows';
import { QIMEN_ROWS } from './rows';
import './panels.css';

export function QimenFeiPanSetting() {
  const hasCenterMen = useApp((app) => readSetting(app.settings, 'qimen.feipan.centerMenIn'));
  return (
    <Card title="飞盘设置" className="qimen-panel">
      <p className="hint">只在盘型为「飞盘」时生效；四层顺飞开关属算的口径，改后需重排</p>
      <SettingRows rows={QIMEN_ROWS.feiPan} />
      {!hasCenterMen && (
        <p className="hint">
          <InfoIcon />{' '}
          关掉后九门退化为八门（中宫没有门）；若这一局的值使门正落在中宫，该时刻会拒绝出盘（宁可不排，不排错盘）——
          换一个时刻或重新打开本项即可。
        </p>
      )}
    </Card>
  );
}
