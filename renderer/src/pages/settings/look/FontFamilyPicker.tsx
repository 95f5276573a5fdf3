/*
 * Lets the user search the fonts of this computer and pick one for the interface.
 * `FontFamilyPicker` loads the families once, filters them by the keyword and limits what is
 * drawn; a failed reading replaces the list with a message and a retry button. `FontList` adds
 * scrolling and arrow keys around the `FontOption` buttons, and relies on these being its direct
 * children. The chosen font isn't kept here: it comes in as `value` and goes out through
 * `onChange`.
 */
import { errMsg } from '@vondrel/bridge';
import {
  type KeyboardEvent,
  type ReactNode,
  useCallback,
  useEffect,
  useRef,
  useState,
} from 'react';
import { textFinder } from '@vondrel/bridge/chinese';
import {
  type FontSummary,
  querySystemFontFamilies,
} from '../../../settings/appearance/systemFonts';
import {
  buildFontStack,
  DEFAULT_FONT_STACK,
  normalizeFontFamily,
} from '../../../settings/appearance/uiFont';
import { CheckIcon } from '../../../ui/icons';
import { SearchField } from '../../../ui/SearchField';

const SYSTEM_FONT_LABEL = '系统默认';
/** Limited, because each option is drawn in its own font. */
const MAX_RENDERED = 500;

interface FontFamilyPickerProps {
  /** Empty for the system's font. */
  value: string;
  /**
   * Called with an empty string for the system's font, both by the reset button and by the first
   * entry.
   */
  onChange: (family: string) => void;
  disabled: boolean;
}

/** The fonts of this computer. */
export function FontFamilyPicker({ value, onChange, disabled }: FontFamilyPickerProps) {
  const [fonts, setFonts] = useState<FontSummary>();
  const [error, setError] = useState('');
  const [keyword, setKeyword] = useState('');
  // Used for the first reading and for the retry. It doesn't clear an earlier error itself.
  const load = useCallback(() => {
    querySystemFontFamilies().then(setFonts, (failure: unknown) => setError(errMsg(failure)));
  }, []);
  useEffect(load, [load]);

  const current = normalizeFontFamily(value);
  // Ignores case, so a stored name that differs from the listed one just in case is still marked
  // as chosen and not reported as missing.
  const isCurrent = (family: string) => family.toLowerCase() === current.toLowerCase();
  // The filter runs over all families before the limit applies, so a font beyond the first 500 can
  // still be found by typing. With 620 matches, 500 are drawn and the hint names both numbers.
  const matches = (fonts?.families ?? []).filter(textFinder(keyword.trim()));
  const shown = matches.slice(0, MAX_RENDERED);
  // Stays falsy until the fonts are read, so no warning appears during loading, and also for the
  // system's font, which has no name to look for.
  const isMissing = fonts && current !== '' && !fonts.families.some(isCurrent);
  return (
    <div className="fonts">
      <div className="fonts-head">
        <SearchField
          aria-label="搜索字体"
          placeholder={
            fonts || error ? '搜索字体（如 PingFang / 宋体 / Kaiti）' : '正在读取本机字体…'
          }
          disabled={disabled || !fonts}
          value={keyword}
          onChange={(event) => setKeyword(event.target.value)}
        />
        <button
          type="button"
          className="btn"
          title="恢复为系统默认字体"
          disabled={disabled || current === ''}
          onClick={() => {
            // Brings the whole list back as well; otherwise an old keyword would still hide fonts.
            setKeyword('');
            onChange('');
          }}
        >
          恢复默认
        </button>
      </div>
      {error ? (
        <div className="fonts-list fonts-failed" role="alert">
          <p className="selectable">读取本机字体失败：{error}</p>
          <p className="hint">（若主窗口被其它窗口完全遮住会读不到字体，把窗口切到最前再试）</p>
          <button
            type="button"
            className="btn"
            onClick={() => {
              // The error decides whether the list or the message is drawn, so it has to go before
              // the new attempt; a later success wouldn't remove it.
              setError('');
              load();
            }}
          >
            重试
          </button>
        </div>
      ) : (
        <FontList isReady={fonts !== undefined}>
          <FontOption isPicked={current === ''} disabled={disabled} onPick={() => onChange('')}>
            {SYSTEM_FONT_LABEL}
            <span className="hint"> · 跟随系统（{DEFAULT_FONT_STACK}）</span>
          </FontOption>
          {shown.map((family) => (
            <FontOption
              key={family}
              family={family}
              isPicked={isCurrent(family)}
              disabled={disabled}
              onPick={() => onChange(family)}
            >
              {family}
            </FontOption>
          ))}
          {!fonts && <p className="hint">读取中…</p>}
          {fonts && shown.length === 0 && <p className="hint">没有匹配「{keyword}」的字体</p>}
          {matches.length > shown.length && (
            <p className="hint">
              {`匹配 ${matches.length} 项，只显示前 ${shown.length} 项（继续输入可缩小范围）`}
            </p>
          )}
        </FontList>
      )}
      <p className="fonts-sample" style={{ fontFamily: buildFontStack(current) }}>
        Vondrel · 紫微斗数 2026-10-12 08:20 · 0123456789 ABCdefg
      </p>
      <p className="hint">
        当前：{current || SYSTEM_FONT_LABEL}
        {fonts &&
          ` · 本机 ${fonts.families.length} 个字体族 / ${fonts.totalFaces} 个字型 · 枚举 ${fonts.elapsedMs} ms`}
        {isMissing && (
          <span className="setting-warning">
            {` · 「${current}」不在本机字体列表中，界面会回退到系统默认字体`}
          </span>
        )}
      </p>
    </div>
  );
}

