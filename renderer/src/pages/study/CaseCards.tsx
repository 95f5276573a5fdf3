/*
 * Draws the tools above the study chat: a choice of the study kind, a card for each case, a link
 * to add one, and hints about the main case. The main case is simply the first of the list, so
 * removing it makes the next one main. No state is kept here. The list and the kind come from
 * `cases` and are changed through it, while boards, notes and the picker belong to the parent and
 * are reached by the callbacks.
 */
import type { NoteRefPayload } from '@vondrel/bridge';
import { genderText } from '../../birth/personInput';
import { firstClick } from '../../lib/firstClick';
import {
  type CaseCtx,
  caseHasChart,
  caseIdOf,
  momentText,
  studyCaseSystem,
} from '../../study/cases/caseCtx';
import { NoteRefButton } from '../../study/notes/NoteRefButton';
import { chartCode } from '../../study/notes/noteRefs';
import {
  isPersonSystem,
  normalizeStudySystem,
  STUDY_SYSTEMS,
  studySystemOption,
} from '../../study/studySystem';
import { CloseIcon, FolderIcon } from '../../ui/icons';
import type { StudyCases } from './useStudyCases';

interface CaseCardsProps {
  cases: StudyCases;
  isOpen: (studied: CaseCtx) => boolean;
  /** Shows or hides the board of a case. */
  onToggle: (studied: CaseCtx) => void;
  /**
   * `caseId` comes from caseIdOf, which also gives the key of the card, so the parent can hold the
   * notes of each case apart.
   */
  onNotes: (caseId: string, notes: NoteRefPayload | null) => void;
  onAdd: () => void;
}

/** The kind of study, and the cards of its cases. */
export function CaseCards({ cases, isOpen, onToggle, onNotes, onAdd }: CaseCardsProps) {
  const { list, system } = cases;
  // Undefined for an empty list. The add link then invites a first choice, and both hints at the
  // end stay away.
  const [main] = list;
  // May differ from `system`, the kind chosen above. A hint then says that sending and export
  // follow the main case, and that the kind matters just for cases chosen next.
  const mainSystem = main && studyCaseSystem(main);
  // Cases that are no persons keep their place as an empty string. Filtering them out would shift
  // the later names against the cards: a hexagram followed by a person must give ['', name], as
  // the person's code is chartCode(1).
  const names = list.map((each) => (isPersonSystem(studyCaseSystem(each)) ? each.name : ''));
  return (
    <div className="study-tools compact">
      <label>
        类型
        <select
          className="field"
          aria-label="研习类型（术数体系）"
          title={studySystemOption(system).hint}
          value={system}
          onChange={({ target }) => cases.switchStudySystem(normalizeStudySystem(target.value))}
        >
          {STUDY_SYSTEMS.map(({ key, label }) => (
            <option key={key} value={key}>
              {label}
            </option>
          ))}
        </select>
      </label>
      <span>研习案例</span>
      {list.map((studied, i) => (
        <article key={caseIdOf(studied)} className="study-case" data-main={i === 0 || undefined}>
          {i === 0 && <span className="badge badge-brand">主</span>}
          <b
            title={`${studied.name} ${placeOf(studied)}`}
            translate={isPersonSystem(studyCaseSystem(studied)) ? 'no' : undefined}
          >
            {studied.name}
          </b>
          <small>{placeOf(studied)}</small>
          {isPersonSystem(studyCaseSystem(studied)) && (
            <NoteRefButton
              uid={studied.uid}
              name={studied.name}
              code={chartCode(i)}
              names={names}
              onChange={(notes) => onNotes(caseIdOf(studied), notes)}
            />
          )}
          <button
            type="button"
            className="link"
            title="查看完整盘面（浮动窗口）"
            aria-pressed={isOpen(studied)}
            onClick={(event) => firstClick(event, () => onToggle(studied))}
          >
            查看盘面
          </button>
          <button
            type="button"
            className="btn-icon"
            title="移除"
            aria-label={`移除案例：${studied.name}`}
            onClick={(event) => firstClick(event, () => cases.removeCase(studied))}
          >
            <CloseIcon />
          </button>
        </article>
      ))}
      <button type="button" className="link" onClick={onAdd}>
        {main ? (
          '+ 添加案例'
        ) : (
          <>
            <FolderIcon /> 还没有案例 · [从档案库选择]
          </>
        )}
      </button>
      {main && mainSystem !== system && (
        <p className="hint">
          发送/导出以主案例「{main.name}」的{studySystemOption(mainSystem).label}
          为准；「类型」只影响新选案例
        </p>
      )}
      {main && !caseHasChart(main) && (
        <p className="hint">该主案例没有可重排的盘面材料，本轮只发送提问（不带盘）</p>
      )}
    </div>
  );
}

/** The details after the name: gender and birth, or the board and its time. */
function placeOf(studied: CaseCtx): string {
  const { liuyaoChart, bornDate } = studied;
  // An empty `bornDate` gives an empty string, so no label stands without its time. Sixteen
  // characters end a text in the form of an ISO date and time at the minutes.
  const asked = (what: string) => bornDate && ` · ${what} ${bornDate.slice(0, 16)}`;
  switch (studyCaseSystem(studied)) {
    case 'liuyao': {
      // The empty object stands in for a case without a hexagram chart: both names are then
      // undefined and the line begins with 六爻.
      const { benGua, bianGua } = liuyaoChart ?? {};
      // The arrow appears just between two names: 乾 and 姤 give 乾 → 姤, while a chart without
      // `bianGua` gives 乾 alone.
      const names = [benGua?.name ?? '六爻', bianGua?.name].filter(Boolean).join(' → ');
      return `· ${names}${asked('起卦')}`;
    }
    case 'qimen':
      return `· 奇门遁甲${asked('起局')}`;
    // Every system without a branch above is described by gender and moment of birth.
    default:
      return `· ${genderText(studied)} ${momentText(studied)}`;
  }
}
