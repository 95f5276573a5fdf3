/*
 * Searches, filters, pages and files the saved cases. The keyword and the category go to
 * `useCases`, while the type and the page are applied here to the merged rows. Picks are kept as
 * case keys, apart from the rows, so they outlast a search or a change of page but not a change of
 * category or type. Deleting and filing report back whether they succeeded, and only then are the
 * rows concerned unpicked.
 */
import { CASES_LISTED } from '@vondrel/bridge';
import { useMemo, useState } from 'react';
import { useActions, useApp } from '../../app';
import { CaseCategoryManager } from '../../archive/cases/CaseCategoryManager';
import { CastingLinks } from '../../archive/cases/CastingLinks';
import {
  caseKey,
  type CaseRow,
  type CaseType,
  isCutOff,
  mergeCaseRows,
} from '../../archive/cases/caseRows';
import { useCaseCategories, useFollowedCategory } from '../../archive/cases/categoryDictionary';
import { readSetting } from '../../settings/table';
import { EmptyState, FailedState, LoadingState } from '../../ui/EmptyState';
import { PagedList } from '../../ui/PagedList';
import { pageOf } from '../../ui/paging';
import { SearchField } from '../../ui/SearchField';
import { Toolbar } from '../../ui/Toolbar';
import { CaseTable } from './CaseTable';
import { CategoryBar } from './CategoryBar';
import { FilingBar } from './FilingBar';
import { useCaseActions } from './useCaseActions';
import { useCases } from './useCases';

const CASE_PER_PAGE = 20;
/**
 * One shared set: clearing a selection that is already this set leaves the state unchanged.
 */
const NO_PICKS: ReadonlySet<string> = new Set();

/**
 * Shown only if the list is empty without any narrowing; otherwise the text says that nothing
 * matches.
 */
const NOTHING: Readonly<Record<CaseType, string>> = {
  liuyao: '还没有六爻案例。到「排盘 → 六爻」起一卦并点右上角「保存案例」即可归档到这里。',
  qimen: '还没有奇门案例。到「排盘 → 奇门」起一局并点右上角「保存案例」即可归档到这里。',
  all: '还没有六爻 / 奇门案例。到「排盘 → 六爻」或「排盘 → 奇门」起卦后，点右上角「保存案例」即可归档到这里。',
};