interface FontListProps {
  /**
   * True once the fonts are read. Before that, the chosen font has no entry to scroll to.
   */
  isReady: boolean;
  children: ReactNode;
}

/** The list is a single tab stop; the arrow keys move through it. */
function FontList({ isReady, children }: FontListProps) {
  const list = useRef<HTMLDivElement>(null);
  // Scrolls only the list to the chosen font, not the page around it.
  useEffect(() => {
    const box = list.current?.getBoundingClientRect();
    const picked = list.current?.querySelector('[aria-selected=true]')?.getBoundingClientRect();
    // Without a chosen entry, for example if the font isn't installed, the list stays at its top.
    if (!isReady || !box || !picked) return;
    // Negative if the entry begins above the visible part, else 0. For a box from 100 to 300 and
    // an entry from 340 to 360, `above` is 0 and `below` is 60, so the list scrolls down by 60. An
    // entry already in view gives 0 for both.
    const above = Math.min(0, picked.top - box.top);
    const below = Math.max(0, picked.bottom - box.bottom);
    // Depends on `isReady` alone, so a click on another font doesn't move the list under the
    // pointer.
    list.current?.scrollBy(0, above || below);
  }, [isReady]);
  const onKeyDown = (event: KeyboardEvent<HTMLDivElement>) => {
    const from = event.target as HTMLElement;
    // The focused option is the target of the event, so its siblings are the neighbours. Other
    // keys give undefined.
    const next = {
      ArrowDown: from.nextElementSibling,
      ArrowUp: from.previousElementSibling,
      Home: event.currentTarget.firstElementChild,
    }[event.key];
    // Leaves out unknown keys, the ends of the list and the hints, which are paragraphs. The event
    // then keeps its usual effect, so Tab, Enter and Space still work.
    if (!(next instanceof HTMLButtonElement)) return;
    event.preventDefault();
    // Moves the focus without choosing; the font changes when the button is pressed. `focus` also
    // works on the entries that Tab skips with `tabIndex` -1.
    next.focus();
  };
  return (
    <div
      ref={list}
      className="fonts-list"
      role="listbox"
      aria-label="本机字体"
      onKeyDown={onKeyDown}
    >
      {children}
    </div>
  );
}

interface FontOptionProps {
  /**
   * Missing for the system entry, which therefore has no font style of its own and can be reached
   * with Tab even if another font is chosen.
   */
  family?: string;
  isPicked: boolean;
  disabled: boolean;
  onPick: () => void;
  children: ReactNode;
}

function FontOption({ family, isPicked, disabled, onPick, children }: FontOptionProps) {
  return (
    <button
      type="button"
      role="option"
      aria-selected={isPicked}
      className="font-option"
      style={family ? { fontFamily: buildFontStack(family) } : undefined}
      title={family}
      // The chosen font may not be in the list, so the Tab key always reaches the first entry.
      tabIndex={isPicked || !family ? 0 : -1}
      disabled={disabled}
      onClick={onPick}
    >
      <span className="font-name">{children}</span>
      {isPicked && <CheckIcon />}
    </button>
  );
}
