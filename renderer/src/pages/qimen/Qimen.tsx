import { juLabelForSource, type QimenTab, shortJuLabel } from '@vondrel/qimen';
import { useMemo, useState } from 'react';
import { useActions, useApp } from '../../app';
import { Statusbar } from '../../dock/Statusbar';
import { useWindowZoom } from '../../dock/useWindowZoom';
import { Drawable } from '../../ui/Drawable';
import { TabBoard } from '../../ui/tabs/TabBoard';
import { AddQimenDialog } from './AddQimenDialog';
import { QimenCenter } from './QimenCenter';
import { QimenEmptyWorkspace } from './QimenEmptyWorkspace';
import { QimenTabbar } from './QimenTabbar';
import './qimen.css';

/** The page of the open qimen boards. */
export function Qimen() {
  const tab = useActiveTab();
  const { addQimenTab } = useActions();
  const [isAdding, setAdding] = useState(false);
  const add = () => setAdding(true);
  return (
    <div className="qm-page">
      <QimenTabbar onAdd={add} />
      {tab ? (
        <TabBoard tabId={tab.id}>
          <Drawable board={tab}>
            <QimenCenter tab={tab} />
          </Drawable>
        </TabBoard>
      ) : (
        <QimenEmptyWorkspace onAdd={add} />
      )}
      <QimenStatusbar tab={tab} />
      {isAdding && (
        <AddQimenDialog
          onClose={() => setAdding(false)}
          onCreate={(asked) => {
            addQimenTab(asked);
            setAdding(false);
          }}
        />
      )}
    </div>
  );
}

/** The boards of a floating window. */
export function QimenFloatApp() {
  const tab = useActiveTab();
  return (
    <div className="qm-page">
      <QimenTabbar />
      {tab && (
        <TabBoard tabId={tab.id}>
          <Drawable board={tab}>
            <QimenCenter tab={tab} compact />
          </Drawable>
        </TabBoard>
      )}
    </div>
  );
}

const useActiveTab = () =>
  useApp((app) => app.qimenTabs.find(({ id }) => id === app.activeQimenTabId));

function QimenStatusbar({ tab }: { tab: QimenTab | undefined }) {
  const zoom = useWindowZoom();
  const juLabel = useMemo(() => tab && shortJuLabel(juLabelForSource(tab)), [tab]);
  return <Statusbar labels={['奇门遁甲', juLabel ?? '未起局', tab?.askTime ?? '—']} zoom={zoom} />;
}
