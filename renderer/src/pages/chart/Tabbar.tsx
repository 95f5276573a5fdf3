/*
 * Fills the tab strip with the open charts and joins it to the app's actions: picking, moving,
 * closing, saving, floating a tab into a window of its own and merging one back. The tabs live in
 * the app state; the only state kept here is the progress of a save. Beside the tabs stand the
 * tools, which follow the active tab. What a click needs beyond the tab itself is mostly read from
 * the app at that time through readApp.
 */
import type { MergedTab } from '@vondrel/bridge';
import { useEffect, useState } from 'react';
import { type ChartTab, useActions, useApp, useReadApp } from '../../app';
import { isStepped, shownPersonUid } from '../../app/tabs/chartTabs';
import { useClosing } from '../../app/tabs/useClosing';
import { ToolButton } from '../../archive/tools/ToolButton';
import { FENXIANG_OPTIONS } from '../../charts/ziwei/overlay';
import { SeekHelpButton } from '../../community/SeekHelpButton';
import { useDialog } from '../../ui/DialogProvider';
import { IS_FLOAT_WIN } from '../../ui/tabs/floatWindow';
import { TabbarView } from '../../ui/tabs/TabbarView';
import { TabFace } from '../../ui/tabs/TabFace';
import { PanTypeSeg } from './PanTypeSeg';
import { SteppedMark } from './SteppedMark';
import './chartTab.css';

/** The open charts. */
export function Tabbar() {
  const tabs = useApp((app) => app.tabs);
  const activeTabId = useApp((app) => app.activeTab?.id);
  const readApp = useReadApp();
  const actions = useActions();
  const { close, closeBatch } = useClosing('tabs');
  const save = useSaveMark();

  const mergeIn = ({ tab: merged, panType }: MergedTab, index: number) => {
    // The cast checks nothing; the test for a person below decides whether the tab is a chart.
    const tab = merged as ChartTab;
    // Tabs of qimen boards and hexagrams don't belong in this strip.
    if (!tab.person) return;
    // The style sent along with the tab wins over the one stored on it, which serves only if none
    // was sent.
    actions.insertTab({ ...tab, panType: panType ?? tab.panType }, index);
    actions.setPage('chart');
  };

  return (
    <TabbarView
      tabs={tabs}
      activeTabId={activeTabId ?? ''}
      ofPersons
      renderTab={(tab) => (
        <TabFace
          name={tab.name}
          isActive={tab.id === activeTabId}
          note={`${tab.shushu === 'ziwei' ? '紫微' : '八字'}${isStepped(tab) ? ' ·\u00a0已调' : ''}`}
          saveText={!tab.uid || tab.id === save.savedId ? save.textOf(tab.id) : undefined}
          onSave={() => void save.start(tab.id)}
          onClose={() => void close(tab.id)}
        />
      )}
      tipOf={(_tab, overSave) =>
        overSave ? '保存此盘到档案库' : '右键标签：全部关闭 · 关闭右侧 · 关闭左侧'
      }
      onSelect={(id) => {
        // A click on a tab also leads back to the chart page if another page is open.
        actions.setActiveTabId(id);
        actions.setPage('chart');
      }}
      onClose={(id) => void close(id)}
      onHandedOver={actions.closeTab}
      onCloseBatch={(id, mode) => void closeBatch(id, mode)}
      onMove={actions.moveTab}
      settled={actions.settledTab}
      floatOf={(tab) => {
        // A chart that isn't saved has no uid, so the tab's id takes its place in the payload.
        const { id, name, uid = id, person } = tab;
        // Taken when the payload is built, so the window gets the style in use then.
        const { panType } = readApp();
        return {
          floatId: `chart-tab-${id}`,
          title: `命盘 · ${name}`,
          payload: { type: 'chart', uid, title: name, person, panType, tab },
        };
      }}
      buildMergePayload={(tab) => ({ tab, panType: readApp().panType })}
      onMergeIn={mergeIn}
      actions={
        <>
          {IS_FLOAT_WIN && <SteppedMark />}
          <ZiweiTools />
          <SeekHelp />
        </>
      }
    />
  );
}

