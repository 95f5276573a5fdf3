/*
 * Lists the saved cases in a card that folds, with chips to filter by category and a pager. The
 * filter goes into the query, so each pick loads another list, while paging only cuts the rows
 * that are already here. Opening is left to the parent; deleting is done here after a
 * confirmation. Loading, failure and an empty answer are told apart by `cases` and `error`, not by
 * the number of rows.
 */
import { CASES_LISTED, type LiuYaoCaseBrief } from '@vondrel/bridge';
import { useState } from 'react';
import { feedbackDraftOf } from '../../../app/tabs/feedbackDraft';
import { CaseCategoryManager } from '../../../archive/cases/CaseCategoryManager';
import { useCaseCategories, useFollowedCategory } from '../../../archive/cases/categoryDictionary';
import { isCutOff } from '../../../archive/cases/caseRows';
import { caseCategoryChips } from '../../../archive/cases/categoryNames';
import { notesGoAlong } from '../../../archive/cases/notesGoAlong';
import { firstClick } from '../../../lib/firstClick';
import { Chip } from '../../../ui/Chip';
import { quoted } from '../../../lib/cutText';
import { useDialog } from '../../../ui/DialogProvider';
import { EmptyState, FailedState, LoadingState } from '../../../ui/EmptyState';
import { ChevronDown, ChevronUp } from '../../../ui/icons';
import { Pager } from '../../../ui/Pager';
import { pageOf } from '../../../ui/paging';
import { useLoading } from '../../../ui/useLoading';
import './cases.css';

/**
 * Pages are slices of the loaded rows, so turning one asks the database for nothing.
 */
const CASES_PER_PAGE = 8;

/**
 * Shown only while no filter is set. With a filter, an empty list says nothing about the other
 * categories, and `noneIn` supplies the text.
 */
const NO_CASES = '还没有保存的案例。排盘后点右上角「保存案例」即可留存到档案库。';

/** The numbers on the chips include qimen cases. */
const noneIn = (qimenCases: number) =>
  qimenCases > 0
    ? `这个分类里没有六爻案例，只有 ${qimenCases} 条奇门案例，可到档案库查看。`
    : '这个分类里还没有案例。';

interface MyCasesProps {
  onOpen: (uid: string) => void;
  flash: (text: string) => void;
}

