/*
 * Lets a developer switch between the service environments and shows which one really applies. The
 * stored setting and the environment in effect are two separate values, because the start
 * environment or the packaging can overrule the setting. A choice stores the setting, asks again
 * what is in effect, and logs the user out unless another environment is still known to be in
 * effect.
 */
import { API_BASES, type ApiEnv } from '@vondrel/bridge';
import { useEffect, useState } from 'react';
import { useActions, useApp } from '../../../app';
import { Seg } from '../../../settings/controls/Seg';
import { readSetting } from '../../../settings/table';
import { useDialog } from '../../../ui/DialogProvider';
import { FormRow } from '../../../ui/FormRow';
import { useLoaded } from '../../../ui/useLoaded';

const ENVIRONMENTS = [
  { value: 'prod', text: '线上' },
  { value: 'beta', text: '测试' },
  { value: 'local', text: '本地' },
] as const;

/**
 * The scheme is cut off for display; an empty base becomes 未接入.
 */
const addressOf = (env: ApiEnv) => API_BASES[env].replace(/^https:\/\//, '') || '未接入';
const envText = (env: ApiEnv) =>
  `${ENVIRONMENTS.find(({ value }) => value === env)?.text}环境（${addressOf(env)}）`;

const HINT = `${ENVIRONMENTS.map(({ value, text }) => `${text} ${addressOf(value)}`).join(' / ')}（本机启动的服务，仅开发用）；各环境登录态独立，切换后需重新登录`;

/**
 * A failed request gives undefined, which means unknown: the row then falls back to the stored
 * value and shows no warning.
 */
const envInEffect = () => desk.app.currentApiEnv().catch(() => undefined);

/** Chooses the service that the application uses. Shown only during development. */
export function EnvironmentRow() {
  // A failed request counts as packaged, so the row stays hidden when in doubt. The strict
  // comparison below also hides it until the answer has come.
  const isPackaged = useLoaded(() => desk.app.isPackaged().catch(() => true));
  return isPackaged === false && <EnvironmentChoice />;
}

function EnvironmentChoice() {
  const stored = useApp((app) => readSetting(app.settings, 'app.apiEnv'));
  const [actualEnv, setActualEnv] = useState<ApiEnv>();
  const { setSettingValue, logoutUser } = useActions();
  const { alert } = useDialog();
  useEffect(() => {
    void envInEffect().then(setActualEnv);
  }, []);

  const choose = async (env: ApiEnv) => {
    setSettingValue('app.apiEnv', env);
    // Requests are answered in order, so this one is answered after the new value was stored.
    const now = await envInEffect();
    setActualEnv(now);
    let message = `已切换至${envText(env)}，请重新登录`;
    // An unknown environment is treated as a successful switch. If `beta` was picked and `prod` is
    // still in effect, the login is kept and the message says why.
    if (now && now !== env) {
      message += `\n\n当前实际生效仍为「${envText(now)}」：由启动环境变量 VDL_API_ENV 或打包状态决定（优先级高于本设置），本次切换不生效`;
    } else await logoutUser();
    await alert(message);
  };
  return (
    <FormRow label="接口环境" note={!actualEnv || actualEnv === stored ? HINT : undefined}>
      <Seg
        label="接口环境"
        options={ENVIRONMENTS}
        value={actualEnv ?? stored}
        onPick={(env) => void choose(env)}
      />
      {actualEnv && actualEnv !== stored && (
        <p className="setting-warning">
          {`实际生效：「${envText(actualEnv)}」——由启动环境变量 VDL_API_ENV（或打包态）决定，本页设置不生效；本地联调请以 VDL_API_ENV=local 启动`}
        </p>
      )}
    </FormRow>
  );
}
