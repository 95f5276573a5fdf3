/*
 * Draws one page of cases as a table and hands each action to a callback together with its row; no
 * state is kept here. Each row derives its title, question and badge from the brief of the case. A
 * case opens by a double click on its row or by the link, and the row ignores double clicks on its
 * controls so that the two don't act together.
 */
import { feedbackDraftOf } from '../../app/tabs/feedbackDraft';
import { CaseCategorySelect } from '../../archive/cases/CaseCategorySelect';
import { CASE_SYSTEM_TEXT, caseDetail, caseKey, type CaseRow } from '../../archive/cases/caseRows';
import { firstClick } from '../../lib/firstClick';
import './CaseTable.css';

interface CaseTableProps {
  /** The rows of the current page. */
  rows: readonly CaseRow[];
  /**
   * Keys made by `caseKey`. They may belong to rows that aren't on this page.
   */
  picked: ReadonlySet<string>;
  onPick: (row: CaseRow) => void;
  /**
   * The category may be the empty text, which means none.
   */
  onFile: (row: CaseRow, category: string) => void;
  onOpen: (row: CaseRow) => void;
  onDelete: (row: CaseRow) => void;
}

/**
 * `actions` also carries `picked`; everything except the rows goes on to each row unchanged.
 */
export function CaseTable({ rows, ...actions }: CaseTableProps) {
  return (
    <table className="table cases">
      <thead>
        <tr>
          <th className="cases-pick" />
          <th>案例</th>
          <th className="cases-detail">卦象 / 四柱</th>
          <th className="cases-time">占问时间</th>
          <th className="cases-category">分类</th>
          <th className="cases-ops">操作</th>
        </tr>
      </thead>
      <tbody>
        {rows.map((row) => (
          <CaseTableRow key={caseKey(row)} row={row} {...actions} />
        ))}
      </tbody>
    </table>
  );
}

function CaseTableRow({
  row,
  picked,
  onPick,
  onFile,
  onOpen,
  onDelete,
}: Omit<CaseTableProps, 'rows'> & { row: CaseRow }) {
  // An unsaved feedback draft, looked up by the uid, decides the badge before saved feedback does:
  // with both, 验卦未保存 is shown.
  const { system, brief } = row;
  const kind = CASE_SYSTEM_TEXT[system];
  // An empty title counts as missing, so the question takes its place.
  const title = brief.title || brief.question || '未命名占问';
  // Left out if the title already contains it. The title 问财运 with the question 财运 shows no
  // question, nor does a case whose title is the question itself.
  const question = brief.question && !title.includes(brief.question) ? brief.question : '';
  const detail = caseDetail(row);
  return (
    <tr
      title={`双击打开${kind}案例`}
      onDoubleClick={({ target }) => {
        // Ticking the box twice in quick succession, for instance, would otherwise open the case.
        if (!(target as Element).closest('button, select, label')) onOpen(row);
      }}
    >
      <td className="cases-pick">
        <label title="勾选后可批量归类">
          <input
            type="checkbox"
            aria-label={`选中：${title}`}
            checked={picked.has(caseKey(row))}
            onChange={() => onPick(row)}
          />
        </label>
      </td>
      <td title={[title, question].filter(Boolean).join('\n')}>
        <span className="cases-title">
          <span className="cases-kind" data-system={system}>
            {kind}
          </span>
          <span className="cases-name">{title}</span>
          {feedbackDraftOf(brief.uid) === undefined ? (
            brief.feedback && <span className="badge badge-brand">已验卦</span>
          ) : (
            <span className="badge">验卦未保存</span>
          )}
          {question && <span className="hint cases-question">{question}</span>}
        </span>
      </td>
      <td title={detail}>{detail}</td>
      <td>{brief.askTime}</td>
      <td className="cases-category compact">
        <CaseCategorySelect
          label={`分类：${title}`}
          value={brief.category ?? ''}
          onChange={(category) => onFile(row, category)}
        />
      </td>
      <td className="cases-ops">
        <button
          type="button"
          className="link"
          onClick={(event) => firstClick(event, () => onOpen(row))}
        >
          打开
        </button>
        <button type="button" className="link link-danger" onClick={() => onDelete(row)}>
          删除
        </button>
      </td>
    </tr>
  );
}
