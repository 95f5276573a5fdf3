/*
 * Fits the common save dialog to a qimen tab. The board, given by the caller or built from the
 * tab, supplies the default name and the facts, and it is also the snapshot that is saved. On
 * submit, the stored case is read, the user may have to agree to a changed board, and only then is
 * the case written and reported to the caller.
 */
import {
  buildChartForSource,
  dishLabel,
  type QimenChart,
  qimenTabName,
  withFormerJu,
} from '@vondrel/qimen';
import { useMemo } from 'react';
import type { QimenTab } from '../../app';
import { buildQimenCaseInput } from './caseInput';
import { CaseSaveDialog } from './CaseSaveDialog';
import { caseCategoryForEngine } from './categoryNames';
import { titleFor, useBoardChange } from './useBoardChange';

/** What a tab takes over from its case after saving. */
export interface SavedCaseInfo {
  uid: string;
  title: string;
  category: string;
  question: string;
  /** True if an existing case was updated. */
  updated: boolean;
}

interface SaveQimenCaseDialogProps {
  tab: QimenTab;
  /** The board on screen, or null if there is none. By default it is built from the tab. */
  chart?: QimenChart | null;
  onClose: () => void;
  onSaved: (saved: SavedCaseInfo) => void;
}

export function SaveQimenCaseDialog(props: SaveQimenCaseDialogProps) {
  const { tab, chart: given, onClose, onSaved } = props;
  const { savedUid, askTime, config } = tab;
  const agreesToBoard = useBoardChange();
  // Only a missing `chart` leads to building one. Null means that the screen has no board, and it
  // must stay null so that saving is blocked.
  const built = useMemo(
    () => (given === undefined ? buildChartForSource({ askTime, config }) : null),
    [given, askTime, config],
  );
  const chart = given ?? built;
  const juLabel = chart?.ju.label;
  // Without a board, the dish comes from the tab's rules, so the facts still have a text to show.
  const dish = dishLabel(chart?.dish ?? config.dish, chart?.yinPan);
  return (
    <CaseSaveDialog
      tabId={tab.id}
      title={savedUid ? '更新奇门案例' : '保存奇门案例'}
      nameLabel="标题"
      nameMaxLength={120}
      defaultName={(question) =>
        juLabel ? qimenTabName({ question, juLabel, askTime }) : tab.name
      }
      initial={{ category: caseCategoryForEngine(tab.category), question: tab.question }}
      loadStored={
        savedUid
          ? async () => {
              const row = await desk.qimen.getCase(savedUid);
              return (
                row && {
                  title: titleFor(tab, row),
                  question: row.question ?? '',
                  description: row.description ?? '',
                  category: caseCategoryForEngine(row.category),
                }
              );
            }
          : undefined
      }
      facts={{
        label: '起局类型',
        text: `时家 · ${dish} · ${juLabel ?? '（未出盘）'} · 起局 ${askTime}（只读：起局时刻与口径由页签决定，本窗不改盘）`,
      }}
      blocked={
        chart
          ? undefined
          : '这张盘当前排不出来（请检查起局时刻与取局口径），没有可保存的排盘快照。可先关闭本窗，用页头「上一局 / 下一局」换一个时刻。'
      }
      onSubmit={async (draft) => {
        // Returning false leaves the dialog open. After this check, `chart` is known to exist for
        // the steps below.
        if (!chart) return false;
        // Read at the time of saving, since the case may have changed while the dialog was open.
        // For a new case it is undefined, which skips the question to the user.
        const stored = savedUid ? await desk.qimen.getCase(savedUid) : undefined;
        // Must come before `saveCase`: if the user declines, nothing is written and the typed
        // texts remain in the dialog.
        if (stored && !(await agreesToBoard(tab, stored))) return false;
        // From here on `board` is used and not `chart`, because the result also takes the stored
        // board into account.
        const board = withFormerJu(chart, stored?.chartJson);
        const row = await desk.qimen.saveCase(buildQimenCaseInput(tab, board, draft));
        onSaved({
          uid: row.uid,
          title: row.title ?? '',
          category: caseCategoryForEngine(row.category),
          question: row.question ?? '',
          updated: savedUid !== undefined,
        });
        return true;
      }}
      onClose={onClose}
    />
  );
}
