/*
 * Offers charts for the current time, for a random time or for a number that the user types. Each
 * choice ends in `cast`, which takes a birth from the engine, adds it as a tab, shows the chart
 * page and closes the dialog. The state is just the typed text, which also decides whether the
 * number field is visible.
 */
import { GenderEnum, InputInfo, ZiZhanTypeEnum } from '@vondrel/engine';
import { useState } from 'react';
import { useActions } from '../../app';
import { typedDigits } from '../../lib/typedDigits';
import { Modal } from '../../ui/Modal';
import './ZiZhanDialog.css';

const { CUR_MALE, CUR_FEMAIL, RANDOM, RANDOM_NUM } = ZiZhanTypeEnum;

const TAB_NAMES: Readonly<Record<ZiZhanTypeEnum, string>> = {
  [CUR_MALE]: '紫占·男',
  [CUR_FEMAIL]: '紫占·女',
  [RANDOM]: '紫占·随机',
  [RANDOM_NUM]: '紫占·报数',
};

/** 紫占: opens the chart of the current time, or of a random one. */
export function ZiZhanDialog({ onClose }: { onClose: () => void }) {
  const { addTab, setPage } = useActions();
  /** The typed number; undefined until the user opens its field. */
  const [digits, setDigits] = useState<string>();

  // Only `castNumber` passes a `number`; the other three kinds leave it undefined.
  const cast = (kind: ZiZhanTypeEnum, number?: number) => {
    const { gender, year, month, day, hour, minute } = InputInfo.genInputInfo(kind, number);
    const name = TAB_NAMES[kind];
    // The tab and its person share one name, because there is no real person behind such a chart.
    // `isOfPresent` holds for the two kinds that use the current time, not for the random ones.
    addTab({
      name,
      shushu: 'ziwei',
      person: {
        name,
        gender: gender === GenderEnum.MAIL ? 'male' : 'female',
        year,
        month,
        day,
        hour,
        minute,
        dateType: 'solar',
      },
      origHour: hour,
      isOfPresent: kind === CUR_MALE || kind === CUR_FEMAIL,
    });
    setPage('chart');
    onClose();
  };
  // A hidden field gives NaN and an empty one gives 0. Both fail `number >= 1`, whereas `number <
  // 1` would let NaN through.
  const number = Number(digits);
  const castNumber = () => {
    // The Enter key gets here without passing the disabled button, so the number is checked again.
    if (number >= 1) cast(RANDOM_NUM, number);
  };

  const footer = (
    <button type="button" className="btn" onClick={onClose}>
      关闭
    </button>
  );
  return (
    <Modal title="紫占" width={380} onClose={onClose} footer={footer}>
      <p className="hint">以当前时间或随机时间排盘，为当下问题提供命理参考</p>
      <div className="zizhan-kinds">
        <button type="button" className="btn btn-primary" onClick={() => cast(CUR_MALE)}>
          当前时间 · 男
        </button>
        <button type="button" className="btn" onClick={() => cast(CUR_FEMAIL)}>
          当前时间 · 女
        </button>
        <button type="button" className="btn" onClick={() => cast(RANDOM)}>
          随机时间排盘
        </button>
        <button type="button" className="btn" onClick={() => setDigits('')}>
          输入随机数排盘
        </button>
      </div>
      {digits !== undefined && (
        <div className="zizhan-number">
          <input
            className="field"
            aria-label="随机数"
            autoFocus
            inputMode="numeric"
            placeholder="请输入1~999范围内数字"
            value={digits}
            onChange={({ target }) => setDigits(typedDigits(target).slice(0, 3))}
            onKeyDown={(event) => {
              // While an input method is composing, Enter confirms its text and must not cast the
              // chart.
              if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
              // The focus goes back to the button that opened the dialog, which the same key press
              // would press too.
              event.preventDefault();
              castNumber();
            }}
          />
          <button type="button" className="btn" onClick={() => setDigits(undefined)}>
            取消
          </button>
          <button
            type="button"
            className="btn btn-primary"
            disabled={!(number >= 1)}
            onClick={castNumber}
          >
            确认
          </button>
          <p className="hint">*输入您想到第一个数字</p>
        </div>
      )}
    </Modal>
  );
}
