import { type ArchivePermissions, errMsg } from '@vondrel/bridge';
import { useState } from 'react';
import { Choice } from '../../../ui/Choice';
import { useDialog } from '../../../ui/DialogProvider';
import type { DialogService } from '../../../ui/dialogQueue';
import { FormRow } from '../../../ui/FormRow';
import { useLoaded } from '../../../ui/useLoaded';

type Answer = Awaited<
  ReturnType<typeof desk.db.chooseDataPath> | ReturnType<typeof desk.db.resetDataPath>
>;

function grantedBy({ provider, syncsNotes, sendsNotes }: ArchivePermissions): string {
  const granted = [
    provider && `AI 提问发往「${provider.name}」（${provider.baseUrl}）`,
    syncsNotes && '批注同步到登录的账号',
    sendsNotes && '勾选的批注随提问发给 AI',
  ];
  return [
    '文件里已经开启：',
    ...granted.filter(Boolean).map((each) => `· ${each}`),
    '是您自己开启的吗？文件若是别人给的，请全部关闭，以后可以在设置里重新开启。',
  ].join('\n');
}

/** Has its own buttons instead of 确定, so that users don't agree out of habit. */
const askPermissions = (
  ask: DialogService['ask'],
  permissions: ArchivePermissions,
): Promise<'allow' | 'refuse' | undefined> =>
  ask((onAnswer) => (
    <Choice
      title="这个库文件带有授权"
      onAnswer={onAnswer}
      choices={[
        { label: '不是，全部关闭', value: 'refuse' },
        { label: '是，继续使用', value: 'allow' },
      ]}
    >
      {grantedBy(permissions)}
    </Choice>
  ));

/** The database file. After a change the window reloads. */
export function DatabaseRow() {
  const path = useLoaded(() =>
    desk.db.getDataPath().then(
      (answer) => answer.path,
      () => '',
    ),
  );
  const [pathBusy, setPathBusy] = useState(false);
  const { alert, ask, confirm } = useDialog();

  const change = async (failure: string, work: () => Promise<Answer>) => {
    setPathBusy(true);
    const answer = await work().catch((error: unknown) => ({ ok: false, error: errMsg(error) }));
    if ('ok' in answer && answer.ok) {
      const permissions = 'permissions' in answer && answer.permissions;
      if (permissions && (await askPermissions(ask, permissions)) === 'allow') {
        await desk.db.allowPermissions().catch((error: unknown) => alert(errMsg(error)));
      }
      location.reload();
      return;
    }
    setPathBusy(false);
    if ('error' in answer) await alert(`${failure}：${answer.error || '未知错误'}`);
  };
  const resetPath = async () => {
    const question =
      '恢复默认后将改用默认位置的库（它还没有数据时，沿用旧版 tarnel 的库），窗口随之刷新，确定继续？';
    if (await confirm(question)) await change('恢复默认存储路径失败', desk.db.resetDataPath);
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
