import type { LiuYaoChart } from '@vondrel/liuyao';
import { Activity } from 'react';
import { useActions, useApp } from '../../../app';
import { type DockItem, RightDock } from '../../../dock/RightDock';
import { readSetting } from '../../../settings/table';
import { FeedbackPanel } from './FeedbackPanel';
import { GuaCiPanel } from './GuaCiPanel';

const PANELS = [
  { key: 'notes', icon: 'icons/pizhu.png', label: '批注 · 反馈（同页）', short: '批注' },
  {
    key: 'guaci',
    icon: 'icons/zhanbu-icon.png',
    label: '卦辞 · 爻辞 · 彖象（原文）',
    short: '卦辞',
  },
] as const;

interface LiuYaoDockProps {
  chart: LiuYaoChart;
  flash: (text: string) => void;
}

/** The panels beside a hexagram. Which one is open is a setting. */
export function LiuYaoDock({ chart, flash }: LiuYaoDockProps) {
  const open = useApp((app) => readSetting(app.settings, 'liuyao.dock'));
  const { setSettingValue } = useActions();
  const choose = (key: string) => setSettingValue('liuyao.dock', key);
  const close = () => choose('none');
  const items = PANELS.map((panel): DockItem => ({
    ...panel,
    active: panel.key === open,
    onClick: () => choose(panel.key === open ? 'none' : panel.key),
  }));
  return (
    <RightDock items={items}>
      {open === 'notes' && <FeedbackPanel onClose={close} flash={flash} />}
      {/* Comes back as it was left. */}
      <Activity mode={open === 'guaci' ? 'visible' : 'hidden'}>
        <GuaCiPanel chart={chart} onClose={close} />
      </Activity>
    </RightDock>
  );
}
