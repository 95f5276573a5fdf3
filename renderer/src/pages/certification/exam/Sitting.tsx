/*
 * Holds the position that the navigator and the question share, so that a move in one is seen by
 * the other. Answers aren't kept here: a clicked letter goes up together with its question, and
 * the new answers return in `attempt`.
 */
import type { ExamQuestion } from '@vondrel/bridge';
import { useState } from 'react';
import { Navigator } from './Navigator';
import { Question } from './Question';
import type { Attempt } from './useExam';

interface SittingProps {
  attempt: Attempt;
  onAnswer: (question: ExamQuestion, letter: string) => void;
}

/** Shows one question, and the navigator to the others. */
export function Sitting({ attempt: { questions, answers }, onAnswer }: SittingProps) {
  const [position, setPosition] = useState(0);
  const question = questions[position];
  // An attempt without questions has nothing at position 0, so the note replaces the whole exam
  // body.
  if (!question) return <p className="exam-note">题库暂无题目，请联系管理员</p>;
  return (
    <div className="exam-body">
      <Navigator questions={questions} answers={answers} position={position} onMove={setPosition} />
      <Question
        question={question}
        position={position}
        total={questions.length}
        answers={answers}
        onAnswer={(letter) => onAnswer(question, letter)}
        onMove={setPosition}
      />
    </div>
  );
}
