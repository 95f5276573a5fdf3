/*
 * Collects a question, a time and a casting method, and turns them into a chart. The draft has two
 * layers: defaults in `initial`, and over them what the user has entered, which `useDialogDraft`
 * holds. They are merged on each render, and the inputs write only to the second layer: plain
 * fields through `change`, lines and numbers through `cast`, which also records when casting
 * began. `castDraft` builds the chart or throws, and what it throws is shown as a refusal while
 * the dialog stays open.
 */
import { errMsg } from '@vondrel/bridge';
import type { LiuYaoChart } from '@vondrel/liuyao';
import { useState } from 'react';
import { BirthTimePicker } from '../../../archive/time/BirthTimePicker';
import { stateFromDate } from '../../../birth/birthTime';
import { asShown } from '../../../lib/chinese/display';
import { useDialogDraft } from '../../../lib/useDialogDraft';
import { Chip } from '../../../ui/Chip';
import { FormRow } from '../../../ui/FormRow';
import { ClockIcon } from '../../../ui/icons';
import { Modal } from '../../../ui/Modal';
import { Tabs } from '../../../ui/Tabs';
import { TextArea } from '../../../ui/TextArea';
import { CoinToss } from './CoinToss';
import {
  castDraft,
  type CastingDraft,
  type EnteredCast,
  hasAllLines,
  isBegun,
  lossOf,
  momentOf,
  newDraft,
  timeOf,
  tossOnce,
} from './draft';
import { ManualLines, Numbers } from './MethodInput';
import { CATEGORIES, METHODS, PRINCIPLE } from './methods';
import '../../../ui/dialogs.css';
import './casting.css';

interface AddLiuYaoDialogProps {
  onClose: () => void;
  onCreate: (chart: LiuYaoChart) => void;
}

