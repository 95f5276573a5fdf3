import { errMsg } from '@vondrel/bridge';
import { useEffect, useState } from 'react';
import { type CaseCtx, caseIdOf, studyCaseSystem } from '../../study/cases/caseCtx';
import type { PanKind } from '../../settings/types';
import { ChartFloatingWindow } from '../../study/pane/ChartFloatingWindow';
import { useDialog } from '../../ui/DialogProvider';

const FLOAT_ID = 'study-case-';

/** The boards of the cases, each in a pane over the conversation or in a window of its own. */
export function useChartPanes(list: readonly CaseCtx[]) {
  const { alert } = useDialog();
  const [open, setOpen] = useState<ReadonlySet<string>>(new Set());
  const [styles, setStyles] = useState<Readonly<Record<string, PanKind>>>({});
  const show = (id: string, isShown: boolean) =>
    setOpen((before) => {
      const next = new Set(before);
      if (isShown) next.add(id);
      else next.delete(id);
      return next;
    });

  // The pane of a window that was closed is back in the page.
  useEffect(
    () =>
      desk.window.onFloatClosed((floatId) => {
        if (floatId.startsWith(FLOAT_ID)) show(floatId.slice(FLOAT_ID.length), true);
      }),
    [],
  );

  async function popOut(studied: CaseCtx, panType: PanKind): Promise<void> {
    const { name, person } = studied;
    const id = caseIdOf(studied);
    try {
      const answer = await desk.window.createFloat({
        floatId: FLOAT_ID + id,
        title: `命盘 · ${name}`,
        width: 480,
        height: 640,
        payload: {
          type: 'study',
          // By its uid the window would show the birth in the archive, and not the hour tried out.
          uid: studied.isStepped ? '' : (studied.uid ?? ''),
          title: name,
          person,
          panType,
          system: studyCaseSystem(studied),
        },
      });
      if (answer.ok) show(id, false);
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
