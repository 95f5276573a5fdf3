/*
 * Describes the OpenAI Responses interface as a Protocol object. System text goes out as
 * instructions, apart from the turns in input. A whole reply is gathered from the items in output,
 * while a stream is read by event name, with text and reasoning arriving in separate events.
 */
import { errorTextOf, fieldsOf, isTruncatedFinish, listOf, textOf } from './fields';
import { inTurns } from './inTurns';
import { failed, stepOf } from './protocol';
import type { Protocol } from './protocol';

export const openaiResponses: Protocol = {
  hint: 'OpenAI Responses：GPT-5 / o 系列的新接口，系统提示走 instructions、输入走 input 数组',
  otherNames: ['responses'],
  root: (base) => base,
  chatPath: '/responses',
  modelsPath: '/models',
  conversation(messages) {
    const { system, turns } = inTurns(messages);
    return { ...(system && { instructions: system }), input: turns };
  },
  limitKey: 'max_output_tokens',
  answerIn: ['output', 'output_text'],

  readAnswer(json) {
    let text = '';
    let reasoning = '';
    for (const { type, summary, content } of listOf(json.output).map(fieldsOf)) {
      const parts = listOf(content).map(fieldsOf);
      if (type === 'reasoning')
        reasoning += Array.isArray(summary)
          ? summary.map((part) => textOf(fieldsOf(part).text)).join('')
          : textOf(content);
      else if (type === 'message')
        for (const part of parts) {
          // A refusal counts as answer text, as its deltas do in readEvent.
          if (part.type === 'output_text' || part.type === 'text') text += textOf(part.text);
          else if (part.type === 'refusal') text += textOf(part.refusal);
        }
    }
    const { reason } = fieldsOf(json.incomplete_details);
    // output_text serves only when the items gave no text, so the answer isn't taken twice. Either
    // the status or the reason can mark it as cut off.
    return {
      text: text || textOf(json.output_text),
      reasoning,
      truncated: json.status === 'incomplete' || isTruncatedFinish(reason),
    };
  },

  readEvent(json, event) {
    const { type, delta, response } = fieldsOf(json);
    switch (event ?? type) {
      case 'response.output_text.delta':
      case 'response.refusal.delta':
        return stepOf('text', delta);
      case 'response.reasoning_summary_text.delta':
      case 'response.reasoning_text.delta':
        return stepOf('reasoning', delta);
      case 'response.completed':
        return { done: true };
      case 'response.incomplete':
        // Ends without an error; 'length' is a name that isTruncatedFinish recognises.
        return { done: true, finish: 'length' };
      case 'response.failed':
        return failed(errorTextOf(response) || '上游返回 response.failed');
      case 'error':
        return failed(errorTextOf(json) || '上游返回错误');
      default:
        // An event with no case of its own still counts if its delta is a string, but an error in
        // it goes first.
        return errorTextOf(json) ? failed(errorTextOf(json)) : stepOf('text', delta);
    }
  },
};
