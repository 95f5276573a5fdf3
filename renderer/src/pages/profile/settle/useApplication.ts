import { useEffect, useState } from 'react';
import { doOnce, mayBeDone } from '../../../lib/doOnce';
import { isSameSum } from '../../../lib/traces';

const REPEAT_AFTER = 60;

/** The input for a payout. It is kept when the dialog closes. */
export function useApplication(uid: string) {
  const key = `settle ${uid}`;
  const own = desk.as(uid);
  /** The amount that the user typed; undefined while the proposed one is used. */
  const [amount, setAmount] = useState<number>();
  const [vcode, setVcode] = useState('');
  const [verifyNo, setVerifyNo] = useState('');
  /** Seconds until the user can ask for another code. */
  const [seconds, setSeconds] = useState(0);

  useEffect(() => {
    if (seconds === 0) return;
    const timer = setTimeout(() => setSeconds(seconds - 1), 1000);
    return () => clearTimeout(timer);
  }, [seconds]);

  async function handleSendVcode(): Promise<void> {
    const sent = await own.profile.sendSettlementVcode();
    setVerifyNo(sent?.verifyNo ?? '');
    setVcode('');
    setSeconds(REPEAT_AFTER);
  }

  /** Resolves to true if an earlier try had succeeded. Then this call applied for nothing. */
  async function handleApply(coins: number): Promise<boolean> {
    const wasDone = await doOnce({
      key,
      amount: coins,
      // On another computer, the user may have applied for another amount meanwhile. Tries that were
      // stored without an amount are compared with the latest application only.
      find: async (applied) => {
        const { list } = await own.profile.settleHistory(1, applied === undefined ? 1 : 10);
        return [
          list.map(({ applyAmount, settleNo }) =>
            isSameSum(applied, applyAmount) ? settleNo : undefined,
          ),
        ];
      },
      act: () => own.profile.settleApply(coins, verifyNo, vcode.trim()),
    });
    setVcode('');
    setVerifyNo('');
    setSeconds(0);
    return wasDone;
  }

  return {
    amount,
    setAmount,
    vcode,
    setVcode,
    verifyNo,
    seconds,
    handleSendVcode,
    handleApply,
    /** Whether the answer to the last application was lost. */
    mayHaveApplied: () => mayBeDone(key),
  };
}

export type Application = ReturnType<typeof useApplication>;
