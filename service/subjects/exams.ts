/*
 * Passes the steps of an exam on to the attempt functions, from taking it up through saving
 * answers to handing it in, and lists the user's certificates. Levels arrive as input and go
 * through `levelOf` before use. The samples copy certificates out of the `researcher` table, so
 * that table must exist and be filled before they run.
 */
import { operations } from '@vondrel/bridge';
import type { CertRecord } from '@vondrel/bridge';
import {
  ATTEMPT_TABLE,
  handIn,
  saveAnswers,
  savedAnswers,
  standingOf,
  takeUp,
} from '../exams/attempts';
import { CERTIFICATE_TABLE } from '../exams/certificates';
import { levelOf } from '../exams/levels';
import { questionsOf, solutionOf } from '../exams/paper';
import { pageOf } from '../lists';
import { answer } from '../subject';
import type { Subject } from '../subject';

const { exam } = operations;

export const exams: Subject = {
  tables: ATTEMPT_TABLE + CERTIFICATE_TABLE,

  // The sample researchers have passed their exams earlier.
  samples: ({ db }) =>
    db.exec(
      `insert into certificate
       select certNo, accountId, levelDisplay, 1, certDate from researcher`,
    ),

  answers: [
    answer(exam.levelStatus, ({ db, input, user }) => standingOf(db, user, levelOf(input.level))),
    answer(exam.start, ({ db, input, user, print }) => {
      const level = levelOf(input.targetLevel);
      const attempt = takeUp(db, user, level, input.restart);
      // The solution goes to the service's output only. The answer to the client holds the attempt
      // and the questions.
      print(`${level.name}考试的答案：${solutionOf(level)}`);
      return { ...attempt, questions: questionsOf(level) };
    }),
    answer(exam.saveProgress, ({ db, input, user }) => saveAnswers(db, user.id, input)),
    answer(exam.sessionProgress, ({ db, input, user }) =>
      savedAnswers(db, user.id, input.sessionNo),
    ),
    answer(exam.submit, ({ db, input, user }) => handIn(db, user.id, input)),
    answer(exam.certHistory, ({ db, input, user }) => {
      // Sorts by `issueTime`, the newest certificate first, although that time is not among the
      // selected columns.
      const { list, total } = pageOf<CertRecord>(
        db,
        input,
        `select certNo, targetLevel, status from certificate
         where accountId = @accountId order by issueTime desc`,
        { accountId: user.id },
      );
      return { records: list, total };
    }),
  ],
};
