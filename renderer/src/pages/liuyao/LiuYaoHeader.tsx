/*
 * Renders the bar above an open hexagram: its names, place and question, then the tools that act
 * on it. Saving, the 纳音 switch and drawing go to the parent through callbacks, while copying and
 * filing under a category do their work here. The chart comes from the props, but the category and
 * the saved state come from the active tab in the app state, so the chart passed in has to be the
 * one of that tab.
 */
import { errMsg } from '@vondrel/bridge';
import type { LiuYaoChart } from '@vondrel/liuyao';
import { useActions, useApp, useReadApp } from '../../app';
import { CaseCategorySelect } from '../../archive/cases/CaseCategorySelect';
import { caseCategoryForEngine } from '../../archive/cases/categoryNames';
import { SeekHelpButton } from '../../community/SeekHelpButton';
import { DrawingButton } from '../../export/draw/DrawingButton';
import { captureChartArea } from '../../export/picture/captureBoard';
import { PlateShareEntry } from '../../export/share/PlateShareEntry';
import { copyText } from '../../lib/copyText';
import { useFlash } from '../../ui/useFlash';
import { activeLiuYaoTab } from './activeTab';
import { liuyaoCaption } from './liuyaoCaption';
import { chartText, guaPlace, questionOf } from './guaTexts';
import './header.css';

interface LiuYaoHeaderProps {
  chart: LiuYaoChart;
  showNaYin: boolean;
  onNaYin: () => void;
  onSave: () => void;
  isDrawing: boolean;
  onDraw: () => void;
  flash: (text: string) => void;
}

/** The name of the hexagram, the question, and the buttons. */
export function LiuYaoHeader(props: LiuYaoHeaderProps) {
  const { chart, showNaYin, onNaYin, onSave, isDrawing, onDraw, flash } = props;
  const { benGua, bianGua } = chart;
  // Falls back to an empty string when no tab is active or the tab has no category, so the select
  // has a string in either case.
  const category = useApp((app) => activeLiuYaoTab(app)?.category ?? '');
  const isSaved = useApp((app) => Boolean(activeLiuYaoTab(app)?.savedUid));
  const file = useFiling(flash);
  // Success replaces the label of the copy button, while a failure goes to the `flash` of the
  // parent, which has room for the reason.
  const [copied, flashCopied] = useFlash(1500);
  const question = questionOf(chart);
  const handleCopy = () =>
    copyText(chartText(chart)).then(
      () => flashCopied('已复制'),
      () => flash('复制失败（剪贴板不可用）'),
    );
  return (
    <header className="bar ly-top">
      <h1>
        {benGua.name}
        {bianGua && <span>{` → ${bianGua.name}`}</span>}
      </h1>
      <span className="badge">{guaPlace(benGua)}</span>
      <p className="selectable" title={question}>
        {question}
      </p>
      <div className="ly-tools">
        <CaseCategorySelect
          value={category}
          onChange={(name) => void file(name)}
          label="案例分类"
        />
        <button
          type="button"
          className={isSaved ? 'btn' : 'btn btn-primary'}
          title={isSaved ? '更新该案例（标题与分类一并写回）' : '保存到档案库'}
          onClick={onSave}
        >
          {isSaved ? '更新案例' : '保存案例'}
        </button>
        <button type="button" className="btn btn-bare" onClick={onNaYin}>
          {showNaYin ? '隐藏纳音' : '显示纳音'}
        </button>
        <button type="button" className="btn btn-bare" onClick={() => void handleCopy()}>
          {copied || '复制'}
        </button>
        <PlateShareEntry
          target={{
            kind: '六爻',
            // A function, so that the caption is built from the chart when it is called and not on
            // each render.
            caption: () => liuyaoCaption(chart),
            capture: captureChartArea,
          }}
        />
        <DrawingButton isDrawing={isDrawing} onDraw={onDraw} />
        <SeekHelpButton
          title="求测：去研习广场发布话题（当前不支持把六爻卦盘关联进话题）"
          onSeek={() => ({ system: 'liuyao' })}
        />
      </div>
    </header>
  );
}

/** Sets the category of the active hexagram, and of its case if it is saved. */
function useFiling(flash: (text: string) => void): (name: string) => Promise<void> {
  const readApp = useReadApp();
  const { updateLiuYaoTab } = useActions();
  return async (name) => {
    // Read when the user picks, not when the bar was rendered, so the category goes to the tab
    // that is active at that moment.
    const tab = activeLiuYaoTab(readApp());
    if (!tab) return;
    const category = caseCategoryForEngine(name);
    // The category is kept twice, on the tab and inside its chart. Both change in one update, and
    // the chart is copied, so nothing that holds the old chart sees it change.
    updateLiuYaoTab(tab.id, { category, chart: { ...tab.chart, category } });
    if (!tab.savedUid) return;
    try {
      // Comes after the update of the tab, which isn't undone on failure: the select then shows
      // the new category and the message says that the case didn't get it.
      await desk.liuyao.setCaseCategory(tab.savedUid, category);
    } catch (error) {
      flash(`分类保存失败：${errMsg(error)}`);
    }
  };
}
