import type { LocalUser } from '@vondrel/bridge';
import { doOnce } from '../../lib/doOnce';

export type TipTarget =
  | { scene: 'response'; responseId: number | string; nickname?: string }
  | { scene: 'asker'; nickname?: string };

/** Resolves to true if an earlier try had succeeded, so that nothing was paid this time. */
export function tipOnce(
  user: Pick<LocalUser, 'uid' | 'nickname'>,
  target: TipTarget,
  consultNo: string,
  amount: number,
): Promise<boolean> {
  const whom = target.scene === 'asker' ? { consultNo } : { responseId: target.responseId };
  const readTips = () =>
    target.scene === 'asker'
      ? desk.community.tipsByConsult(consultNo)
      : desk.community.tipsByResponse(target.responseId);

  return doOnce({
    key: `tip ${user.uid} ${Object.values(whom).join()}`,
    amount,
    // Others may give the same amount or have the same nickname, and the user may tip somebody else
    // meanwhile. So the tips are compared by both, and the user's payments as well.
    find: async (coins) => {
      const [tips, { records }, { nickname }] = await Promise.all([
        readTips(),
        desk.pay.transactions(1, 20),
        // The page may not know yet that the nickname was changed on another computer.
        desk.auth.userInfo(),
      ]);
      const isOwn = (sender?: string) => !sender || [nickname, user.nickname].includes(sender);
      const isSame = (moved?: number) =>
        coins === undefined || moved === undefined || Math.abs(moved) === coins;
      return [
        tips
          .filter((tip) => isOwn(tip.fromNickname) && isSame(tip.amount))
          .map(({ tipId }) => tipId),
        records
          .filter((paid) => paid.transType === 'CONSUME_TIP' && isSame(paid.amount))
          .map(({ transNo }) => transNo),
      ];
    },
    act: () => desk.community.tip({ ...whom, amount }),
  });
}
