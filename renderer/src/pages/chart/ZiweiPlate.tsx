/*
 * Draws the plate and keeps what the user selects on it. A click on a palace turns the present
 * view into the next one, whose lines, starting palace and 三方 then feed the plate. The view is
 * worked out from the birth chart, while the plate displays the chart with its time layer. That
 * layer belongs to the caller and is changed through setLayer.
 */
import { useMemo, useState } from 'react';
import { useActions, useApp } from '../../app';
import { ChartPlate } from '../../charts/ziwei/board/ChartPlate';
import type { MingpanProps } from '../../charts/ziwei/board/Mingpan';
import type { ZiweiStudyHover } from '../../charts/ziwei/board/palace/useZiweiStudyHover';
import { applyChartLayerJump } from '../../charts/ziwei/layers';
import { sanFangEnabledOf, sanFangOf } from '../../charts/ziwei/overlay';
import type { ChartData } from '../../charts/ziwei/types';
import { readSetting } from '../../settings/table';
import type { StudyPopup } from './explain/StudyPopup';
import { clickPalace, hitsByPalace, type PalaceView } from './flyingPalace';
import type { ZiweiChart } from './useZiweiChart';
import { buildZhuanGongMap } from './zhuanGong';

interface ZiweiPlateProps extends ZiweiChart, Pick<MingpanProps, 'isHidden' | 'onHide'> {
  studyOn: boolean;
  popup: StudyPopup<ZiweiStudyHover>;
}

/** The board of a Zi Wei chart, and what the user selects on it. */
export function ZiweiPlate(props: ZiweiPlateProps) {
  const { birth, shown, layer, setLayer, studyOn, popup, isHidden, onHide } = props;
  const panType = useApp((app) => app.panType);
  const settings = useApp((app) => app.settings);
  const fenxiang = useApp((app) => app.fenxiang);
  // The whole set of actions is handed to the middle of the board as its birth steps.
  const birthSteps = useActions();

  const showSanFang = sanFangEnabledOf(settings, panType);
  // The view before any click: no lines and no starting palace, only the 三方 that the settings ask
  // for.
  const untouched = useMemo<PalaceView>(
    () => ({ from: null, lines: [], sanFang: sanFangOf(birth, showSanFang) }),
    [birth, showSanFang],
  );
  // A selection belongs to one chart, so it ends when the tab or the time layer changes.
  const [picked, setPicked] = useState<{ on: ChartData; view: PalaceView } | null>(null);
  // Compared by identity, so nothing has to clear an old selection. It is merely ignored, and
  // would count again if the same chart object came back.
  const view = picked?.on === shown ? picked.view : untouched;

  // Applies to the 三合 style only, and has an effect only once a palace has been picked.
  const turns = panType === 'sanhe' && readSetting(settings, 'mingpan.sanhe.showZhuanGong');
  const mingpanProps: Partial<MingpanProps> = {
    birthSteps,
    isHidden,
    onHide,
    zhuanGongMap:
      turns && view.from ? buildZhuanGongMap(shown.palaces, view.from, layer.layer) : null,
    fgHuaByPalace: readSetting(settings, 'mingpan.showFeiGong')
      ? hitsByPalace(view.lines)
      : undefined,
    // Starts from the view on display, which is the untouched one on the first click or after a
    // change of chart.
    onPalaceClick: (dizhi) =>
      setPicked({ on: shown, view: clickPalace(birth, view, dizhi, showSanFang) }),
    studyOn,
    onStudyHover: popup.follow,
    onStudyProbe: popup.keep,
    // A jump that yields no layer leaves the present one as it is.
    onLayerJump(jump) {
      const next = applyChartLayerJump(birth, layer, jump);
      if (next) setLayer(next);
    },
  };
  // The test for sihua comes first, so the setting is looked up only for the other styles. If
  // false, the attribute is left out altogether.
  const namesOuterMarks =
    panType !== 'sihua' && readSetting(settings, `mingpan.${panType}.zihuaMark`) !== 'none';
  return (
    <div className="chart-plate-area" data-named={namesOuterMarks || undefined}>
      <ChartPlate
        className="canvas-area"
        data={shown}
        layer={layer}
        fenxiang={fenxiang}
        settings={settings}
        feiGongLines={view.lines}
        feiGongFrom={view.from}
        sanFang={view.sanFang}
        mingpanProps={mingpanProps}
      />
    </div>
  );
}
