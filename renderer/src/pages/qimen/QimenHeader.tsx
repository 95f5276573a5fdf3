/*
 * Draws the bar above a qimen board: its rules, its saved state and the tools that change or
 * export it. The header computes no board. Stepping and 复原 write a new `askTime` to the tab
 * through `updateQimenTab`, and the chart comes back as a prop, or as null with an `error`. Saving
 * and drawing go to the caller through `onSave` and `onDraw`, while sharing gets a target built
 * from the tab and the chart.
 */
import {
  addMinutes,
  dishLabel,
  formatAskTime,
  parseAskTime,
  type QimenChart,
  qimenConfigChips,
} from '@vondrel/qimen';
import { type QimenTab, useActions } from '../../app';
import { shownCaseUid } from '../../app/tabs/qimenTabs';
import { SeekHelpButton } from '../../community/SeekHelpButton';
import { DrawingButton } from '../../export/draw/DrawingButton';
import { captureChartArea } from '../../export/picture/captureBoard';
import { QIMEN_PLATE_KIND } from '../../export/plates/composeTitle';
import type { ShareTarget } from '../../export/share/caption';
import { PlateShareEntry } from '../../export/share/PlateShareEntry';
import { ApplySettings } from './ApplySettings';
import { configSummary } from './configSummary';
import { qimenCaption } from './plateInfo';
import './header.css';

interface QimenHeaderProps {
  tab: QimenTab;
  /**
   * Null if there is no board. The header then shows the moment with `error` as its tooltip, and
   * takes the dish from the rules of the tab.
   */
  chart: QimenChart | null;
  /** Why there is no board. */
  error: string;
  /**
   * Leaves out the tools for saving, sharing, drawing, asking for help and applying settings, and
   * adds the facts line if there is a chart. The steps and 复原 stay.
   */
  compact: boolean;
  onSave: () => void;
  isDrawing: boolean;
  onDraw: () => void;
}

/** The kind and the rules of the board, and its buttons. */
export function QimenHeader(props: QimenHeaderProps) {
  const { tab, chart, error, compact, onSave, isDrawing, onDraw } = props;
  const { askTime, baseAskTime, config } = tab;
  const { updateQimenTab } = useActions();
  const dish = `时家 · ${dishLabel(chart?.dish ?? config.dish, chart?.yinPan)}`;
  // Can be empty, and then the single chip 默认口径 takes its place. The text of a chip is also its
  // React key, so no two chips may have the same text.
  const chips = qimenConfigChips(config);

  // Passes only `askTime`. `baseAskTime` must stay out of this change, because 复原 returns to it
  // after any number of steps.
  const moveTo = (moment: string) => updateQimenTab(tab.id, { askTime: moment });
  // One step is 120 minutes, the length of a double hour: from 12:00, a count of -1 leads to 10:00
  // and 1 leads to 14:00. If the moment can't be parsed, the tab stays as it is.
  const step = (count: number) => {
    const moment = parseAskTime(askTime);
    if (moment) moveTo(formatAskTime(addMinutes(moment, 120 * count)));
  };
  // Compares texts and not moments, so the same time in another spelling would leave 复原 enabled.
  const isAtBase = askTime === baseAskTime;
  return (
    <header className="bar qm-head">
      <h1>奇门遁甲</h1>
      <span className="badge" title={`随盘口径：${dish}`}>
        {dish}
      </span>
      {compact && chart && <FactsLine chart={chart} askTime={askTime} />}
      {!chart && (
        <span className="qm-head-refused" title={error}>
          {askTime}（未出盘）
        </span>
      )}
      {shownCaseUid(tab) && (
        <span
          className="badge badge-brand"
          title={`已保存为案例；再点「${compact ? '已存' : '保存案例'}」会更新这条案例`}
        >
          已保存
        </span>
      )}
      <span className="qm-head-chips" title={configSummary(config)}>
        {(chips.length > 0 ? chips : ['默认口径']).map((chip) => (
          <span key={chip} className="badge">
            {chip}
          </span>
        ))}
      </span>
      <div className="qm-head-tools">
        <div className="qm-steps" role="group" aria-label="上一局/下一局（按一个时辰步进）">
          <button
            type="button"
            className="btn btn-bare"
            title="上一局：起局时刻 −2 小时（上一个时辰），整盘重算"
            onClick={() => step(-1)}
          >
            上一局
          </button>
          <button
            type="button"
            className="btn btn-bare"
            title="下一局：起局时刻 +2 小时（下一个时辰），整盘重算"
            onClick={() => step(1)}
          >
            下一局
          </button>
        </div>
        <button
          type="button"
          className="btn btn-bare"
          disabled={isAtBase}
          title={
            isAtBase
              ? `已是本盘原始起局时刻 ${baseAskTime}`
              : `复原：回到本盘创建时的起局时刻 ${baseAskTime}`
          }
          onClick={() => moveTo(baseAskTime)}
        >
          复原
        </button>
        {!compact && (
          <>
            <button
              type="button"
              className={shownCaseUid(tab) ? 'btn' : 'btn btn-primary'}
              title="保存为奇门案例（含分类；页签已保存过则更新原案例）"
              onClick={onSave}
            >
              保存案例
            </button>
            <PlateShareEntry target={shareTargetOf(tab, chart)} />
            <DrawingButton isDrawing={isDrawing} onDraw={onDraw} />
            <SeekHelpButton
              title="求测：去研习广场发布话题（当前不支持把奇门盘关联进话题）"
              onSeek={() => ({ system: 'qimen' })}
            />
            <ApplySettings tab={tab} />
          </>
        )}
      </div>
    </header>
  );
}

const shareTargetOf = (tab: QimenTab, chart: QimenChart | null): ShareTarget => ({
  kind: QIMEN_PLATE_KIND,
  // A function, so that the caption is composed only when it is asked for. It also works without a
  // chart, unlike the picture.
  caption: () => qimenCaption(tab, chart),
  async capture() {
    // `captureChartArea` gets neither the tab nor the chart, so a missing board has to be caught
    // here. As the method is async, the caller sees a rejected promise with this message.
    if (!chart) throw new Error('盘面未出，暂时没有可分享的盘面');
    return captureChartArea();
  },
});

/** Replaces the information bar in a floating window. */
function FactsLine({ chart, askTime }: { chart: QimenChart; askTime: string }) {
  const { ju, timeInfo } = chart;
  // If this is empty, the tooltip ends after the label and the last item of the line is left out.
  const { jieQi } = timeInfo;
  return (
    <span className="selectable qm-head-facts">
      <span title={ju.label + (jieQi && `｜节气 ${jieQi}`)}>{ju.label}</span>
      <span title={`起局时刻：${askTime}`}>{timeInfo.solar || askTime}</span>
      <span>
        日<b>{timeInfo.dayGanZhi}</b> 时<b>{timeInfo.hourGanZhi}</b>
      </span>
      {jieQi && <span>{jieQi}</span>}
    </span>
  );
}