/** Casts a hexagram: 一事一卦. */
export function AddLiuYaoDialog({ onClose, onCreate }: AddLiuYaoDialogProps) {
  // The initializer runs once, so the default time doesn't move on with each render. `castAnew` is
  // what replaces it.
  const [initial, setInitial] = useState(() => newDraft(new Date()));
  // Only what the user entered is stored. The default time isn't, so that the next opening starts
  // with the time it has then.
  const [entered, setEntered] = useDialogDraft<EnteredCast>('cast', () => ({}));
  // Worked out before the merge and laid over both layers, because `entered` may hold only a cast
  // time or a calendar and no full time.
  const time = timeOf(entered, initial.time);
  const draft: CastingDraft = { ...initial, ...entered, time };
  const [isSpinning, setSpinning] = useState(false);
  // `isTime` sends the message to the time picker as well as to the footer.
  const [refusal, setRefusal] = useState<{ text: string; isTime: boolean } | null>(null);
  const { question, method, tosses } = draft;
  // Merges into the latest state and not into the one of this render, so two changes in a row
  // don't undo each other. A key set to undefined overwrites the old value, which is how the time
  // and the cast time are cleared.
  const change = (part: EnteredCast) => setEntered((now) => ({ ...now, ...part }));
  /** For lines and numbers, which belong to the moment at which the user began to cast them. */
  const cast = (part: Partial<CastingDraft>) =>
    change({ ...part, ...(!isBegun(draft) && { castTime: stateFromDate(new Date()) }) });
  // Drops the lines together with their moment, so that the next toss counts as a beginning again
  // and gets a new cast time. The question, the method and a time entered by hand stay.
  const castAnew = () => {
    setInitial(newDraft(new Date()));
    change({ tosses: [], castTime: undefined });
  };

  // One press starts the coins and the next stops them and adds a line, so six lines take twelve
  // presses. The line goes through `cast`: the first one sets the cast time, and the later ones
  // leave it alone. The limit of six is kept by `CoinToss`, which stops calling this once it has
  // them.
  const handleToss = () => {
    if (isSpinning) cast({ tosses: [...tosses, tossOnce()] });
    setSpinning(!isSpinning);
  };
  const handleBuild = () => {
    // Cleared before the attempt, so that an old message doesn't outlive the input it was about.
    setRefusal(null);
    try {
      onCreate(castDraft(draft));
    } catch (failure) {
      // The error doesn't tell which input it concerns, so the time is checked again on its own.
      // If `momentOf` rejects it, the picker is marked too.
      setRefusal({ text: errMsg(failure), isTime: !momentOf(draft).ok });
    }
  };

  // Casting again is offered only once there is a toss, and not while the coins spin, as the next
  // press would add a line to the emptied list. 排盘 waits for `hasAllLines`; what that doesn't
  // catch, such as an impossible date, comes back as a refusal.
  const footer = (
    <>
      {refusal ? (
        <p className="dialog-error ly-rule" role="alert">
          {refusal.text}
        </p>
      ) : (
        <span className="hint ly-rule">纳甲筮法 · 一事一卦</span>
      )}
      {method === 'ONLINE' && tosses.length > 0 && (
        <button type="button" className="btn" disabled={isSpinning} onClick={castAnew}>
          重新摇卦
        </button>
      )}
      <button type="button" className="btn" onClick={onClose}>
        取消
      </button>
      <button
        type="button"
        className="btn btn-primary"
        disabled={!hasAllLines(draft)}
        onClick={handleBuild}
      >
        排盘
      </button>
    </>
  );
  const principle = PRINCIPLE[method];
  return (
    <Modal title="添加六爻卦盘" width={740} loses={lossOf(draft)} onClose={onClose} footer={footer}>
      <div className="ly-casting">
        <TextArea
          className="field"
          aria-label="所测何事"
          rows={2}
          placeholder="所测何事：请集中精力，默想所占之事后写下问题，例如：这次跳槽是否顺利？"
          value={question}
          onChange={({ target }) => change({ question: target.value })}
        />
        <div className="ly-presets">
          <span className="hint">快捷占事（点击填充问题）</span>
          {CATEGORIES.map((preset) => (
            <Chip
              key={preset.label}
              label={preset.label}
              title={`取用神：${preset.yongShen} · 顺带归类：${preset.cat}`}
              isActive={question === asShown(preset.question)}
              onPick={() => change({ question: asShown(preset.question), category: preset.cat })}
            />
          ))}
        </div>
        <BirthTimePicker
          label="起卦时间"
          value={time}
          refusal={refusal?.isTime ? refusal : null}
          // Another calendar alone is no entered time: coins thrown later still have their own.
          onChange={(next) =>
            change(
              entered.time || next.mode === time.mode ? { time: next } : { calendar: next.mode },
            )
          }
          timeActions={
            <button
              type="button"
              className="btn"
              title="取当前时刻"
              onClick={() =>
                change({
                  time: undefined,
                  castTime: stateFromDate(new Date()),
                  calendar: undefined,
                })
              }
            >
              <ClockIcon />
              现在
            </button>
          }
        />
        <p className="hint">
          起卦时刻决定月建日辰，请按实际起卦瞬间填写（可用「现在」一键取当前时刻）。
        </p>
        <FormRow label="起卦方式">
          <Tabs
            label="起卦方式"
            items={METHODS}
            active={method}
            onPick={(next) => {
              // The lines and numbers of the other methods stay in the draft, so switching back
              // finds them again. The refusal goes, since it was about the method just left.
              change({ method: next });
              setRefusal(null);
            }}
          />
        </FormRow>
        <section className="ly-method">
          {method === 'ONLINE' && (
            <CoinToss tosses={tosses} isSpinning={isSpinning} onPress={handleToss} />
          )}
          {method === 'MANUAL' && <ManualLines draft={draft} onChange={cast} />}
          {(method === 'NUMBER_1' || method === 'NUMBER_2') && (
            <Numbers draft={draft} onChange={cast} />
          )}
          {method === 'TIME' && (
            <p className="hint">按起卦时刻的年月日时数起卦（上卦、下卦、动爻由时辰推算）。</p>
          )}
          {principle && (
            <div className="ly-principle">
              <h3>起卦原理：</h3>
              {principle.map((line) => (
                <p key={line}>{line}</p>
              ))}
            </div>
          )}
        </section>
      </div>
    </Modal>
  );
}
