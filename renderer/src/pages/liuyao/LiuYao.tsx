/*
 * Holds what the parts of the page share: the selected line, the `showNaYin` switch, the casting
 * dialog and the short message. The chart itself comes from the app state through the active tab.
 * A hexagram gets here by casting, from the list of the empty page, or as a uid that another page
 * has left in the app state.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useActions, useApp } from '../../app';
import { Statusbar } from '../../dock/Statusbar';
import { useWindowZoom } from '../../dock/useWindowZoom';
import { Drawable } from '../../ui/Drawable';
import { TabBoard } from '../../ui/tabs/TabBoard';
import { useFlash } from '../../ui/useFlash';
import { activeLiuYaoTab } from './activeTab';
import { AddLiuYaoDialog } from './casting/AddLiuYaoDialog';
import { useOpenCase } from './cases/useOpenCase';
import { useSaveCase } from './cases/useSaveCase';
import { ChartView } from './ChartView';
import { EmptyLiuYao } from './EmptyLiuYao';
import { guaNames } from './guaTexts';
import { LiuYaoTabbar } from './LiuYaoTabbar';
import './liuyao.css';

/**
 * The page of the open hexagrams. In a floating window it is `compact`, without the casting dialog.
 */
export function LiuYao({ compact = false }: { compact?: boolean }) {
  // Undefined without an active tab; the empty page then takes the place of the chart, except in a
  // compact window.
  const chart = useApp((app) => activeLiuYaoTab(app)?.chart);
  const tabId = useApp((app) => app.activeLiuYaoTabId);
  const { addLiuYaoTab } = useActions();
  // Kept for the page and not for each tab, so it has to be cleared when another hexagram is
  // opened.
  const [selectedPos, select] = useState<number>();
  const [showNaYin, setNaYin] = useState(true);
  const [isCasting, setCasting] = useState(false);
  const [message, flash] = useFlash(1800);
  // `dialog` has to be rendered below, as the hook can't show it by itself.
  const { handleSaveCaseForTab, dialog } = useSaveCase(flash);
  const handleLoadCase = useOpenCase(flash, () => select(undefined));
  useHandedOver((uid) => void handleLoadCase(uid));

  const cast = () => setCasting(true);
  return (
    <div className="ly-page">
      <LiuYaoTabbar
        onAdd={compact ? undefined : cast}
        onSave={(tab) => void handleSaveCaseForTab(tab)}
      />
      {chart && (
        <TabBoard tabId={tabId}>
          <Drawable board={chart}>
            <ChartView
              chart={chart}
              selectedPos={selectedPos}
              onSelect={select}
              showNaYin={showNaYin}
              onNaYin={() => setNaYin(!showNaYin)}
              onSave={handleSaveCaseForTab}
              flash={flash}
            />
          </Drawable>
        </TabBoard>
      )}
      {!chart && !compact && (
        <EmptyLiuYao onCast={cast} onOpen={(uid) => void handleLoadCase(uid)} flash={flash} />
      )}
      {!compact && <LiuYaoStatusbar />}
      {message && (
        <p className="pop ly-message" role="status" data-plate-overlay>
          {message}
        </p>
      )}
      {isCasting && (
        <AddLiuYaoDialog
          onClose={() => setCasting(false)}
          onCreate={(created) => {
            const { question, category, timeInfo } = created;
            addLiuYaoTab({ chart: created, askTime: timeInfo.solar, question, category });
            // Otherwise the new hexagram would open with the line that was selected in the
            // previous one.
            select(undefined);
            setCasting(false);
          }}
        />
      )}
      {dialog}
    </div>
  );
}

/** Opens the case that another page asked for, once. */
function useHandedOver(open: (uid: string) => void): void {
  const uid = useApp((app) => app.liuyaoFocus);
  const { setLiuyaoFocus } = useActions();
  // `open` is a new function in each render. As an effect event it is called in its latest form
  // without being a dependency that would run the effect again.
  const take = useEffectEvent((wanted: string) => {
    // Cleared first, so that the same case can be asked for again: the uid goes from 'a' to null
    // and back to 'a', and each 'a' opens it once.
    setLiuyaoFocus(null);
    open(wanted);
  });
  useEffect(() => {
    // The null set by `take` runs the effect once more, which must then do nothing.
    if (uid) take(uid);
  }, [uid]);
}

/**
 * Reads the state and the zoom by itself, so that a change of zoom renders this bar again and not
 * the whole page.
 */
function LiuYaoStatusbar() {
  const chart = useApp((app) => activeLiuYaoTab(app)?.chart);
  const askTime = useApp((app) => activeLiuYaoTab(app)?.askTime);
  const zoom = useWindowZoom();
  return (
    <Statusbar labels={['六爻', chart ? guaNames(chart) : '未起卦', askTime ?? '—']} zoom={zoom} />
  );
}
