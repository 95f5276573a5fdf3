/*
 * Shows where the database file lies and lets the user choose another or return to the default.
 * Both buttons go through `change`, which holds the busy state around the request and reports an
 * error. The path is read through `useLoaded`, and nothing here updates it after a change.
 */
import { errMsg } from '@vondrel/bridge';
import { useState } from 'react';
import { useDialog } from '../../../ui/DialogProvider';
import { FormRow } from '../../../ui/FormRow';
import { useLoaded } from '../../../ui/useLoaded';

/**
 * Both requests share `change`, so their answers are joined into one type.
 */
type Answer = Awaited<
  ReturnType<typeof desk.db.chooseDataPath> | ReturnType<typeof desk.db.resetDataPath>
>;

/** The database file. After a change every window loads anew. */
export function DatabaseRow() {
  const path = useLoaded(() =>
    desk.db.getDataPath().then(
      (answer) => answer.path,
      () => '',
    ),
  );
  const [pathBusy, setPathBusy] = useState(false);
  const { alert, confirmHarmless } = useDialog();

  const change = async (failure: string, work: () => Promise<Answer>) => {
    setPathBusy(true);
    // A rejection is turned into an answer with an error, so the buttons become usable again in
    // that case too.
    const answer = await work().catch((error: unknown) => ({ ok: false, error: errMsg(error) }));
    setPathBusy(false);
    // The test is for the property, not for `ok`: an answer without `error` ends silently, while
    // an empty error text still raises the alert, with 未知错误 in its place.
    if ('error' in answer) await alert(`${failure}：${answer.error || '未知错误'}`);
  };
  const resetPath = async () => {
    const question =
      '恢复默认后将改用默认位置的库（它还没有数据时，沿用旧版 tarnel 的库），窗口随之刷新，确定继续？';
    if (await confirmHarmless(question))
      await change('恢复默认存储路径失败', desk.db.resetDataPath);
  };
  return (
    <FormRow label="命盘存储库">
      <span className="database-path selectable" title={path}>
        {path || '加载中…'}
      </span>
      <button
        type="button"
        className="btn"
        disabled={pathBusy}
        onClick={() => void change('切换存储路径失败', desk.db.chooseDataPath)}
      >
        {pathBusy ? '切换中…' : '选择库文件…'}
      </button>
      <button type="button" className="btn" disabled={pathBusy} onClick={() => void resetPath()}>
        恢复默认
      </button>
    </FormRow>
  );
}
