import { useState } from 'react';
import { useApp } from '../../app';
import { PersonBoard } from './PersonBoard';
import { PaneTitle } from './PaneFrame';
import { StyleSwitch } from './StyleSwitch';
import './pane.css';

/** The content of a window with a case that was opened from a conversation. */
export function StudyFloatApp() {
  const tab = useApp((app) => app.activeTab);
  const [panType, setPanType] = useState(tab?.panType ?? 'sihua');
  if (!tab) return null;
  const isZiwei = tab.shushu === 'ziwei';
  return (
    <section className="study-pane-full">
      <header>
        <PaneTitle title={tab.name} system={isZiwei ? undefined : '八字'} />
        {isZiwei && <StyleSwitch value={panType} onChange={setPanType} />}
      </header>
      <PersonBoard
        system={isZiwei ? 'ziwei' : 'bazi'}
        person={tab.person}
        panType={panType}
        isWhole
      />
    </section>
  );
}
