import type { LocalUser } from '@vondrel/bridge';
import { doOnce, mayBeDone } from '../../lib/doOnce';
import { isSameSum } from '../../lib/traces';

export type TipTarget =
  | { scene: 'response'; responseId: number | string; nickname?: string }
  | { scene: 'asker'; nickname?: string };

const idOf = (target: TipTarget, consultNo: string) =>
  target.scene === 'asker' ? { consultNo } : { responseId: target.responseId };
const keyOf = (uid: string, target: TipTarget, consultNo: string) =>
  `tip ${uid} ${Object.values(idOf(target, consultNo)).join()}`;

/** Whether the user may have tipped already, because the answer to the last try was lost. */
export const mayHaveTipped = (...tip: Parameters<typeof keyOf>): boolean =>
  mayBeDone(keyOf(...tip));

/** Resolves to true if an earlier try had succeeded, so that nothing was paid this time. */
export function tipOnce(
  user: Pick<LocalUser, 'uid' | 'nickname'>,
  target: TipTarget,
  consultNo: string,
  amount: number,
): Promise<boolean> {
  const own = desk.as(user.uid);
  const readTips = () =>
    target.scene === 'asker'
      ? own.community.tipsByConsult(consultNo)
      : own.community.tipsByResponse(target.responseId);

  return doOnce({
    key: keyOf(user.uid, target, consultNo),
    amount,
    // Others may give the same amount or have the same nickname, and the user may tip somebody else
    // meanwhile. So the tips are compared by both, and the user's payments as well.
    find: async (coins) => {
      const [tips, { records }, { nickname }] = await Promise.all([
        readTips(),
        own.pay.transactions(1, 20),
        // The page may not know yet that the nickname was changed on another computer.
        own.auth.userInfo(),
      ]);
      const isOwn = (sender?: string) => !sender || [nickname, user.nickname].includes(sender);
      return [
        tips.map(({ tipId, fromNickname, amount: given }) =>
          isOwn(fromNickname) && isSameSum(coins, given) ? tipId : undefined,
        ),
        records.map(({ transNo, transType, amount: paid }) =>
          transType === 'CONSUME_TIP' && isSameSum(coins, paid) ? transNo : undefined,
        ),
      ];
    },
    act: () => own.community.tip({ ...idOf(target, consultNo), amount }),
  });
}
