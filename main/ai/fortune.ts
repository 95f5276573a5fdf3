/*
 * Runs the two kinds of fortune request as streams whose events go back to the page that asked.
 * Both handlers go through `start`, which picks the service call and the log title by kind and
 * hands the stream to `fortuneStreams`. Errors are logged on the way.
 */
import { service } from '@vondrel/bridge';
import type { FortuneRequest, KeepAsReport } from '@vondrel/bridge';
import type { Sender } from '@vondrel/shell';
import type { HandlersOf } from '../lib/handlersOf';
import { logProblem } from '../log/logger';
import { createFortuneStream } from './channels/official';
import { RunningStreams } from './runningStreams';

const DETAIL_MAX = 500;

/**
 * Shared by both kinds, so `cancel` and `followReport` need not know which kind a stream is.
 */
const fortuneStreams = new RunningStreams('fortune.onEvent');

const KINDS = {
  chart: { call: service.ai.chart, scope: 'AI 解析失败' },
  synastry: { call: service.ai.synastry, scope: 'AI 合盘失败' },
};

function start(
  sender: Sender,
  kind: keyof typeof KINDS,
  request: FortuneRequest,
  keepIn?: KeepAsReport,
) {
  const { call, scope } = KINDS[kind];
  const { fortuneType, hepanSubtype } = request;
  // Spreading `false` adds nothing, so a chart's log entry has no `subtype`.
  const about = { fortuneType, ...(kind === 'synastry' && { subtype: hepanSubtype }) };
  return fortuneStreams.run(sender, keepIn, (report) =>
    createFortuneStream(call, request, (event) => {
      // Logging doesn't consume the event: the page still receives the error, with its full text.
      if (event.name === 'error') logProblem(scope, event.data.slice(0, DETAIL_MAX), about);
      report(event);
    }),
  );
}

export const fortuneHandlers: HandlersOf<'fortune'> = {
  chart: { fromPage: (sender, ...args) => start(sender, 'chart', ...args) },
  synastry: { fromPage: (sender, ...args) => start(sender, 'synastry', ...args) },
  cancel: (id) => fortuneStreams.cancel(id),
  followReport: {
    fromPage: (sender, place) => fortuneStreams.followReport(sender, place),
  },
};
