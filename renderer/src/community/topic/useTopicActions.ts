import { type ConsultResponse, errMsg } from '@vondrel/bridge';
import { useState } from 'react';
import { useDialog } from '../../ui/DialogProvider';
import { useWithdrawal } from '../useWithdrawal';

type ResponseId = ConsultResponse['responseId'];

/** What changes a topic at the service. Each success reads it anew. */
export function useTopicActions(consultNo: string, reload: () => void) {
  const { alert, confirm } = useDialog();
  const withdraw = useWithdrawal(reload);
  const [upvoted, setUpvoted] = useState<ReadonlySet<ResponseId>>(new Set());

  /** Answers whether it was done. */
  async function run(change: () => Promise<unknown>): Promise<boolean> {
    try {
      await change();
    } catch (failure) {
      await alert(errMsg(failure));
      return false;
    }
    reload();
    return true;
  }

  return {
    upvoted,

    respond: (content: string, parentResponseId: ResponseId | null) =>
      run(() => desk.community.respond({ consultNo, content, parentResponseId })),

    upvote: ({ responseId }: ConsultResponse) =>
      run(async () => {
        const { isUpvoted } = await desk.community.upvote(responseId);
        setUpvoted((now) => {
          const next = new Set(now);
          if (isUpvoted) next.add(responseId);
          else next.delete(responseId);
          return next;
        });
      }),

    /** Answers whether the response was adopted. */
    async accept({ responseId, nickname }: ConsultResponse): Promise<boolean> {
      const question = `采纳该回答将结算给研习者「${nickname || '匿名'}」，确定采纳吗？`;
      if (!(await confirm(question))) return false;
      const recognition = 'APPROVED';
      return run(() => desk.community.complete({ consultNo, responseId, recognition }));
    },

    async close(): Promise<void> {
      const question = '结束话题后将统一结算已确认回应的分红，话题不再接受新的回应。确定结束吗？';
      if (await confirm(question)) await run(() => desk.community.close({ consultNo }));
    },

    withdraw: () => withdraw(consultNo),

    async remove(responseId: ResponseId): Promise<void> {
      const question = `确认删除此回应？删除后该回应将显示为「该评论已删除」，其下的回复仍会保留`;
      if (await confirm(question, '删除回应')) {
        await run(() => desk.community.deleteResponse({ responseId }));
      }
    },
  };
}
