/*
 * Fits the common save dialog to a six-line tab. It supplies the texts, a loader for the stored
 * case and the function that saves. No initial question is given, so the form hides question and
 * description, and the question that is saved comes from the chart.
 */
import type { LiuYaoTab } from '../../app';
import { buildLiuYaoCaseInput, LIUYAO_CASE_TITLE_MAX } from './caseInput';
import { CaseSaveDialog } from './CaseSaveDialog';
import { caseCategoryForEngine } from './categoryNames';
import type { SavedCaseInfo } from './SaveQimenCaseDialog';

interface SaveLiuYaoCaseDialogProps {
  tab: LiuYaoTab;
  /** The name that is used if the user enters none. */
  fallbackName: string;
  onClose: () => void;
  onSaved: (saved: SavedCaseInfo) => void;
}

export function SaveLiuYaoCaseDialog(props: SaveLiuYaoCaseDialogProps) {
  const { tab, fallbackName, onClose, onSaved } = props;
  // Set if the tab already has a case. It switches the title, the loader and the `updated` flag
  // together.
  const { savedUid } = tab;
  const { benGua, bianGua, timeInfo } = tab.chart;
  const gua = bianGua ? `${benGua.name} → ${bianGua.name}` : `${benGua.name}（静卦）`;
  return (
    <CaseSaveDialog
      tabId={tab.id}
      title={savedUid ? '更新六爻卦例' : '保存六爻卦例'}
      nameLabel="案例名称"
      nameMaxLength={LIUYAO_CASE_TITLE_MAX}
      defaultName={() => fallbackName}
      initial={{ category: caseCategoryForEngine(tab.category) }}
      loadStored={
        savedUid
          ? async () => {
              // A missing row is passed on as it is; the form then starts from the tab's category
              // and the fallback name.
              const row = await desk.liuyao.getCase(savedUid);
              return (
                row && { title: row.title ?? '', category: caseCategoryForEngine(row.category) }
              );
            }
          : undefined
      }
      facts={{
        label: '卦象',
        text: `${gua} · ${benGua.gong}·${benGua.gongSeqName} · 起卦 ${timeInfo.solar}（只读：卦象与起卦时刻由页签决定，本窗不改盘；占问「${tab.question.trim() || '未填写'}」）`,
      }}
      onSubmit={async ({ title, category }) => {
        // Only title and category are taken from the draft, as the form shows no other fields
        // here.
        const row = await desk.liuyao.saveCase(buildLiuYaoCaseInput(tab, { title, category }));
        // Reports the title of the returned row and not the typed one, because the input builder
        // trims it and cuts it to 40 characters.
        onSaved({
          uid: row.uid,
          title: row.title || fallbackName,
          category: caseCategoryForEngine(row.category),
          question: tab.chart.question,
          updated: savedUid !== undefined,
        });
        // Lets the dialog close. If saving throws, this is not reached, and the dialog stays open
        // with the error.
        return true;
      }}
      onClose={onClose}
    />
  );
}
