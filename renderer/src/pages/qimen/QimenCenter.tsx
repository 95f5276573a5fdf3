import { buildChartResultForSource, withFormerJu } from '@vondrel/qimen';
import { useMemo } from 'react';
import { type QimenTab, useActions, useApp } from '../../app';
import { shownCaseUid } from '../../app/tabs/qimenTabs';
import { SaveQimenCaseDialog } from '../../archive/cases/SaveQimenCaseDialog';
import { QimenPalaceDetail } from '../../charts/qimen/detail/QimenPalaceDetail';
import { footerMarksOf } from '../../charts/qimen/footerMarks';
import { plateOptionsOf } from '../../charts/qimen/plateOptions';
import { QimenInfoBar } from '../../charts/qimen/QimenInfoBar';
import { QimenPlate } from '../../charts/qimen/QimenPlate';
import { DrawingLayer } from '../../export/draw/DrawingLayer';
import { useDrawings } from '../../export/draw/useDrawings';
import { QIMEN_PLATE_KIND } from '../../export/plates/composeTitle';
import { useWindowValue } from '../../lib/useWindowValue';
import { readSetting } from '../../settings/table';
import { useFlash } from '../../ui/useFlash';
import { QimenDock } from './QimenDock';
import { qimenCaption } from './plateInfo';
import { QimenHeader } from './QimenHeader';
import { useOnTab } from './useOnTab';
import { usePalaceKeys } from './usePalaceKeys';
import { useSavedBoard } from './useSavedBoard';
import './center.css';

interface QimenCenterProps {
  tab: QimenTab;
  /** Set in a floating window, which only shows the board. */
  compact?: boolean;
}

/** The selected palace of each tab. */
const SELECTED = new Map<string, number>();

/** The active board. The component stays mounted when the tab changes. */
export function QimenCenter({ tab, compact = false }: QimenCenterProps) {
  const { askTime, config } = tab;
  const { setSettingValue, updateQimenTab } = useActions();
  const options = useApp((app) => plateOptionsOf(app.settings));
  const palaceTab = useApp((app) => readSetting(app.settings, 'qimen.palace.tab'));
  const [selected, select] = useWindowValue(SELECTED, tab.id);
  const [isSaving, setSaving] = useOnTab(tab.id);
  const [drawings, draw] = useDrawings(tab.id, tab.id);
  const [saved, flashSaved] = useFlash(2600);
  const { chart: cast, error } = useMemo(
    () => buildChartResultForSource({ askTime, config }),
    [askTime, config],
  );
  const savedBoard = useSavedBoard(shownCaseUid(tab));
  const chart = useMemo(() => cast && withFormerJu(cast, savedBoard), [cast, savedBoard]);
  const marks = useMemo(() => chart && footerMarksOf(chart, config), [chart, config]);

  const pick = (gong: number) => select(gong === selected ? undefined : gong);
  const clear = () => select(undefined);
  usePalaceKeys(selected, pick, clear);

  return (
    <div className="qm-center-page">
      <QimenHeader
        tab={tab}
        chart={chart}
        error={error}
        compact={compact}
        onSave={() => setSaving(true)}
        isDrawing={!!drawings}
        onDraw={() => draw(!drawings)}
      />
      <div className="qm-workspace">
        <div className="qm-board-view">
          <div className="qm-board-box" data-compact={compact || undefined}>
            {chart && marks && (
              <QimenInfoBar chart={chart} marks={marks} wuxingColor={options.wuxingColor} />
            )}
            <div className="qm-board-row">
              {chart ? (
                <QimenPlate
                  chart={chart}
                  options={options}
                  selectedGong={selected}
                  onPickGong={pick}
                />
              ) : (
                <div className="card qm-refused" role="alert">
                  <h2>这张奇门盘暂时出不来</h2>
                  <p className="selectable">{error}</p>
                  <p className="hint">起局时刻：{askTime}</p>
                </div>
              )}
              {chart && selected !== undefined && (
                <QimenPalaceDetail
                  chart={chart}
                  gong={selected}
                  config={config}
                  options={options}
                  tab={palaceTab}
                  onTab={(next) => setSettingValue('qimen.palace.tab', next)}
                  onClose={clear}
                />
              )}
              {chart && selected === undefined && (
                <div className="qm-pick-hint">
                  <p>
                    点击任一宫，这里会显示它的<b>克应</b>（十干克应 / 星门克应）与
                    <b>旺衰生克刑</b>关系图
                  </p>
                  <p className="hint">Esc 取消选中；数字键 1–9 直选；方向键按洛书方位移动</p>
                </div>
              )}
            </div>
          </div>
          {drawings && (
            <DrawingLayer
              board={tab.id}
              drawings={drawings}
              namePrefix={QIMEN_PLATE_KIND}
              caption={() => qimenCaption(tab, chart)}
              onClose={() => draw(false)}
            />
          )}
        </div>
        <QimenDock tab={tab} chart={chart} compact={compact} />
      </div>
      {saved && (
        <p className="pop qm-saved" role="status">
          {saved}
        </p>
      )}
      {isSaving && (
        <SaveQimenCaseDialog
          tab={tab}
          chart={chart}
          onClose={() => setSaving(false)}
          onSaved={({ uid, title, category, question, updated }) => {
            updateQimenTab(tab.id, { savedUid: uid, category, question, name: title || undefined });
            flashSaved(updated ? `已更新案例「${title}」` : `已保存到档案库（${title}）`);
          }}
        />
      )}
    </div>
  );
}
