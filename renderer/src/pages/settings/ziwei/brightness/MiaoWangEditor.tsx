/*
 * Shows the brightness tables with a bar for saving and resetting. Loading, the draft and storing
 * are all left to `useMiaoWangDraft`; the tables edit one common draft through `setCell`, and the
 * bar reports its state. Both buttons are disabled while the hook is busy.
 */
import { STAR_CATALOG } from '../../../../charts/ziwei/starCatalog';
import { Card } from '../../../../ui/Card';
import { BrightnessTable } from './BrightnessTable';
import { useMiaoWangDraft } from './useMiaoWangDraft';

const GROUP_TITLE = { main: '十四主星', six: '六吉六凶', other: '其他星曜' } as const;
/**
 * Built once when the module loads, so the `stars` arrays stay the same across renders. A star
 * whose group is not named here would appear in no table.
 */
const GROUPS = (['main', 'six', 'other'] as const).map((group) => ({
  group,
  stars: STAR_CATALOG.filter((star) => star.group === group),
}));

/** Edits the user's own brightness of each star in each branch. */
export function MiaoWangEditor() {
  // `setCell` goes down to memoized rows, which skip rendering only as long as it remains the same
  // function.
  const { isLoaded, draft, isDirty, isRecovered, isBusy, message, setCell, save, reset } =
    useMiaoWangDraft();
  // Comes after the hook, since React needs the same hooks to run on each render.
  if (!isLoaded) return <p className="hint">庙旺表加载中…</p>;
  return (
    <>
      <p className="hint">星曜 × 十二地支 庙旺利陷自定义（修改保存后当前命盘实时生效）</p>
      <div className="brightness-bar">
        <p className="brightness-state" role="status">
          {isRecovered && <span>已恢复上次未保存的修改</span>}
          {isDirty && !isBusy && (
            <span className="setting-warning">
              有未保存的修改（会暂存；离开再回来自动恢复，点「保存修改」才生效）
            </span>
          )}
          {message && <span>{message}</span>}
        </p>
        <button type="button" className="btn" disabled={isBusy} onClick={() => void reset()}>
          恢复默认
        </button>
        <button
          type="button"
          className="btn btn-primary"
          disabled={isBusy}
          onClick={() => void save()}
        >
          {isBusy ? '保存中…' : '保存修改'}
        </button>
      </div>
      {GROUPS.map(({ group, stars }) => (
        <Card key={group} title={`${GROUP_TITLE[group]}（${stars.length}）`}>
          <BrightnessTable stars={stars} draft={draft} onChange={setCell} />
        </Card>
      ))}
    </>
  );
}
