/*
 * Draws one question with its options and the buttons to its neighbours. It keeps no state: the
 * pressed options are read from `answers`, and each click is passed up as a letter or a new
 * position, which comes back through the props.
 */
import type { ExamAnswers, ExamQuestion } from '@vondrel/bridge';
import { chosenLetters, isMulti } from './answers';
import { letterOf, readOptions } from './options';

interface QuestionProps {
  question: ExamQuestion;
  /**
   * Counts from 0; the heading and the pager add 1. The pager's buttons are disabled at 0 and at
   * `total - 1`, so they don't leave the range.
   */
  position: number;
  total: number;
  answers: ExamAnswers;
  onAnswer: (letter: string) => void;
  onMove: (position: number) => void;
}

export function Question(props: QuestionProps) {
  const { question, position, total, answers, onAnswer, onMove } = props;
  const chosen = chosenLetters(answers, question);
  return (
    <section className="exam-question">
      <h2>
        第 {position + 1} 题（{isMulti(question) ? '多选' : '单选'}）
      </h2>
      <p className="exam-title">{question.title}</p>
      <div className="exam-options">
        {readOptions(question.options).map((text, i) => {
          // The letter comes from the place in the list, so the second option is B. It is also
          // what the answers store, so reordering the options would change the meaning of saved
          // answers.
          const letter = letterOf(i);
          return (
            <button
              key={letter}
              type="button"
              className="exam-option"
              aria-pressed={chosen.includes(letter)}
              onClick={() => onAnswer(letter)}
            >
              <span className="exam-letter">{letter}</span>
              <span>{text}</span>
            </button>
          );
        })}
      </div>
      <footer className="exam-pager">
        <button
          type="button"
          className="btn"
          disabled={position === 0}
          onClick={() => onMove(position - 1)}
        >
          上一题
        </button>
        <span>
          {position + 1} / {total}
        </span>
        <button
          type="button"
          className="btn"
          disabled={position === total - 1}
          onClick={() => onMove(position + 1)}
        >
          下一题
        </button>
      </footer>
    </section>
  );
}
