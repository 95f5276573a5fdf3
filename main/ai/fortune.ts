import { service } from '@vondrel/bridge';
import type { FortuneRequest } from '@vondrel/bridge';
import type { Sender } from '@vondrel/shell';
import { logProblem } from '../log/logger';
import type { HandlersOf } from '../registry/bind';
import { createFortuneStream } from './channels/official';
import { RunningStreams } from './runningStreams';

const DETAIL_MAX = 500;

const fortuneStreams = new RunningStreams('fortune.onEvent');

const KINDS = {
  chart: { call: service.ai.chart, scope: 'AI 解析失败' },
  synastry: { call: service.ai.synastry, scope: 'AI 合盘失败' },
};

function start(sender: Sender, kind: keyof typeof KINDS, request: FortuneRequest) {
  const { call, scope } = KINDS[kind];
  const { fortuneType, hepanSubtype } = request;
  const about = { fortuneType, ...(kind === 'synastry' && { subtype: hepanSubtype }) };
  return fortuneStreams.run(fortuneStreams.nextId(), sender, (report) =>
    createFortuneStream(call, request, (event) => {
      if (event.name === 'error') logProblem(scope, event.data.slice(0, DETAIL_MAX), about);
      report(event);
    }),
  );
}

export const fortuneHandlers: HandlersOf<'fortune'> = {
  chart: { fromPage: (sender, request) => start(sender, 'chart', request) },
  synastry: { fromPage: (sender, request) => start(sender, 'synastry', request) },
  cancel: (id) => fortuneStreams.cancel(id),
};
