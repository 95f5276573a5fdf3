import { buildLiuYaoChart } from '@vondrel/liuyao';
import { buildChartForSource, materializeQimenConfig } from '@vondrel/qimen';
import { mkdirSync } from 'node:fs';
import path from 'node:path';
import { closeDb, getDb } from '../../main/db/connection';
import { saveLiuYaoCase, saveQimenCase } from '../../main/db/dao/cases';
import { initDbAt } from '../../main/db/opening';
import {
  buildLiuYaoCaseInput,
  buildQimenCaseInput,
} from '../../renderer/src/archive/cases/caseInput';

const CATEGORIES = ['财运', '感情', '事业', '其他', ''];
const QUESTIONS = [
  '这笔生意能不能成',
  '下月出行是否顺利',
  '与她能否复合',
  '失物何处寻',
  '考试结果',
];
const two = (value: number) => String(value).padStart(2, '0');

/** Creates a database with `count` cases of each kind, the n-th cast n hours before the first. */
export function fillCases(userData: string, count: number): void {
  mkdirSync(userData, { recursive: true });
  initDbAt(path.join(userData, 'tarnel.db'));
  const config = materializeQimenConfig({});
  getDb().transaction(() => {
    for (let n = 0; n < count; n++) {
      const time = new Date(2026, 5, 1, 12 - n);
      const askTime = `${time.getFullYear()}-${two(time.getMonth() + 1)}-${two(time.getDate())} ${two(time.getHours())}:05`;
      const category = CATEGORIES[n % CATEGORIES.length]!;
      const question = QUESTIONS[(n * 3) % QUESTIONS.length]!;
      const tab = { id: '', name: '', question, category, askTime };
      const gua = buildLiuYaoChart({
        askTime,
        method: 'ONLINE',
        question,
        category,
        yao: [6, 7, 8, 9, 7, 8].map((yao, at) => ((yao + n + at) % 4) + 6),
      });
      saveLiuYaoCase({
        ...buildLiuYaoCaseInput({ ...tab, chart: gua }, { title: `测${n + 1}`, category }),
        uid: `ly_${n}`,
        feedback: n % 3 ? '' : '应了',
      });
      const board = buildChartForSource({ askTime, config })!;
      saveQimenCase({
        ...buildQimenCaseInput(
          { ...tab, baseAskTime: askTime, plateKind: 'zhuanpan', config },
          board,
          {
            title: n % 4 ? `${question}（${n + 1}）` : '',
            category,
            question,
          },
        ),
        uid: `qm_${n}`,
      });
    }
  })();
  closeDb();
}
