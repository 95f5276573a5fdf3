/*
 * Narrows the persons by the branch of 命宫 and of 紫微 and sums up the active choices in a chip. The
 * filter lives in the app state, not in this component; a change is written there first and then
 * announced through `onChange`.
 */
import { useActions, useApp } from '../../app';
import { CloseIcon } from '../../ui/icons';
import { DIZHI_12 } from '../../archive/statistics';
import { Toolbar } from '../../ui/Toolbar';
import './BranchFilter.css';

interface BranchFilterProps {
  /** The number of persons that pass all filters. */
  count: number;
  /** Called after the filter has changed. */
  onChange: () => void;
}

const PARTS = [
  { part: 'ming', label: '命宫', chip: '命宫在' },
  { part: 'ziwei', label: '紫微', chip: '紫微星在' },
] as const;

export function BranchFilter({ count, onChange }: BranchFilterProps) {
  const filter = useApp((app) => app.libraryFilter);
  const { setLibraryFilter } = useActions();
  // Takes the whole filter. A select spreads the old one, which may be null, and replaces its own
  // part, with undefined for 全部. Null clears both parts.
  const change = (next: typeof filter) => {
    setLibraryFilter(next);
    onChange();
  };
  // With 子 and 午 chosen this gives 命宫在 子 · 紫微星在 午; with nothing chosen it is empty and the chip is
  // hidden.
  const chip = PARTS.filter(({ part }) => filter?.[part])
    .map((entry) => `${entry.chip} ${filter?.[entry.part]}`)
    .join(' · ');
  return (
    <Toolbar>
      {PARTS.map(({ part, label }) => (
        <label key={part}>
          {label}
          <select
            className="field"
            value={filter?.[part] ?? ''}
            onChange={(event) => change({ ...filter, [part]: event.target.value || undefined })}
          >
            <option value="">全部</option>
            {DIZHI_12.map((branch) => (
              <option key={branch}>{branch}</option>
            ))}
          </select>
        </label>
      ))}
      {chip && (
        <span className="branches-chip">
          {chip}
          <span className="branches-count">{count} 人</span>
          <button
            type="button"
            className="btn-icon"
            title="清除过滤"
            aria-label="清除过滤"
            onClick={() => change(null)}
          >
            <CloseIcon />
          </button>
        </span>
      )}
    </Toolbar>
  );
}
