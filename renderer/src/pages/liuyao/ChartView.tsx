/*
 * Lays out the active hexagram: the header, the board with its relations and drawings, and the
 * dock. The selected line and `showNaYin` belong to the parent and change through callbacks, while
 * the drawings are looked up by the id of the active tab. The header switches drawing on and off,
 * and the drawing layer lies over the board only while it is on.
 */
import type { LiuYaoChart } from '@vondrel/liuyao';
import { type LiuYaoTab, useApp, useReadApp } from '../../app';
import { LiuYaoPanel } from '../../charts/liuyao/LiuYaoPanel';
import { LiuYaoRelationChart } from '../../charts/liuyao/relations/LiuYaoRelationChart';
import { DrawingLayer } from '../../export/draw/DrawingLayer';
import { useDrawings } from '../../export/draw/useDrawings';
import { activeLiuYaoTab } from './activeTab';
import { ChartInfo } from './ChartInfo';
import { LiuYaoDock } from './dock/LiuYaoDock';
import { liuyaoCaption } from './liuyaoCaption';
import { LiuYaoHeader } from './LiuYaoHeader';

interface ChartViewProps {
  chart: LiuYaoChart;
  /** The line whose relations are drawn. */
  selectedPos: number | undefined;
  /**
   * Undefined clears the selection.
   */
  onSelect: (pos: number | undefined) => void;
  /**
   * Passed to the header, the panel and the dock alike, so that they agree.
   */
  showNaYin: boolean;
  onNaYin: () => void;
  /**
   * Needs the whole tab, not just its chart, which is why `save` looks the tab up.
   */
  onSave: (tab: LiuYaoTab) => Promise<void>;
  flash: (text: string) => void;
}

/** The active hexagram. */
export function ChartView(props: ChartViewProps) {
  const { chart, selectedPos, onSelect, showNaYin, onNaYin, onSave, flash } = props;
  const readApp = useReadApp();
  const tabId = useApp((app) => app.activeLiuYaoTabId);
  // Whether `drawings` is truthy tells if drawing is on; `draw` takes the wanted state.
  const [drawings, draw] = useDrawings('liuyao', tabId);
  const save = () => {
    // Looked up at the click, so that the tab is saved as it is then. Without an active tab
    // nothing happens.
    const tab = activeLiuYaoTab(readApp());
    if (tab) void onSave(tab);
  };
  // A click on the selected line of the board clears the selection: with 3 selected, clicking 3
  // passes undefined and the hint returns. The relation chart gets `onSelect` without this toggle,
  // so its clicks move the centre. The selection is compared with undefined, not tested for truth,
  // so a position of 0 would count as selected.
  return (
    <>
      <LiuYaoHeader
        chart={chart}
        showNaYin={showNaYin}
        onNaYin={onNaYin}
        onSave={save}
        isDrawing={!!drawings}
        onDraw={() => draw(!drawings)}
        flash={flash}
      />
      <div className="ly-chart-row">
        <div className="ly-chart-area">
          {/* Everything in here belongs to one picture when the user shares, draws on or exports
              the board. */}
          <div className="ly-chart-body">
            <ChartInfo chart={chart} />
            <LiuYaoPanel
              chart={chart}
              showNaYin={showNaYin}
              selectedPos={selectedPos}
              onSelectYao={(pos) => onSelect(pos === selectedPos ? undefined : pos)}
            />
            {selectedPos === undefined ? (
              <p className="ly-pick-hint">
                点击卦盘中任一爻，这里会显示它与月建、日辰及其余五爻的<b>生克冲合刑害</b>关系图
              </p>
            ) : (
              <div className="ly-relations">
                <LiuYaoRelationChart chart={chart} pos={selectedPos} onSelectYao={onSelect} />
                <p className="hint">
                  天（月建·日辰）只作用于爻，爻不能作用于天；线色取主导关系（冲 &gt; 克 &gt; 刑 &gt;
                  害 &gt; 生 &gt; 合 &gt; 比和）
                  <span className="ly-switch-hint"> · 点图中节点可切换中心</span>
                </p>
              </div>
            )}
          </div>
          {drawings && (
            <DrawingLayer
              board={tabId}
              drawings={drawings}
              namePrefix="六爻卦盘"
              caption={() => liuyaoCaption(chart)}
              onClose={() => draw(false)}
            />
          )}
        </div>
        <LiuYaoDock chart={chart} showNaYin={showNaYin} flash={flash} />
      </div>
    </>
  );
}
