/*
 * Lets the user choose 乙方 for a comparison. `usePartner` reads the persons, takes out 甲方, finds
 * the row of the chosen uid and makes its case; `SynastryFields` shows the result and reports each
 * choice through callbacks. The caller holds the uid, so row and case are derived again when the
 * archive, the settings or 甲方 change. The search keyword is the only state that the fields keep
 * themselves.
 */
import type { NoteRefPayload, PersonRow } from '@vondrel/bridge';
import { memo, useMemo, useRef, useState } from 'react';
import { useApp } from '../../app';
import { bornText } from '../../archive/list/archiveItems';
import { allPersons } from '../../archive/longLists';
import { birthOfRow } from '../../birth/personInput';
import { sameBirth } from '../../birth/sameBirth';
import { textFinder } from '@vondrel/bridge/chinese';
import type { CaseCtx } from '../../study/cases/caseCtx';
import { NoteRefButton } from '../../study/notes/NoteRefButton';
import { chartCode } from '../../study/notes/noteRefs';
import { HEPAN_SUBTYPES, type HepanSubtype, partnerOf } from '../../study/report/reading';
import { Chip } from '../../ui/Chip';
import { SEARCH_MIN_ROWS, SearchField } from '../../ui/SearchField';
import { useLoading } from '../../ui/useLoading';

/**
 * A `row` without a `party` is a state of its own: the person is chosen, but a refusal is shown
 * instead of the button for notes.
 */
interface Partner {
  /** All persons except 甲方. */
  persons: readonly PersonRow[];
  reload: () => void;
  /** The chosen person; undefined if the archive no longer has them. */
  row: PersonRow | undefined;
  /** Null if there is no person, or no chart for their birth. */
  party: CaseCtx | null;
}

/**
 * One shared array, so that the memos below see the same value on each render while there is
 * nothing to show. A new `[]` would make them run again.
 */
const NOBODY: readonly PersonRow[] = [];

/** Reads 乙方 from the archive. `first` is 甲方. */
export function usePartner(uid: string, isWanted: boolean, first: CaseCtx | null): Partner {
  const settings = useApp((app) => app.settings);
  const miaoWangMap = useApp((app) => app.miaoWangMap);
  // The archive isn't read while `isWanted` is false. Until the first load ends, the list is
  // empty, so even a valid uid has no `row` yet.
  const { value: all = NOBODY, reload } = useLoading(
    async () => (isWanted ? allPersons() : NOBODY),
    [isWanted],
    { subjects: ['persons'] },
  );
  // Nobody is compared with themselves. Without 甲方, all persons stay in the list.
  const persons = useMemo(
    () => all.filter((person) => !first || !isPerson(first, person)),
    [all, first],
  );
  // Searches the list without 甲方. If the chosen person becomes 甲方, `row` and `party` are empty,
  // though the caller still has the uid.
  const row = useMemo(() => persons.find((person) => person.uid === uid), [persons, uid]);
  const party = useMemo(
    () => (row ? partnerOf(row, { settings, miaoWangMap }) : null),
    [row, settings, miaoWangMap],
  );
  return { persons, reload, row, party };
}

/**
 * Tells whether the case is about this person, also if the hour was stepped. Unsaved charts are
 * compared by name and birth.
 */
function isPerson({ uid, name, person }: CaseCtx, row: PersonRow): boolean {
  if (row.uid === uid) return true;
  // The birth is only worked out if the names are equal. Both births must be known for a match, so
  // a row without one stays in the list. A second record with the name and birth of a saved 甲方 is
  // taken out, too.
  const birth = row.name === name ? birthOfRow(row) : undefined;
  return birth !== undefined && person !== undefined && sameBirth(birth, person);
}

interface SynastryFieldsProps {
  partner: Partner;
  /** The names of both parties. */
  names: readonly string[];
  /** Called with an empty text if no person is chosen. */
  onPick: (uid: string) => void;
  onNotes: (notes: NoteRefPayload | null) => void;
  subtype: HepanSubtype;
  onSubtype: (subtype: HepanSubtype) => void;
}

/** Selects 乙方 and the subject of the comparison. */
export function SynastryFields(props: SynastryFieldsProps) {
  const { partner, names, onPick, onNotes, subtype, onSubtype } = props;
  const { persons, reload, row, party } = partner;
  const select = useRef<HTMLSelectElement>(null);
  const [keyword, setKeyword] = useState('');
  // The chosen person stays in the list whatever the keyword is, because the select needs an
  // option for its value. If A is chosen and only B matches the keyword, the result is A and B.
  // The memo also keeps the array the same when only the subtype changes, so `PersonOptions`
  // needn't render again.
  const found = useMemo(() => {
    const isWanted = textFinder(keyword.trim());
    return persons.filter((person) => person === row || isWanted(person.name));
  }, [persons, row, keyword]);
  // Enter takes a person only if exactly one is found besides the chosen one. With A chosen and A
  // and B found, `first` is B and `second` is undefined, so B is picked. With none or several, the
  // focus moves to the select instead.
  const pickFound = () => {
    const [first, second] = found.filter((person) => person !== row);
    if (first && !second) onPick(first.uid);
    else select.current?.focus();
  };
  return (
    <>
      <section className="ai-chart-party" aria-label="乙方">
        <header>
          <span className="hint">乙方</span>
          <button type="button" className="link" title="从档案库刷新" onClick={reload}>
            刷新
          </button>
        </header>
        {persons.length >= SEARCH_MIN_ROWS && (
          <SearchField
            placeholder="搜索姓名"
            value={keyword}
            onChange={({ target }) => setKeyword(target.value)}
            onKeyDown={({ key, nativeEvent }) => {
              // Enter that only confirms a word of the input method must not pick a person.
              if (key === 'Enter' && !nativeEvent.isComposing) pickFound();
            }}
          />
        )}
        <select
          ref={select}
          className="field"
          aria-label="乙方档案"
          value={row?.uid ?? ''}
          onChange={({ target }) => onPick(target.value)}
        >
          <option value="">— 选择档案 —</option>
          <PersonOptions persons={found} />
        </select>
        {row && !party && <p className="ai-chart-refusal">该档案缺少完整生辰，无法排盘</p>}
        {party && (
          <NoteRefButton
            uid={party.uid}
            name={party.name}
            code={chartCode(1)}
            names={names}
            onChange={onNotes}
          />
        )}
      </section>
      <div className="ai-chart-kinds" role="group" aria-label="合盘类型">
        <span className="hint">合盘类型</span>
        {HEPAN_SUBTYPES.map(({ code, name }) => (
          <Chip
            key={code}
            label={name}
            isActive={code === subtype}
            onPick={() => onSubtype(code)}
          />
        ))}
      </div>
    </>
  );
}

/** Memoized, because there may be thousands of persons. */
const PersonOptions = memo(function PersonOptions({ persons }: Pick<Partner, 'persons'>) {
  // Counted in one pass, so that each option needs just a lookup. For the names A, B, A the map
  // holds 2 for A and 1 for B, and only the two A show their birth, if `bornText` gives one. Only
  // persons in the given list count, not the whole archive.
  const counts = new Map<string, number>();
  for (const { name } of persons) counts.set(name, (counts.get(name) ?? 0) + 1);
  return persons.map((person) => {
    const { uid, name } = person;
    const born = bornText(person);
    // Persons who share a name are shown with their birth.
    const isAmbiguous = (counts.get(name) ?? 0) > 1;
    return (
      <option key={uid} value={uid} translate="no">
        {isAmbiguous && born ? `${name}（${born}）` : name}
      </option>
    );
  });
});
