import { useEffect, useState } from 'react';
import { doOnce } from '../../../lib/doOnce';

const REPEAT_AFTER = 60;

/** An application for a settlement, as far as it is filled in. It outlives its dialog. */
export function useApplication(uid: string) {
  /** As typed; missing while the proposed one holds. */
  const [amount, setAmount] = useState<number>();
  const [vcode, setVcode] = useState('');
  const [verifyNo, setVerifyNo] = useState('');
  /** Until another code can be asked for. */
  const [seconds, setSeconds] = useState(0);

  useEffect(() => {
    if (seconds === 0) return;
    const timer = setTimeout(() => setSeconds(seconds - 1), 1000);
    return () => clearTimeout(timer);
  }, [seconds]);

  async function handleSendVcode(): Promise<void> {
    const sent = await desk.profile.sendSettlementVcode();
    setVerifyNo(sent?.verifyNo ?? '');
    setVcode('');
    setSeconds(REPEAT_AFTER);
  }

  /** Answers whether an earlier try had gone through: then this one applied for nothing. */
  async function handleApply(coins: number): Promise<boolean> {
    const wasDone = await doOnce({
      key: `settle ${uid}`,
      find: async () => {
        const { list } = await desk.profile.settleHistory(1, 1);
        return [list.map(({ settleNo }) => settleNo)];
      },
      act: () => desk.profile.settleApply(coins, verifyNo, vcode.trim()),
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
  };
}

export type Application = ReturnType<typeof useApplication>;
