/*
 * Draws the question numbers, the page buttons and the jump field of an exam. The current position
 * and the answers come from the parent, while the highlighted page and the typed number are kept
 * here. A click on a number and a valid jump both go through `move`, which tells the parent and
 * highlights the page of the target. A page button only scrolls the grid and leaves the current
 * question as it is.
 */
import type { ExamAnswers, ExamQuestion } from '@vondrel/bridge';
import { useRef, useState } from 'react';
import { typedDigits } from '../../../lib/typedDigits';
import { chosenLetters } from './answers';

const PAGE_SIZE = 10;

/**
 * Positions count from 0 and pages from 1: position 9 is on page 1, position 10 on page 2.
 */
const pageOf = (position: number) => Math.floor(position / PAGE_SIZE) + 1;

interface NavigatorProps {
  questions: readonly ExamQuestion[];
  answers: ExamAnswers;
  position: number;
  onMove: (position: number) => void;
}

/** The numbers of all questions, with buttons for pages and a field to jump to a question. */
export function Navigator({ questions, answers, position, onMove }: NavigatorProps) {
  const grid = useRef<HTMLDivElement>(null);
  const [page, setPage] = useState(1);
  const [jump, setJump] = useState('');
  const pages = Array.from({ length: Math.ceil(questions.length / PAGE_SIZE) }, (_, i) => i + 1);

  const move = (to: number) => {
    onMove(to);
    setPage(pageOf(to));
  };
  const showPage = (number: number) => {
    setPage(number);
    // With 25 questions, page 3 covers positions 20 to 29, so the last one is cut to 24 below;
    // otherwise there would be no element to scroll to.
    const [first, last] = [(number - 1) * PAGE_SIZE, number * PAGE_SIZE - 1];
    // The children are looked up by question position, so the grid may hold nothing but the number
    // buttons.
    const numbers = grid.current?.children;
    // Scrolls to the last row first, so that the first row is visible in any case.
    numbers?.[Math.min(last, questions.length - 1)]?.scrollIntoView({ block: 'nearest' });
    numbers?.[first]?.scrollIntoView({ block: 'nearest' });
  };

  return (
    <nav className="exam-nav" aria-label="题目">
      <div className="exam-pages">
        {pages.map((number) => (
          <button
            key={number}
            type="button"
            className="btn-icon"
            aria-label={`第 ${number} 页`}
            aria-pressed={number === page}
            onClick={() => showPage(number)}
          >
            {number}
          </button>
        ))}
      </div>
      <form
        className="exam-jump"
        onSubmit={(event) => {
          event.preventDefault();
          const number = Number(jump);
          // An empty field becomes 0 and fails the range check, so it moves nowhere. A typed 7
          // moves to position 6.
          if (number >= 1 && number <= questions.length) move(number - 1);
          setJump('');
        }}
      >
        <input
          className="field"
          inputMode="numeric"
          placeholder="跳题"
          aria-label="跳题"
          value={jump}
          onChange={(event) => setJump(typedDigits(event.target))}
        />
        <button type="submit" className="btn">
          GO
        </button>
      </form>
      <div ref={grid} className="exam-numbers">
        {questions.map((question, i) => (
          <button
            key={question.index}
            type="button"
            data-answered={chosenLetters(answers, question).length > 0 || undefined}
            aria-current={i === position || undefined}
            onClick={() => move(i)}
          >
            {i + 1}
          </button>
        ))}
      </div>
    </nav>
  );
}
