import type { ConsultDetail, ConsultResponse } from '@vondrel/bridge';
import { useRef, useState } from 'react';
import { useApp } from '../../app';
import { doOnce } from '../../lib/doOnce';
import type { Traces } from '../../lib/traces';
import { useOneAtATime } from '../../lib/useOneAtATime';
import { useDialog } from '../../ui/DialogProvider';
import { useEnding } from '../useEnding';
import { useTellFailure } from '../useTellFailure';

type ResponseId = ConsultResponse['responseId'];

/**
 * The requests that change a topic. Each reloads it, even after an error: the service may have done
 * the work although its reply was lost.
 */
export function useTopicActions(
  consultNo: string,
  detail: ConsultDetail | null,
  reload: () => void,
) {
  const { confirm } = useDialog();
  const tellFailure = useTellFailure();
  const uid = useApp((app) => app.user?.uid ?? '');
  const { community } = desk.as(uid);
  const end = useEnding(reload);
  /** The likes since the page was opened, each with its account: another one may sign in. */
  const [upvoted, setUpvoted] = useState<ReadonlySet<string>>(new Set());
  const likeOf = (responseId: ResponseId) => `${uid} ${responseId}`;
  /** The likes that are being sent. A second request would take back the first. */
  const liking = useRef(new Set<ResponseId>());
  const settleOne = useOneAtATime();

  /** Resolves to true if the change succeeded. */
  async function run(change: () => Promise<unknown>): Promise<boolean> {
    try {
      await change();
      return true;
    } catch (failure) {
      await tellFailure(failure);
      return false;
    } finally {
      reload();
    }
  }

  /** The user's own responses with this text, among the answers or among the replies to one. */
  function sameIn(
    answers: readonly ConsultResponse[] = [],
    parentResponseId: ResponseId | null,
    content: string,
  ): Traces {
    const parent = answers.find(({ responseId }) => responseId === parentResponseId);
    // With the answer itself, the list is only empty if the answers are missing in the reply.
    const beside =
      parentResponseId === null ? answers : parent ? [parent, ...(parent.children ?? [])] : [];
    return [
      beside.map((one) =>
        // The service may leave out the author.
        ['', uid].includes(String(one.userId)) && one.content === content
          ? one.responseId
          : undefined,
      ),
    ];
  }

  return {
    hasUpvoted: (responseId: ResponseId) => upvoted.has(likeOf(responseId)),

    respond: (content: string, parentResponseId: ResponseId | null) =>
      run(() =>
        doOnce({
          key: `respond ${uid} ${consultNo} ${parentResponseId} ${content}`,
          known: sameIn(detail?.responses, parentResponseId, content),
          find: async () => {
            const { responses } = await community.detail(consultNo);
            return sameIn(responses, parentResponseId, content);
          },
          act: () => community.respond({ consultNo, content, parentResponseId }),
        }),
      ),

    async upvote({ responseId }: ConsultResponse): Promise<void> {
      if (liking.current.has(responseId)) return;
      liking.current.add(responseId);
      await run(async () => {
        const { isUpvoted } = await community.upvote(responseId);
        setUpvoted((now) => {
          const next = new Set(now);
          if (isUpvoted) next.add(likeOf(responseId));
          else next.delete(likeOf(responseId));
          return next;
        });
      });
      liking.current.delete(responseId);
    },

    /** Resolves to true if the response was adopted. */
    accept: ({ responseId, nickname }: ConsultResponse) =>
      settleOne(async () => {
        const question = `采纳该回答将结算给研习者「${nickname || '匿名'}」，确定采纳吗？`;
        if (!(await confirm(question))) return false;
        return run(async () => {
          const { responses } = await community.detail(consultNo);
          const present = responses?.find((one) => one.responseId === responseId);
          // On another computer it may have been judged otherwise, which decides about the bounty.
          if (present?.isCompleted === 1) throw new Error('这条回应已经确认过，认可度没有改动');
          await community.complete({ consultNo, responseId, recognition: 'APPROVED' });
        });
      }),

    close: () => end('close', consultNo),
    withdraw: () => end('cancel', consultNo),

    async remove(responseId: ResponseId): Promise<void> {
      const question = `确认删除此回应？删除后该回应将显示为「该评论已删除」，其下的回复仍会保留`;
      if (await confirm(question, '删除回应')) {
        await run(() => community.deleteResponse({ responseId }));
      }
    },
  };
}
