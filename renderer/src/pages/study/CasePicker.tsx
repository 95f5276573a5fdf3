/*
 * Shows a dialog with two tabs, persons and saved castings, from which a row is picked for study.
 * The parent loads both lists beforehand; the tab, the keyword and the dialog for a new person are
 * the state kept here. One keyword serves both tabs: it narrows the rows, and `Rows` draws what is
 * left or tells why there is nothing. A pick hands the whole row to the parent, which decides
 * whether the picker closes.
 */
import { CASES_LISTED, type PersonRow } from '@vondrel/bridge';
import { type ReactNode, useState } from 'react';
import { CastingLinks } from '../../archive/cases/CastingLinks';
import { bornText } from '../../archive/list/archiveItems';
import { AddPanDialog } from '../../archive/person/AddPanDialog';
import {
  CASE_SYSTEM_TEXT,
  caseDetail,
  caseKey,
  type CaseRow,
  isCutOff,
} from '../../archive/cases/caseRows';
import { textFinder } from '@vondrel/bridge/chinese';
import { genderText } from '../../birth/personInput';
import { EmptyState } from '../../ui/EmptyState';
import { Modal } from '../../ui/Modal';
import { SEARCH_MIN_ROWS, SearchField } from '../../ui/SearchField';
import { Tabs } from '../../ui/Tabs';
import { VirtualList } from '../../ui/VirtualList';

/**
 * The study page keeps this object, or null, as its state, so the picker is mounted only once both
 * lists have been read.
 */
export interface Pickable {
  persons: readonly PersonRow[];
  cases: readonly CaseRow[];
}

interface CasePickerProps extends Pickable {
  /**
   * Used for the first tab only. A later change of this value does not move the user to another
   * tab.
   */
  startsWithCases: boolean;
  onPickPerson: (row: PersonRow) => void;
  onPickCase: (row: CaseRow) => void;
  onClose: () => void;
}

/** Chooses a person of the archive, or a saved hexagram or qimen board. */
export function CasePicker(props: CasePickerProps) {
  const { persons, cases, startsWithCases, onPickPerson, onPickCase, onClose } = props;
  const [tab, setTab] = useState<'mingli' | 'cegua'>(startsWithCases ? 'cegua' : 'mingli');
  const [keyword, setKeyword] = useState('');
  // Trimmed, so that a keyword of blanks is no search: `isSearched` stays false and an empty
  // archive still offers its way to add something.
  const wanted = keyword.trim();
  const holds = textFinder(wanted);
  const [isAdding, setIsAdding] = useState(false);
  const isMingli = tab === 'mingli';
  // Counted before the filter. With the filtered count, the search field would vanish while typing
  // as soon as few rows match.
  const total = isMingli ? persons.length : cases.length;
  // Looks at each system by itself, since the hint speaks of a limit for each. Together the two
  // lists can hold more rows than CASES_LISTED without either of them reaching it.
  const listsLatest = (['liuyao', 'qimen'] as const).some((kind) =>
    isCutOff(cases.filter(({ system }) => system === kind)),
  );
  // Saving gives just a uid, so the row is read back and then picked as if it had been in the
  // list. A failed read counts as no person, and the picker closes without a pick.
  async function pickNew(uid: string) {
    const person = await desk.db.getPerson(uid).catch(() => null);
    if (person) onPickPerson(person);
    else onClose();
  }
  return (
    <Modal title="选择研习案例" width={420} onClose={onClose}>
      <div className="case-picker">
        <Tabs
          label="案例种类"
          active={tab}
          onPick={setTab}
          items={[
            { key: 'mingli', label: `命理（${persons.length}）` },
            { key: 'cegua', label: `测卦（${cases.length}）` },
          ]}
        />
        {total >= SEARCH_MIN_ROWS && (
          <SearchField
            placeholder={isMingli ? '搜索姓名' : '搜索标题 / 占问'}
            value={keyword}
            onChange={({ target }) => setKeyword(target.value)}
          />
        )}
        {isMingli ? (
          <Rows
            key="mingli"
            label="命理"
            none={
              <EmptyState text="档案库暂无命盘档案">
                <button type="button" className="btn" onClick={() => setIsAdding(true)}>
                  ＋ 添加档案
                </button>
              </EmptyState>
            }
            rows={persons.filter(({ name }) => holds(name))}
            isSearched={wanted !== ''}
            keyOf={({ uid }) => uid}
            draw={PersonLine}
            onPick={onPickPerson}
          />
        ) : (
          <Rows
            key="cegua"
            label="测卦"
            none={
              <EmptyState text="暂无六爻卦例 / 奇门案例">
                <CastingLinks type="all" />
              </EmptyState>
            }
            rows={cases.filter(({ brief }) => holds(brief.title) || holds(brief.question))}
            isSearched={wanted !== ''}
            keyOf={caseKey}
            draw={CaseLine}
            onPick={onPickCase}
          />
        )}
        {!isMingli && listsLatest && (
          <p className="hint">
            {`六爻、奇门各列最近 ${CASES_LISTED} 条，更早的请从档案库打开，在盘边提问`}
          </p>
        )}
      </div>
      {isAdding && (
        <AddPanDialog onClose={() => setIsAdding(false)} onSaved={(uid) => void pickNew(uid)} />
      )}
    </Modal>
  );
}

interface RowsProps<Row> {
  label: string;
  /** Shown instead of the rows if the archive has none. */
  none: ReactNode;
  /**
   * Already filtered, so an empty array has two meanings, which `isSearched` tells apart.
   */
  rows: readonly Row[];
  isSearched: boolean;
  keyOf: (row: Row) => string;
  /**
   * Called as a plain function for each row and not mounted as a component, so it must not use
   * hooks.
   */
  draw: (row: Row) => ReactNode;
  onPick: (row: Row) => void;
}

/**
 * Both uses have their own `key`, so a change of tab mounts a new list and nothing held by the
 * former one, such as its scroll position, is carried over.
 */
function Rows<Row>({ label, none, rows, isSearched, keyOf, draw, onPick }: RowsProps<Row>) {
  if (rows.length === 0) return isSearched ? <EmptyState text="没有匹配的案例" /> : none;
  return (
    <VirtualList
      label={label}
      count={rows.length}
      rowHeight={46}
      keyOf={(index) => keyOf(rows[index]!)}
      renderRow={(index) => draw(rows[index]!)}
      onOpen={(index) => onPick(rows[index]!)}
    />
  );
}

/**
 * Empty details are dropped before joining, so no dot is left at either end of the line.
 */
const PersonLine = (row: PersonRow) => (
  <div className="case-line">
    <span translate="no">{row.name || '未命名'}</span>
    <small>{[genderText(row), bornText(row)].filter(Boolean).join(' · ')}</small>
  </div>
);

function CaseLine(row: CaseRow) {
  const { system, brief } = row;
  // The last resort: the line shows the title, else the question, else this text. `||` passes over
  // empty strings as well as absent ones.
  const unnamed = system === 'liuyao' ? '未命名卦例' : '未命名奇门案例';
  return (
    <div className="case-line">
      <span>
        <span className="badge">{CASE_SYSTEM_TEXT[system]}</span>{' '}
        {brief.title || brief.question || unnamed}
      </span>
      <small>
        {[caseDetail(row), (brief.askTime ?? '').slice(0, 16)].filter(Boolean).join(' · ')}
      </small>
    </div>
  );
}
