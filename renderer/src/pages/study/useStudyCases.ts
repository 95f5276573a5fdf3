import type { PersonRow } from '@vondrel/bridge';
import { useState } from 'react';
import { useReadApp } from '../../app';
import type { CaseRow } from '../../archive/cases/caseRows';
import { reportError } from '../../lib/reportError';
import type { BoundCases } from '../../study/cases/boundCases';
import { type CaseCtx, MAX_CASES, studyCaseSystem } from '../../study/cases/caseCtx';
import {
  buildCasePayload,
  caseOfLiuYao,
  caseOfPerson,
  caseOfQimen,
} from '../../study/cases/makeCase';
import { isPersonSystem, type StudySystem, studySystemOption } from '../../study/studySystem';
import { useStoreValue } from '../../study/view/useStoreValue';
import { useDialog } from '../../ui/DialogProvider';

export type StudyCases = ReturnType<typeof useStudyCases>;

/** The cases of the page, and what the user does with them. */
export function useStudyCases(cases: BoundCases, firstSystem: StudySystem = 'ziwei') {
  const readApp = useReadApp();
  const { alert } = useDialog();
  const list = useStoreValue(cases, (state) => state.cases);
  const restored = useStoreValue(cases, (state) => state.restored);
  const [system, setSystem] = useState(firstSystem);
  /** True once the cases were changed: the conversation may have begun with others. */
  const [wasSwitched, setSwitched] = useState(false);

  // A stored conversation restores the kind of study together with its cases.
  const [followed, setFollowed] = useState(restored);
  if (followed !== restored) {
    setFollowed(restored);
    if (list[0]) setSystem(studyCaseSystem(list[0]));
  }

  const change = (next: readonly CaseCtx[]) => {
    setSwitched(true);
    cases.change({ cases: next });
  };
  const add = (picked: CaseCtx) => change([...cases.get().cases, picked]);
  const mayAdd = (uid: string, purpose: string): boolean => {
    const bound = cases.get().cases;
    if (bound.some((each) => each.uid === uid && !each.isStepped)) return false;
    if (bound.length < MAX_CASES) return true;
    void alert(`最多绑定 3 个案例（${purpose}）`);
    return false;
  };

  return {
    list,
    system,
    wasSwitched,

    /** `pickPerson` and `pickCase` return true if the case was added. */
    pickPerson(row: PersonRow): boolean {
      if (!mayAdd(row.uid, '对比/合盘用')) return false;
      add(caseOfPerson(row, system, readApp()));
      // The row is from when the picker was opened. The person may have been corrected since.
      void cases.renew({ uids: [row.uid] });
      return true;
    },

    async pickCase(row: CaseRow): Promise<boolean> {
      if (!mayAdd(row.brief.uid, '对比用')) return false;
      try {
        const picked = await readCase(row, readApp().settings);
        // Another case may have been added while this one was being read.
        if (!mayAdd(row.brief.uid, '对比用')) return false;
        // For 六爻 and 奇门 the new case becomes the main one. The others are there for comparison.
        if (isPersonSystem(system)) add(picked);
        else change([picked, ...cases.get().cases]);
        return true;
      } catch (error) {
        const kind = row.system === 'liuyao' ? '卦例' : '奇门案例';
        const isKnown = error instanceof UnfitCase;
        if (!isKnown) reportError(`读取${kind}失败`, error, { uid: row.brief.uid });
        void alert(isKnown ? error.message : `读取${kind}失败`);
        return false;
      }
    },

    removeCase: (studied: CaseCtx) => change(cases.get().cases.filter((each) => each !== studied)),

    switchStudySystem(next: StudySystem): void {
      if (next === system) return;
      setSystem(next);
      const [main] = list;
      if (!main) return;
      if (!isPersonSystem(next)) {
        const { label } = studySystemOption(next);
        const { label: bound } = studySystemOption(studyCaseSystem(main));
        void alert(
          `已切换到「${label}」：${label}案例请从「测卦」页签选择（选中即作为主案例）。\n\n` +
            `已绑定的${bound}案例不会随类型切换 —— 发送与导出都以主案例为准。`,
        );
        return;
      }
      change(
        list.map((each) =>
          isPersonSystem(studyCaseSystem(each))
            ? { ...each, ...buildCasePayload(each.person, next, readApp()) }
            : each,
        ),
      );
    },
  };
}

/** A saved case that can't be studied. The user sees the message. */
class UnfitCase extends Error {}

async function readCase(
  { system, brief: { uid } }: CaseRow,
  settings: Parameters<typeof caseOfQimen>[1],
): Promise<CaseCtx> {
  if (system === 'liuyao') {
    const row = await desk.liuyao.getCase(uid);
    if (!row?.chartJson) throw new UnfitCase('该卦例缺少排盘快照，无法用于研习');
    return caseOfLiuYao(row);
  }
  const row = await desk.qimen.getCase(uid);
  if (!row?.chartJson) throw new UnfitCase('该奇门案例缺少排盘快照，无法用于研习');
  const studied = caseOfQimen(row, settings);
  if (!studied.qimenText) {
    throw new UnfitCase('该奇门案例的盘面快照无法解析，无法用于研习');
  }
  return studied;
}
