/*
 * Composes the texts for the chat, for readings of one chart and for readings of two persons. Each
 * route reduces its own input to chart summaries, a question and the numbers of notes and earlier
 * questions, from which `composeAnswer` makes the text. The finished text goes to `sendStream` as
 * a list of named events that ends with `done`. The two kinds of reading share `reading`, while
 * the chat also handles summaries and sources.
 */
import { service } from '@vondrel/bridge';
import type { ChatMessage, FortuneRequest, NoteRefPayload, RelayRequest } from '@vondrel/bridge';
import { summaryOf, summaryOfText } from '../ai/chartFacts';
import { composeAnswer } from '../ai/composeAnswer';
import { composeSummary, wantsSummary } from '../ai/composeSummary';
import { sendStream } from '../ai/sendStream';
import { answer } from '../subject';
import type { Subject } from '../subject';

const DISCLAIMER = '内容仅供传统文化研习参考，不构成任何人生决策建议。';

const recordNo = () => `YX${Date.now()}`;
/**
 * Counts the notes, not the references: two references with 2 and 3 notes give 5.
 */
const countNotes = ({ noteRefs = [] }: { noteRefs?: NoteRefPayload[] }) =>
  noteRefs.reduce((sum, { notes }) => sum + notes.length, 0);
/**
 * The last message is the current question, so it is left out: user, assistant, user gives 1.
 */
const askedBefore = (messages: readonly ChatMessage[]) =>
  messages.slice(0, -1).filter(({ role }) => role === 'user').length;

/**
 * Answers to questions, and whole readings. There is no model: the texts are composed from what was
 * sent.
 */
export const answers: Subject = {
  answers: [
    answer(service.ai.chat, ({ input }) => {
      const { messages, context = {}, skillId, skillName } = input as RelayRequest;
      // A summary is sent without a record number or disclaimer, and the context isn't used for
      // it.
      if (wantsSummary(messages))
        return sendStream([
          ['delta', composeSummary(messages)],
          ['done', ''],
        ]);
      const { chartFacts, chartFactsList, docText, books = [], bookNames = [] } = context;
      // A filled list wins over the single chart; an empty list falls back to it.
      const facts = chartFactsList?.length ? chartFactsList : chartFacts ? [chartFacts] : [];
      const charts = facts.map((one, place) =>
        summaryOf(one, facts.length > 1 ? `命盘 ${place + 1}` : '本盘'),
      );
      // The document's text stands in only when no chart facts were sent.
      if (charts.length === 0 && docText) charts.push(summaryOfText(docText, '所附资料'));
      // Names are matched to books by position, with the id as fallback. Title marks at the ends
      // are stripped first, so `A` and `《A》` both become `《A》`.
      const text = composeAnswer({
        text: messages.at(-1)?.content ?? '',
        charts,
        sources: [
          ...books.map((id, place) => `《${(bookNames[place] ?? id).replace(/^《+|》+$/g, '')}》`),
          ...(skillId ? [`技能「${skillName ?? skillId}」`] : []),
        ],
        notes: countNotes(context),
        earlier: askedBefore(messages),
      });
      return sendStream([
        ['record_no', recordNo()],
        ['disclaimer', DISCLAIMER],
        ['delta', text],
        ['done', ''],
      ]);
    }),
    answer(service.ai.chart, ({ input }) => {
      const { content, chartFacts } = input as FortuneRequest;
      return reading(input as FortuneRequest, [
        chartFacts ? summaryOf(chartFacts, '本盘') : summaryOfText(content, '本盘'),
      ]);
    }),
    answer(service.ai.synastry, ({ input }) => {
      const { user1Facts, user2Facts } = input as FortuneRequest;
      // Missing facts become an empty record, so there are two summaries in either case.
      return reading(input as FortuneRequest, [
        summaryOf(user1Facts ?? {}, '甲方'),
        summaryOf(user2Facts ?? {}, '乙方'),
      ]);
    }),
  ],
};

function reading(request: FortuneRequest, charts: ReturnType<typeof summaryOf>[]) {
  const { question = '', history = [], followUp } = request;
  // The question has its own field here, so the whole history counts, unlike in `askedBefore`,
  // which drops the last message.
  const text = composeAnswer({
    text: question,
    charts,
    sources: [],
    notes: countNotes(request),
    earlier: history.filter(({ role }) => role === 'user').length,
  });
  // The disclaimer is sent once for each report, not again with the answers to further questions.
  const end: Parameters<typeof sendStream>[0] = followUp ? [] : [['disclaimer', DISCLAIMER]];
  return sendStream([['record_no', recordNo()], ['delta', text], ...end, ['done', '']]);
}
