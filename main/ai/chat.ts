/*
 * Answers questions over the official channel or the user's own provider, and keeps track of the
 * streams that are running. A question first gets its route, then waits for local materials if it
 * needs them, and only then is its stream created. Events pass through a wrapper that logs errors
 * before they reach the page. All chats share one set of running streams, through which a page can
 * cancel an answer or follow it again.
 */
import type { KeepIn, KeepInChat, RelayRequest } from '@vondrel/bridge';
import type { Sender } from '@vondrel/shell';
import { getCurrentDbPath } from '../db/connection';
import { logProblem } from '../log/logger';
import { createByokStream } from './channels/byok';
import { createOfficialStream } from './channels/official';
import { friendlyAiErrorText } from './errorText';
import { ensureMaterials } from './materials/sync';
import { routeOf } from './route';
import type { Route } from './route';
import { RunningStreams } from './runningStreams';
import { refusedStream, StreamFailure } from './stream';
import type { AiStream, Report } from './stream';

const MATERIALS_MS = 4000;
const DETAIL_MAX = 500;

const aiStreams = new RunningStreams('ai.onEvent');

export const cancelChat = (id: number): void => aiStreams.cancel(id);

/**
 * An id alone doesn't identify a chat here: the creation time and the path of the database must
 * match as well. Streams kept for a `place` are skipped.
 */
export const followChat = (
  sender: Sender,
  chat: NonNullable<KeepInChat['chat']>,
): { id: number } | null =>
  aiStreams.follow(
    sender,
    (keepIn, { path }): keepIn is KeepInChat =>
      !('place' in keepIn) &&
      keepIn.chat?.id === chat.id &&
      keepIn.chat.createTime === chat.createTime &&
      // The archive that is open now may be a copy, which doesn't get the answer.
      path === getCurrentDbPath(),
  );

export const followReport = (sender: Sender, place: string) =>
  aiStreams.followReport(sender, place);

export function createAiRelayStreamWithChannel(request: RelayRequest, report: Report): AiStream {
  // Every value other than 'byok' leads to the official channel, including a missing one.
  const create = request.channel === 'byok' ? createByokStream : createOfficialStream;
  return create(request, report);
}

/** Starts answering a page's question. */
export function startChat(
  sender: Sender,
  request: RelayRequest,
  keepIn?: KeepIn | null,
): Promise<{ id: number }> {
  const route = routeOf(request);
  const { channel, providerId, modelId, providerName } = route;
  logRoute(route);
  const books = request.context?.books ?? [];
  const about = {
    channel,
    provider: providerName,
    model: modelId,
    scene: request.scene,
    books: books.length,
    skill: request.skillId || '-',
  };
  // The route's values replace those of the request, so the log and the stream speak of the same
  // channel and model.
  const merged = { ...request, channel, providerId, modelId };
  // Passed on as a function, because the stream must not begin before `ready`. An error thrown
  // while it is created becomes a refused stream, so the page hears of it in the same way as of a
  // later failure.
  const start = (report: Report): AiStream => {
    try {
      return createAiRelayStreamWithChannel(merged, (event) => {
        if (event.name === 'error')
          logProblem('AI 请求失败', event.data.slice(0, DETAIL_MAX), about);
        report(event);
      });
    } catch (error) {
      const text = friendlyAiErrorText(error, route);
      logProblem('AI 请求未发出', text, about);
      return refusedStream(report, new StreamFailure(text));
    }
  };
  // Only the user's own provider needs the materials on this computer, and only if the question
  // names a book or a skill.
  const needsMaterials = channel === 'byok' && (books.length > 0 || request.skillId);
  const ready = needsMaterials ? materialsWithin(MATERIALS_MS, books, request.skillId) : undefined;
  return aiStreams.run(sender, keepIn, start, ready);
}

function logRoute({ channel, providerName, modelId, baseUrl, targetError }: Route): void {
  const where = baseUrl ? ` baseUrl=${baseUrl}` : '';
  const trouble = channel === 'byok' && targetError ? ` ⚠ ${targetError}` : '';
  console.info(
    `[ai] channel=${channel} provider=${providerName ?? '-'} model=${modelId ?? '-'}${where}${trouble}`,
  );
}

/** Waits at most `limitMs`. A slower download goes on and is ready for the next question. */
async function materialsWithin(limitMs: number, books: string[], skillId?: string): Promise<void> {
  let timer: NodeJS.Timeout | undefined;
  const late = new Promise<void>((resolve) => (timer = setTimeout(resolve, limitMs)));
  // The `catch` belongs to the download and not to the race. A failure therefore neither stops the
  // question nor goes unhandled when it comes after the limit.
  const ensured = ensureMaterials({ books, skillId }).catch((error: unknown) => {
    console.warn('[ai] 本地资料确保失败:', error);
    const detail = error instanceof Error ? error.message : String(error);
    logProblem('本地资料同步失败', detail, {
      books: books.join(',') || '-',
      skill: skillId ?? '-',
    });
  });
  await Promise.race([ensured, late]);
  // Without this, the timer would run on after a quick download.
  clearTimeout(timer);
}
