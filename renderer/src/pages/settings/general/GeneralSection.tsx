/*
 * Puts together the card of general settings. Plain settings are described as tables and drawn by
 * `SettingRows`; rows that need dialogs, requests or state of their own are separate components.
 * The script row and the note sync row are defined here, because they depend on the application
 * state beyond a single setting.
 */
import { useActions, useApp } from '../../../app';
import { Seg } from '../../../settings/controls/Seg';
import { Card } from '../../../ui/Card';
import { FormRow } from '../../../ui/FormRow';
import { type Rows, SettingRows } from '../SettingRows';
import { DatabaseRow } from './DatabaseRow';
import { EnvironmentRow } from './EnvironmentRow';
import { FilterMemoryRow } from './FilterMemoryRow';
import { ManagerRows } from './ManagerRows';
import { OpenChoiceRow } from './OpenChoiceRow';
import { PaipanRow } from './PaipanRow';

/**
 * Used in both states of `NoteSyncRow`, so label and note stay the same whether or not somebody is
 * signed in.
 */
const SYNC: Rows = {
  'note.sync.consent': {
    label: '批注云同步',
    note: '开启后，档案「上传 / 下拉」时会把本机批注一起同步到服务器（双向，以更新时间较新的为准）；关闭仅停止后续同步，云端已有批注不删除',
  },
};

/**
 * This table gets an `onSet` below, which tells the logger whether the value is '1'.
 */
const LOG: Rows = {
  'app.log.enabled': {
    label: '日志',
    note: '反馈问题时开启：复现操作后点「帮助 → 导出诊断信息」发回即可（默认关闭，不占磁盘）',
  },
};

const MORE: Rows = {
  'app.export.hideQr': {
    label: '关闭二维码',
    note: '导出 PDF / HTML / 图片时不带末尾的官网二维码与宣传位',
  },
  'library.defaultCategory': {
    label: '档案库默认分类',
    texts: { mingli: '命理', zhanbu: '测卦' },
    note: '打开档案库时默认显示的分类：命理（紫微/八字）或测卦（六爻/奇门）',
  },
};

export const GeneralSection = () => (
  <Card>
    <ScriptRow />
    <DatabaseRow />
    <NoteSyncRow />
    <SettingRows rows={LOG} onSet={(value) => void desk.log.setEnabled(value === '1')} />
    <SettingRows rows={MORE} />
    <OpenChoiceRow />
    <ManagerRows />
    <FilterMemoryRow />
    <PaipanRow />
    <EnvironmentRow />
  </Card>
);

/** The consent belongs to an account, so there is nothing to switch without one. */
function NoteSyncRow() {
  // Until `userReady` is set, a missing user doesn't count as signed out, so the login button
  // doesn't appear while the account is still being determined.
  const isSignedOut = useApp((app) => app.userReady && !app.user);
  const { setShowLogin } = useActions();
  if (!isSignedOut) return <SettingRows rows={SYNC} />;
  return (
    <FormRow {...SYNC['note.sync.consent']!}>
      <button type="button" className="btn" onClick={() => setShowLogin(true)}>
        登录后可开启
      </button>
    </FormRow>
  );
}

/**
 * The application keeps the script as a boolean, `complex`; these two values exist just for the
 * control and are converted in both directions in `ScriptRow`.
 */
const SCRIPTS = [
  { value: 'simple', text: '简体' },
  { value: 'complex', text: '繁体' },
] as const;

function ScriptRow() {
  const complex = useApp((app) => app.complex);
  const { setComplex } = useActions();
  return (
    <FormRow label="简体/繁体" note="所有窗口的文字一起切换；用繁体写下的内容保持原样">
      <Seg
        label="简体/繁体"
        options={SCRIPTS}
        value={complex ? 'complex' : 'simple'}
        onPick={(script) => setComplex(script === 'complex')}
      />
    </FormRow>
  );
}
