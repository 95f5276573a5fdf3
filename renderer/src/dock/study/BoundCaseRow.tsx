/*
 * Shows the row above the question field that tells which case is bound, and lets the user bind or
 * unbind it. It reads the case store itself but leaves binding to the callbacks, since the panel
 * also has to remember whether the user unbound the case by hand. With no bound case it offers the
 * board on screen, and with no board either it shows nothing.
 */
import type { NoteRefPayload } from '@vondrel/bridge';
import { genderText } from '../../birth/personInput';
import type { BoundCases } from '../../study/cases/boundCases';
import {
  type CaseCtx,
  caseHasChart,
  shortMomentText,
  studyCaseSystem,
} from '../../study/cases/caseCtx';
import { NoteRefButton } from '../../study/notes/NoteRefButton';
import { ReferenceSwitch } from '../../study/view/ReferenceSwitch';
import { useStoreValue } from '../../study/view/useStoreValue';
import { CloseIcon, FolderIcon } from '../../ui/icons';
import { caseSystemText } from './panelTexts';

interface BoundCaseRowProps {
  cases: BoundCases;
  currentCase: CaseCtx | null;
  onBind: () => void;
  onUnbind: () => void;
  onNotes: (notes: NoteRefPayload | null) => void;
}

const UNBIND = '解除绑定案例（提问不再带整盘，仅保留浮窗宫/星实况作参考；可随时重新绑定当前盘面）';

/** Shows the case that the conversation is about. */
export function BoundCaseRow({ cases, currentCase, onBind, onUnbind, onNotes }: BoundCaseRowProps) {
  const { cases: list, isReferenced } = useStoreValue(cases, (state) => state);
  // Only the first case counts here; an empty list gives undefined.
  const [bound] = list;
  if (!bound) {
    if (!currentCase) return null;
    const kind = studyCaseSystem(currentCase) === 'bazi' ? '八字盘（四柱）' : '盘面';
    return (
      <div className="study-bound">
        <b>
          <FolderIcon /> 未绑定案例
        </b>
        <span className="hint">
          绑定当前盘面后每轮自动结合其{caseSystemText(currentCase)}解读；不绑定也可直接提问
        </span>
        <button
          type="button"
          className="link"
          title={`把当前打开的${kind}绑定为主案例并自动引用`}
          onClick={onBind}
        >
          ＋ 绑定当前盘面
        </button>
      </div>
    );
  }
  const { uid, name } = bound;
  // For these two systems the row leaves out gender and the button for notes, and the name may be
  // translated. Otherwise `translate="no"` keeps the browser from translating a person's name.
  const isAsked = ['liuyao', 'qimen'].includes(studyCaseSystem(bound));
  const when = shortMomentText(bound);
  // The trim removes the space that would be left in front if the gender text is empty. The second
  // entry is also shown alone after the name.
  const about = [name, isAsked ? when : `${genderText(bound)} ${when}`.trim()];
  return (
    <div className="study-bound">
      <b>
        <FolderIcon /> 绑定案例
      </b>
      <span
        className="study-bound-name"
        title={`${about.join(' · ')}　${tipOf(bound, isReferenced)}`}
      >
        <span translate={isAsked ? undefined : 'no'}>{name}</span> · {about[1]}
      </span>
      {studyCaseSystem(bound) === 'bazi' && (
        <span className="badge" title="本案例按八字（四柱）体系解读">
          八字
        </span>
      )}
      <button
        type="button"
        className="btn-icon"
        title={UNBIND}
        aria-label="解除绑定案例"
        onClick={onUnbind}
      >
        <CloseIcon />
      </button>
      <ReferenceSwitch cases={cases} />
      {!isAsked && (
        <NoteRefButton uid={uid} name={name} onChange={onNotes} disabled={!isReferenced} />
      )}
      <span className="hint">{tipOf(bound, isReferenced)}</span>
    </div>
  );
}

/**
 * Used for both the tooltip and the visible hint. The missing chart is checked first, because then
 * no chart goes along whether referencing is on or off.
 */
function tipOf(bound: CaseCtx, isReferenced: boolean): string {
  if (!caseHasChart(bound)) {
    return '该案例未随会话保存盘面：提问不带盘（可点右侧 × 解除绑定，再点「＋ 绑定当前盘面」重新结合）';
  }
  return isReferenced
    ? `每轮自动引用其${caseSystemText(bound)}`
    : '引用已关闭：不带整盘（浮窗宫/星实况仍作参考）';
}