/** The tools for a Zi Wei chart beside the tabs. */
function ZiweiTools() {
  // The selector yields a boolean, so a change from one 紫微 tab to another doesn't by itself render
  // the tools again.
  const isZiwei = useApp((app) => app.activeTab?.shushu === 'ziwei');
  const panType = useApp((app) => app.panType);
  const fenxiang = useApp((app) => app.fenxiang);
  const { setPanType, setFenxiang } = useActions();
  if (!isZiwei) return null;
  return (
    <>
      {IS_FLOAT_WIN && <PanTypeSeg value={panType} onChange={setPanType} />}
      <label className="chart-fenxiang">
        分象
        <select
          className="field"
          value={fenxiang}
          disabled={panType !== 'sihua'}
          onChange={(event) => setFenxiang(event.target.value)}
        >
          {FENXIANG_OPTIONS.map((option) => (
            <option key={option}>{option}</option>
          ))}
        </select>
      </label>
      {!IS_FLOAT_WIN && (
        <>
          <ToolButton tool="fantui" />
          <ToolButton tool="zizhan" />
        </>
      )}
    </>
  );
}

/** Asks on the square about the chart on the board. */
function SeekHelp() {
  const readApp = useReadApp();
  const { alert } = useDialog();
  // Only whether a tab exists is followed here; the tab itself is read on the click.
  const hasTab = useApp((app) => app.activeTab !== undefined);
  const seek = () => {
    const tab = readApp().activeTab;
    // Needs a saved person. Otherwise the user is told to save first, and null is returned in
    // place of a request.
    if (!tab?.uid) {
      void alert(UNSAVED, '求测');
      return null;
    }
    const { uid, shushu, person } = tab;
    // The uid is sent in either case. The birth on the tab goes along only if shownPersonUid gives
    // nothing for it.
    return {
      system: shushu === 'char8' ? ('bazi' as const) : ('ziwei' as const),
      personUid: uid,
      ...(!shownPersonUid(tab) && { birth: person }),
    };
  };
  return (
    hasTab && (
      <SeekHelpButton
        title="求测：把当前盘面发到研习广场（发布话题），请研习者解盘"
        onSeek={seek}
      />
    )
  );
}

const UNSAVED = `当前是临时盘（还没保存进档案库），无法关联到话题。

请先点这个标签页上的「存」把它存进档案库，再点「求测」。`;

/**
 * How long 已存 stays on a tab, in milliseconds.
 */
const SAVED_MS = 1500;

/** 存 on the tabs of charts that are not in the archive yet. */
function useSaveMark() {
  const { saveTempTab } = useActions();
  const { alert } = useDialog();
  // One save at a time for the whole strip: while this is set, a click on 存 of another tab does
  // nothing.
  const [savingId, setSavingId] = useState<string | null>(null);
  const [savedId, setSavedId] = useState<string | null>(null);
  useEffect(() => {
    if (savedId === null) return;
    // The cleanup stops the timer when another tab is saved, so an old timer can't end the newer
    // mark early.
    const timer = setTimeout(() => setSavedId(null), SAVED_MS);
    return () => clearTimeout(timer);
  }, [savedId]);
  return {
    savedId,
    // A running save shows "…", then 已存 for a moment. The strip keeps this text for savedId even
    // though the tab has a uid by then.
    textOf: (id: string) => (id === savingId ? '…' : id === savedId ? '已存' : '存'),
    async start(id: string) {
      if (savingId !== null || id === savedId) return;
      setSavingId(id);
      const uid = await saveTempTab(id, (reason) => void alert(`保存失败：${reason}`));
      setSavingId(null);
      // Without a uid the save has not succeeded, and the tab goes back to 存 for another try.
      if (uid) setSavedId(id);
    },
  };
}
