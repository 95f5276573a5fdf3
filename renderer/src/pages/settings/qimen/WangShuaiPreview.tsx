/*
 * Fills a small table by asking `wangShuaiWord` for each pair of subject and month, with the
 * subject's element fixed to 木. It keeps no state, so the given config alone decides the words,
 * and an empty word is shown as （空）.
 */
import { type WangShuaiConfig, wangShuaiWord } from '@vondrel/qimen';

/**
 * Header text and the element passed as the month: the column 夏(火) asks with 火.
 */
const MONTH_COLS = [
  ['春(木)', '木'],
  ['夏(火)', '火'],
  ['四季(土)', '土'],
  ['秋(金)', '金'],
  ['冬(水)', '水'],
] as const;

const PREVIEW_ROWS = [
  ['star', '九星-木'],
  ['door', '八门-木'],
] as const;

/** The words for a star and a door of wood in each month. */
export function WangShuaiPreview({ config }: { config: WangShuaiConfig }) {
  return (
    <table className="wang-shuai-table">
      <thead>
        <tr>
          <th>主语</th>
          {MONTH_COLS.map(([text]) => (
            <th key={text}>{text}</th>
          ))}
        </tr>
      </thead>
      <tbody>
        {PREVIEW_ROWS.map(([subject, label]) => (
          <tr key={subject}>
            <th>{label}</th>
            {MONTH_COLS.map(([text, month]) => (
              <td key={text}>{wangShuaiWord(subject, '木', month, config) || '（空）'}</td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  );
}
