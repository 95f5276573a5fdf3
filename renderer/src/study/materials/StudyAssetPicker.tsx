/*
 * Shows rows under category tabs with an optional search, and provides the row button for such
 * lists. Data flows one way on each render: the rows are grouped into tabs, the chosen tab gives
 * its rows, the keyword narrows them, and the user's own skills are split off to the top. Only the
 * tab's key and the keyword are state, so changed rows need no syncing.
 */
import { type ReactNode, useState } from 'react';
import { firstClick } from '../../lib/firstClick';
import { Chip } from '../../ui/Chip';
import { EmptyState } from '../../ui/EmptyState';
import { SEARCH_MIN_ROWS, SearchField } from '../../ui/SearchField';
import { type AssetRow, ASSET_TAB_ALL, assetTypeTabs, filterAssetRows } from './studyAssetGroup';
import './picker.css';

interface StudyAssetPickerProps {
  rows: readonly AssetRow[];
  /** Shown instead of the picker if there are no rows. */
  empty: ReactNode;
  /**
   * The results are placed directly in a list, so the returned element must carry its own `key`.
   */
  renderRow: (row: AssetRow) => ReactNode;
  searchPlaceholder: string;
}

/** Lists books, entry packs and skills by category. The user's own skills come first. */
export function StudyAssetPicker(props: StudyAssetPickerProps) {
  const { rows, empty, renderRow, searchPlaceholder } = props;
  const [chosen, choose] = useState(ASSET_TAB_ALL);
  const [keyword, setKeyword] = useState('');
  if (rows.length === 0) return empty;

  const tabs = assetTypeTabs(rows);
  // The chosen category can vanish when its last row goes. The first tab, which holds all rows,
  // then takes over; `chosen` is kept, so the category is selected again if it returns.
  const tab = tabs.find(({ key }) => key === chosen) ?? tabs[0];
  // The search covers the current tab only, while the counts on the tabs ignore the keyword.
  const shown = filterAssetRows(tab?.rows ?? [], keyword);
  const own = shown.filter(({ isCustomSkill }) => isCustomSkill);
  return (
    <div className="study-picker">
      <div className="study-picker-tabs">
        {tabs.map(({ key, label, rows: all }) => (
          <Chip
            key={key}
            label={label}
            count={all.length}
            isActive={key === tab?.key}
            onPick={() => {
              choose(key);
              // A keyword left from the previous tab could make the new one look empty.
              setKeyword('');
            }}
          />
        ))}
      </div>
      {rows.length >= SEARCH_MIN_ROWS && (
        <SearchField
          placeholder={searchPlaceholder}
          value={keyword}
          onChange={({ target }) => setKeyword(target.value)}
        />
      )}
      {shown.length === 0 && <EmptyState text={`没有匹配「${keyword}」的条目`} />}
      {own.length > 0 && (
        <h3 className="study-picker-group">
          自建技能 <small className="hint">仅本机私有</small>
        </h3>
      )}
      {own.map(renderRow)}
      {shown.filter(({ isCustomSkill }) => !isCustomSkill).map(renderRow)}
    </div>
  );
}

interface PickerRowProps {
  sign: ReactNode;
  name: string;
  note: ReactNode;
  isChosen: boolean;
  /**
   * Only marks the row for styling. The button stays enabled and `onPick` still runs, so the
   * caller must handle a full list.
   */
  isFull?: boolean;
  onPick: () => void;
}

export function PickerRow({ sign, name, note, isChosen, isFull, onPick }: PickerRowProps) {
  return (
    <button
      type="button"
      className="study-picker-row"
      aria-pressed={isChosen}
      data-full={isFull || undefined}
      onClick={(event) => firstClick(event, onPick)}
    >
      <span>
        {sign} {name}
      </span>
      <small>{note}</small>
    </button>
  );
}
