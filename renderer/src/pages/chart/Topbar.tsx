import { useMemo, useState } from 'react';
import { type ChartTab, useActions, useApp } from '../../app';
import { AddPanDialog } from '../../archive/person/AddPanDialog';
import { birthTexts } from './birthTexts';
import { PanTypeSeg } from './PanTypeSeg';
import './topbar.css';

/** Whose chart is open, and what can be done with it. */
export function Topbar() {
  const tab = useApp((app) => app.activeTab);
  return <header className="chart-top">{tab && <OpenChart tab={tab} />}</header>;
}

function OpenChart({ tab }: { tab: ChartTab }) {
  const panType = useApp((app) => app.panType);
  const { setPanType } = useActions();
  const [isAdding, setAdding] = useState(false);
  const { name, person, shushu } = tab;
  const birth = useMemo(() => birthTexts(person), [person]);
  const gender = person.gender === 'male' ? '男' : '女';
  const details = [gender, birth.entered, birth.other].filter(Boolean).join(' · ');
  return (
    <>
      <div className="chart-person selectable">
        <b>{name}</b>
        <span title={details}>{details}</span>
      </div>
      {shushu === 'ziwei' && <PanTypeSeg value={panType} onChange={setPanType} />}
      <button type="button" className="btn btn-primary chart-add" onClick={() => setAdding(true)}>
        ＋ 添加档案
      </button>
      {isAdding && <AddPanDialog defaultPanType={shushu} onClose={() => setAdding(false)} />}
    </>
  );
}
