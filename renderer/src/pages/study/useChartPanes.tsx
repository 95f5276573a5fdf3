import { errMsg, type PanType } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useState } from 'react';
import { type CaseCtx, caseIdOf, studyCaseSystem } from '../../study/cases/caseCtx';
import { ChartFloatingWindow } from '../../study/pane/ChartFloatingWindow';
import { useDialog } from '../../ui/DialogProvider';

/**
 * The id of a board's own window. It differs for a person's 八字 and 紫微, and for two unsaved charts
 * with the same name.
 */
function floatIdOf(studied: CaseCtx): string {
  const { uid, isStepped, bornDate } = studied;
  const born = uid || isStepped ? '' : ` ${bornDate}`;
  const system = studyCaseSystem(studied) === 'bazi' ? ' bazi' : '';
  return `study-case-${caseIdOf(studied)}${born}${system}`;
}

/** The boards of the cases, each in a pane over the conversation or in a window of its own. */
export function useChartPanes(list: readonly CaseCtx[]) {
  const { alert } = useDialog();
  const [open, setOpen] = useState<ReadonlySet<string>>(new Set());
  const [styles, setStyles] = useState<Readonly<Record<string, PanType>>>({});
  const show = (id: string, isShown: boolean) =>
    setOpen((before) => {
      const next = new Set(before);
      if (isShown) next.add(id);
      else next.delete(id);
      return next;
    });

  // When the user closes such a window, its pane returns to the page.
  const takeBack = useEffectEvent((floatId: string) => {
    const studied = list.find((each) => floatIdOf(each) === floatId);
    if (studied) show(caseIdOf(studied), true);
  });
  useEffect(() => desk.window.onFloatClosed((floatId) => takeBack(floatId)), []);

  async function popOut(studied: CaseCtx, panType: PanType): Promise<void> {
    const { name, person } = studied;
    try {
      const answer = await desk.window.createFloat({
        floatId: floatIdOf(studied),
        title: `命盘 · ${name}`,
        width: 480,
        height: 640,
        payload: {
          type: 'study',
          // With the uid, the window would show the stored birth instead of the stepped hour.
          uid: studied.isStepped ? '' : (studied.uid ?? ''),
          title: name,
          person,
          panType,
          system: studyCaseSystem(studied),
        },
      });
      if (answer.ok) show(caseIdOf(studied), false);
    } catch (error) {
      await alert(`弹出失败：${errMsg(error)}`);
    }
  }

  const shown = list.filter((studied) => open.has(caseIdOf(studied)));
  const panes = shown.map((studied, i) => {
    const { name, person, chart, liuyaoChart, liuyaoText, qimenText } = studied;
    const id = caseIdOf(studied);
    const panType = styles[id] ?? 'sihua';
    return (
      <ChartFloatingWindow
        key={id}
        title={name}
        system={studyCaseSystem(studied)}
        {...{ person, chart, liuyaoChart, liuyaoText, qimenText, panType }}
        initialPosition={i > 0 ? { left: 196 + 30 * i, top: 104 + 30 * i } : undefined}
        zIndex={40 + i}
        onPanTypeChange={(next) => setStyles({ ...styles, [id]: next })}
        onClose={() => show(id, false)}
        onPopOut={() => void popOut(studied, panType)}
      />
    );
  });
  return {
    panes,
    isOpen: (studied: CaseCtx) => open.has(caseIdOf(studied)),
    toggle: (studied: CaseCtx) => show(caseIdOf(studied), !open.has(caseIdOf(studied))),
  };
}
