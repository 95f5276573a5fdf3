import { type ChartTab, useApp } from '../../app';
import { BaziPanel } from '../../charts/bazi/BaziPanel';
import { ChartFrame } from './ChartFrame';
import { useOpenedRecord } from './useOpenedRecord';

const LABELS = ['八字命理', '四柱', '四柱'];

export function BaziWorkspace({ tab, compact }: { tab: ChartTab; compact: boolean }) {
  const settings = useApp((app) => app.settings);
  useOpenedRecord(tab, null);
  return (
    <ChartFrame labels={LABELS} compact={compact}>
      <div className="bazi-canvas" key={tab.id}>
        <BaziPanel person={tab.person} settings={settings} />
      </div>
    </ChartFrame>
  );
}