/** The saved six-line cases, to open one or delete it. */
export function MyCases({ onOpen, flash }: MyCasesProps) {
  const [isOpen, setOpen] = useState(true);
  // Null stands for all cases and the empty string for those without a category, so the two must
  // not be merged by a check for falsiness.
  const [filter, setFilter] = useState<string | null>(null);
  // The page the user asked for. The list and the pager use the `page` and `shown` that `pageOf`
  // works out from it and the current number of rows.
  const [wanted, setWanted] = useState(1);
  const [isManaging, setManaging] = useState(false);
  // The filter is both an argument of the query and a dependency, so picking a chip loads again
  // instead of sifting the old rows.
  const {
    value: cases,
    error,
    reload,
  } = useLoading(() => desk.liuyao.listCases(null, filter), [filter], {
    subjects: ['cases'],
    keepsOld: true,
  });
  const { rows: categories, counts } = useCaseCategories();
  const { confirm } = useDialog();
  useFollowedCategory(filter, setFilter);

  // Before the first answer this is an empty array, which lets the list and the pager render
  // without a check. The states further down test `cases` itself, or a list still loading would
  // look like an empty one.
  const rows = cases ?? [];
  const { page, shown } = pageOf(rows, wanted, CASES_PER_PAGE);
  // Asks first and then deletes. The text about the notes is awaited before the dialog opens,
  // because it is part of the question. A failure in any of these steps ends in the same message.
  // No row is removed here: the list changes when the loader delivers a new one.
  const handleDeleteCase = async (row: LiuYaoCaseBrief) => {
    const { uid } = row;
    try {
      const question = `确定删除该案例？\n\n${quoted(titleOf(row))}${await notesGoAlong(uid)}`;
      // A refusal ends quietly, before anything is deleted.
      if (!(await confirm(question))) return;
      await desk.liuyao.deleteCase(uid);
      flash('已删除');
    } catch {
      flash('删除失败');
    }
  };
  return (
    <section className="card ly-cases">
      <button
        type="button"
        className="ly-cases-head"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <h2>{cases ? `我的案例（${rows.length}）` : '我的案例'}</h2>
        <small className="hint">
          {isOpen ? '收起' : '展开'} {isOpen ? <ChevronUp /> : <ChevronDown />}
        </small>
      </button>
      {isOpen && (
        <>
          <div className="ly-cases-chips">
            {caseCategoryChips(categories, counts).map(({ value, label, count }) => (
              <Chip
                key={String(value)}
                // 全部 has no number, because the sum would include qimen cases, which this list
                // doesn't have.
                {...(value === null ? { label: '全部' } : { label, count })}
                title={chipTitle(value, label)}
                isActive={value === filter}
                onPick={() => {
                  setFilter(value);
                  // Page numbers belong to one filter. Someone on page 4 of all cases who picks a
                  // category starts at its first page, not at its fourth.
                  setWanted(1);
                }}
              />
            ))}
            <button
              type="button"
              className="link"
              title="新建 / 改名 / 排序 / 删除分类"
              onClick={() => setManaging(true)}
            >
              管理
            </button>
          </div>
          {isCutOff(rows) && (
            <p className="hint">{`只列最近 ${CASES_LISTED} 条，更早的请选分类，或到档案库搜索`}</p>
          )}
          {!cases && !error && <LoadingState />}
          {error && <FailedState text={`读取案例失败：${error}`} onRetry={reload} />}
          {cases?.length === 0 && (
            <EmptyState text={filter === null ? NO_CASES : noneIn(counts[filter] ?? 0)} />
          )}
          <ul className="ly-cases-rows">
            {shown.map((row) => (
              <CaseRow
                key={row.uid}
                row={row}
                onOpen={() => onOpen(row.uid)}
                onDelete={() => void handleDeleteCase(row)}
              />
            ))}
          </ul>
          <Pager
            rows={rows.length}
            page={page}
            pageSize={CASES_PER_PAGE}
            onPage={setWanted}
            isBrief
          />
        </>
      )}
      {isManaging && <CaseCategoryManager onClose={() => setManaging(false)} />}
    </section>
  );
}

/**
 * Uses `||` and not `??`, so an empty title also gives way to the question. A case with the title
 * '' and the question 求财 is listed as 求财, and one with neither as 未命名.
 */
const titleOf = ({ title, question }: LiuYaoCaseBrief): string => title || question || '未命名';

function chipTitle(value: string | null, label: string): string {
  if (value === null) return '不筛选：全部案例';
  // The empty string is a filter of its own here, for cases without a category; null was dealt
  // with above.
  return value ? `只出「${label}」的案例` : '只出「未分类」（从没标过分类的案例）';
}

interface CaseRowProps {
  row: LiuYaoCaseBrief;
  onOpen: () => void;
  onDelete: () => void;
}

function CaseRow({ row, onOpen, onDelete }: CaseRowProps) {
  // Also goes into the label of the delete button, so that a screen reader can tell the otherwise
  // equal buttons of the rows apart.
  const title = titleOf(row);
  // Trimmed so that a category of mere spaces gives no empty badge. An unsaved feedback draft,
  // further down, takes the place of the 已验卦 mark, even if the case already has stored feedback.
  const category = row.category?.trim();
  return (
    <li>
      <button
        type="button"
        className="ly-case"
        title={title}
        onClick={(event) => firstClick(event, onOpen)}
      >
        <span className="ly-case-title">{title}</span>
        <span className="ly-case-gua">{[row.benGua, row.bianGua].filter(Boolean).join(' → ')}</span>
        <span className="ly-case-time">{row.askTime}</span>
        {category && <span className="badge">{category}</span>}
        {feedbackDraftOf(row.uid) === undefined ? (
          row.feedback && <span className="ly-case-done">已验卦</span>
        ) : (
          <span className="badge badge-brand">验卦未保存</span>
        )}
      </button>
      <button
        type="button"
        className="link link-danger"
        title="删除"
        aria-label={`删除：${title}`}
        onClick={onDelete}
      >
        删除
      </button>
    </li>
  );
}
