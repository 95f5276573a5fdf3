/*
 * Lets the user pick a preset or typed amount of coins and sends it as a tip. The chosen amount is
 * checked against the minimum and, where it could be read, the balance; `tip` then runs `tipOnce`
 * through `send`, so a try whose answer was lost isn't paid twice. Success reports to the parent
 * and closes the panel, while a failure stays in the panel with the amount intact. A request can
 * outlast the panel or its target, so each outcome is compared with `shown` before it touches the
 * panel.
 */
import { errMsg } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useApp, useOnline } from '../../app';
import { Chip } from '../../ui/Chip';
import { useDialog } from '../../ui/DialogProvider';
import { Entries } from '../../ui/Entries';
import { WithNames } from '../../ui/WithNames';
import { TIP_AMOUNTS, TIP_MIN } from '../model/options';
import { coinsText } from '../model/texts';
import { useAskLogin } from '../useAskLogin';
import { useSending } from '../useSending';
import { mayHaveTipped, type TipTarget, tipOnce } from './tipOnce';
import './tipPanel.css';

interface TipPanelProps {
  target: TipTarget;
  consultNo: string;
  onClose: () => void;
  /**
   * Also called when an earlier try turns out to have succeeded, and even if the panel has been
   * closed meanwhile. It comes before `onClose`.
   */
  onSuccess: () => void;
}

/** Sends coins to the author of an answer, or to the asker. */
export function TipPanel({ target, consultNo, onClose, onSuccess }: TipPanelProps) {
  const user = useApp((app) => app.user);
  const askLogin = useAskLogin();
  const { alert } = useDialog();
  const send = useSending();
  const [amount, setAmount] = useState<number>(100);
  const [isCustom, setIsCustom] = useState(false);
  const [custom, setCustom] = useState('');
  // If the balance can't be read, only the service checks it.
  const purse = useOnline(() => desk.pay.balance(), []);
  const balance = purse.value?.balance;
  const [submitting, setSubmitting] = useState(false);
  const [error, setError] = useState('');
  // Identifies the target for comparison only. The asker has no response id, so the topic number
  // stands in for it.
  const targetId = target.scene === 'response' ? target.responseId : consultNo;
  /**
   * The target that the panel shows now, for requests that outlive it; undefined once it is closed.
   */
  const shown = useRef<typeof targetId>(undefined);
  // Text that doesn't parse, such as an empty field, becomes 0, and a fraction is cut: "12.7"
  // gives 12.
  const finalAmount = isCustom ? parseInt(custom, 10) || 0 : amount;
  // A tip that may have arrived has been paid for, and its repeat costs nothing.
  const mayBeDone = () => user !== null && mayHaveTipped(user.uid, target, consultNo);
  // With a balance of 80, a tip of 100 is too much, but not while an earlier try is unsettled. An
  // unknown balance blocks nothing.
  const isTooMuch = balance !== undefined && finalAmount > balance && !mayBeDone();

  // Without a user there is nobody to pay, so the panel gives way to the login. As an effect event
  // it can run once on mount and still use the current props.
  const open = useEffectEvent(() => {
    if (user) return;
    askLogin();
    onClose();
  });
  useEffect(() => open(), []);
  useEffect(() => {
    shown.current = targetId;
    // Runs on closing and before a switch to another target, so a late result never finds an
    // outdated id here.
    return () => {
      shown.current = undefined;
    };
  }, [targetId]);

  async function tip() {
    if (finalAmount < TIP_MIN) return setError(`最低打赏 ${TIP_MIN} Vond币`);
    // The button stays enabled in this case, so the check has to be here as well.
    if (isTooMuch) return setError('Vond币余额不足');
    setError('');
    setSubmitting(true);
    try {
      const isSent = await send(`打赏 ${coinsText(finalAmount)}`, async (sender) => {
        // True means that the earlier tip had arrived and nothing was paid now, so the user is
        // told. `onSuccess` follows either way.
        if (await tipOnce(sender, target, consultNo, finalAmount)) {
          void alert('上一次的打赏已经到账，这次没有再扣 Vond币');
        }
        onSuccess();
      });
      // `targetId` is the one from when the request began. If it was r1 and the panel now shows
      // r2, the panel for r2 stays open.
      if (isSent && shown.current === targetId) onClose();
    } catch (failure) {
      // Without its panel the failure needs a dialog. The title claims a failed tip only if the
      // coins can't have arrived.
      if (shown.current === targetId) setError(errMsg(failure));
      else void alert(errMsg(failure), mayBeDone() ? '打赏' : '打赏失败');
      // The coins may have been spent on another computer.
      void purse.reload();
    }
    // Reached after a failure too, because the catch block doesn't throw again.
    setSubmitting(false);
  }

  return (
    <section className="tip-panel" aria-label="打赏">
      <header>
        <b>
          <WithNames
            text={
              target.scene === 'response'
                ? `打赏回答「${target.nickname || '匿名'}」`
                : '打赏发起人'
            }
            names={[target.nickname]}
          />
        </b>
        <button type="button" className="link" onClick={onClose}>
          收起
        </button>
      </header>
      <Entries isSending={submitting}>
        <div className="tip-amounts">
          {TIP_AMOUNTS.map((coins) => (
            <Chip
              key={coins}
              label={String(coins)}
              isActive={!isCustom && coins === amount}
              onPick={() => {
                // The typed number is left in `custom`, so it is there again when the user returns
                // to the custom field.
                setIsCustom(false);
                setAmount(coins);
                setError('');
              }}
            />
          ))}
          <Chip
            label="自定义"
            isActive={isCustom}
            onPick={() => {
              setIsCustom(true);
              setError('');
            }}
          />
        </div>
        {isCustom && (
          <input
            className="field"
            type="number"
            min={TIP_MIN}
            aria-label="打赏数量"
            placeholder={`最低 ${TIP_MIN} Vond币`}
            value={custom}
            autoFocus
            onChange={({ target: { value } }) => {
              // The raw text is stored, so the field can be empty while typing; the amount is then
              // 0 and the button disabled.
              setCustom(value);
              setError('');
            }}
          />
        )}
      </Entries>
      <p className="tip-balance">
        余额：{balance === undefined ? (purse.error ? '暂时无法读取' : '…') : coinsText(balance)}
        {isTooMuch && <span className="tip-error">余额不足</span>}
      </p>
      {error && (
        <p className="tip-error" role="alert">
          {error}
        </p>
      )}
      <button
        type="button"
        className="btn btn-primary"
        disabled={submitting || finalAmount < TIP_MIN}
        onClick={() => void tip()}
      >
        {submitting ? '打赏中…' : `打赏 ${coinsText(finalAmount)}`}
      </button>
      <p className="hint">打赏为自愿行为，一经确认不可退款</p>
    </section>
  );
}
