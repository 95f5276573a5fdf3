import { useState } from 'react';
import { useApp } from '../../app';
import { PersonBoard } from './PersonBoard';
import { PaneTitle } from './PaneFrame';
import { StyleSwitch } from './StyleSwitch';
import './pane.css';

/** A case that was popped out of the conversation: the whole of its window. */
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