/** 测卦: the saved six-line and qimen cases. */
export function CaseList() {
  const [filter, setFilter] = useCategoryFilter();
  // The text in the field. It becomes `keyword` on Enter, with the search button or when the field
  // is emptied, so typing alone starts no search.
  const [entry, setEntry] = useState('');
  const [keyword, setKeyword] = useState('');
  const [type, setType] = useState<CaseType>('all');
  const [wantedPage, setPage] = useState(1);
  const [picked, setPicked] = useState(NO_PICKS);
  const [isManaging, setManaging] = useState(false);
  const access = useCases(keyword, filter);
  const { cases } = access;

  // Keeps typing and picking from merging the rows again.
  const rows = useMemo(
    () => (cases ? mergeCaseRows(cases.liuyao, cases.qimen, type) : []),
    [cases, type],
  );
  const { page, shown } = pageOf(rows, wantedPage, CASE_PER_PAGE);
  // Picks on all pages count, but only if the current list contains them. With 5 picked and 3 of
  // them left after a search, the bar shows both numbers and files 3.
  const listed = rows.filter((row) => picked.has(caseKey(row)));
  const { setOneCaseCategory, bulkSetCategory, delCase, openCase } = useCaseActions(access);

  // Only the keyword is trimmed; the field keeps what was typed. The old page number would mean
  // nothing in the new result.
  const search = (text: string) => {
    setEntry(text);
    setKeyword(text.trim());
    setPage(1);
  };
  // For a new category or type. Unlike a search, this drops the picks too.
  const narrow = (change: () => void) => {
    change();
    setPicked(NO_PICKS);
    setPage(1);
  };
  // Works on the latest picks, not on those of this render: it also runs after a deletion or
  // filing has ended, and more rows may have been picked meanwhile.
  const unpick = (gone: readonly CaseRow[]) => {
    const keys = new Set(gone.map(caseKey));
    setPicked((now) => new Set([...now].filter((key) => !keys.has(key))));
  };
  const togglePick = (row: CaseRow) => {
    const key = caseKey(row);
    if (picked.has(key)) unpick([row]);
    else setPicked((now) => new Set([...now, key]));
  };
  // The split is given only for all types; with one type the total says the same.
  const count =
    type === 'all' || !cases ? '' : `（六爻 ${cases.liuyao.length} · 奇门 ${cases.qimen.length}）`;
  return (
    <>
      <CategoryBar active={filter} onPick={(category) => narrow(() => setFilter(category))} />
      <Toolbar>
        <SearchField
          placeholder="搜索占问 / 卦名 / 四柱"
          value={entry}
          onChange={({ target }) => (target.value ? setEntry(target.value) : search(''))}
          onKeyDown={(event) => {
            // During composition, Enter confirms the text of the input method and must not start a
            // search.
            if (event.key === 'Enter' && !event.nativeEvent.isComposing) search(entry);
          }}
        />
        <button type="button" className="btn btn-bare" onClick={() => search(entry)}>
          搜索
        </button>
        <button type="button" className="btn btn-bare" onClick={() => search('')}>
          重置
        </button>
        <select
          className="field"
          aria-label="案例类型"
          title="只列某一类案例（分类计数仍是六爻 + 奇门合计）"
          value={type}
          onChange={({ target }) => narrow(() => setType(target.value as CaseType))}
        >
          <option value="all">全部类型</option>
          <option value="liuyao">六爻</option>
          <option value="qimen">奇门</option>
        </select>
        <button type="button" className="btn btn-bare" onClick={() => setManaging(true)}>
          管理分类
        </button>
        {cases && !cases.error && (
          <span className="hint cases-count">{`共 ${rows.length} 条${count}`}</span>
        )}
        {cases && (isCutOff(cases.liuyao) || isCutOff(cases.qimen)) && (
          <span className="hint">{`六爻、奇门各列最近 ${CASES_LISTED} 条，更早的请搜索或选分类`}</span>
        )}
      </Toolbar>
      <PagedList
        view={[keyword, filter, type, page].join('\n')}
        rows={rows.length}
        page={page}
        pageSize={CASE_PER_PAGE}
        onPage={setPage}
      >
        {!cases && <LoadingState />}
        {cases && rows.length === 0 && cases.error && (
          <FailedState text={cases.error} onRetry={access.reload} />
        )}
        {cases && rows.length === 0 && !cases.error && (
          <EmptyState text={cases.isNarrowed ? '没有匹配的案例' : NOTHING[type]}>
            {!cases.isNarrowed && <CastingLinks type={type} />}
          </EmptyState>
        )}
        {rows.length > 0 && (
          <CaseTable
            rows={shown}
            picked={picked}
            onPick={togglePick}
            onFile={(row, category) => void setOneCaseCategory(row, category)}
            onOpen={openCase}
            onDelete={(row) => void delCase(row).then((isGone) => isGone && unpick([row]))}
          />
        )}
      </PagedList>
      {picked.size > 0 && (
        <FilingBar
          picked={picked.size}
          listed={listed.length}
          onFile={(category) =>
            void bulkSetCategory(listed, category).then((isDone) => isDone && unpick(listed))
          }
          onClear={() => setPicked(NO_PICKS)}
        />
      )}
      {isManaging && <CaseCategoryManager onClose={() => setManaging(false)} />}
    </>
  );
}

/** The chosen category is remembered; 未分类 is not. */
function useCategoryFilter(): [string | null, (category: string | null) => void] {
  // The setting stores the empty text for all cases, whereas the returned filter uses null for
  // them and the empty text for 未分类.
  const remembered = useApp((app) => readSetting(app.settings, 'library.caseCategory'));
  const { setSettingValue } = useActions();
  const { rows } = useCaseCategories();
  // Kept apart because the empty text in the setting already has the other meaning.
  const [isUnfiled, setUnfiled] = useState(false);
  useFollowedCategory(remembered, (name) => setSettingValue('library.caseCategory', name ?? ''));
  // A deleted category has no chip that could be switched off, so all cases are shown instead.
  const isGone = rows.length > 0 && rows.every(({ name }) => name !== remembered);
  // Picking 未分类 leaves the setting as it is, so the earlier category is back when the list is next
  // mounted.
  const pick = (category: string | null) => {
    setUnfiled(category === '');
    if (category !== '') setSettingValue('library.caseCategory', category ?? '');
  };
  // The order counts: 未分类 comes before anything remembered, and a category that is gone gives
  // null. The last step turns a stored empty text into null, which would otherwise select 未分类.
  return [isUnfiled ? '' : isGone ? null : remembered || null, pick];
}
