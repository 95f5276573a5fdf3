/*
 * Asks for a phone number, requests a code by text message and signs in with both. The request
 * returns a `verifyNo`, which is kept in state and must accompany the code at login, so `getCode`
 * has to succeed before `login` can. Both steps check the number first and report problems in the
 * same error line. The API environment changes only the wording, not the steps.
 */
import { type ApiEnv, errMsg, type LocalUser } from '@vondrel/bridge';
import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { typedDigits } from '../../lib/typedDigits';
import { firstClick } from '../../lib/firstClick';
import { DialogButtons } from '../../ui/DialogButtons';
import { Modal } from '../../ui/Modal';
import '../../ui/dialogs.css';
import './LoginDialog.css';

interface LoginDialogProps {
  onClose: () => void;
  /** Called even if the dialog was closed meanwhile, because the login is stored by then. */
  onLogin: (user: LocalUser) => void;
}

/**
 * A 1 and ten more digits, 11 in all. The anchors refuse longer input.
 */
const MOBILE = /^1[0-9]{10}$/;
/**
 * Finds the failures that only a new code can cure: `验证码已过期` matches, but `验证码错误` doesn't and is
 * shown as it came.
 */
const STALE_CODE = /发送记录|验证码.*(过期|不存在|失效)/;

/** Signs in with a code from a text message. */
export function LoginDialog({ onClose, onLogin }: LoginDialogProps) {
  const [phone, setPhone] = useState('');
  const [vcode, setVcode] = useState('');
  const [verifyNo, setVerifyNo] = useState('');
  const [hint, setHint] = useState('');
  const [error, setError] = useState('');
  const [sending, setSending] = useState(false);
  const [busy, setBusy] = useState(false);
  const env = useApiEnv();
  const codeField = useRef<HTMLInputElement>(null);

  // Not a pure check: it also puts the message on the screen when the number is refused.
  const isPhone = () => {
    const valid = MOBILE.test(phone);
    if (!valid) setError('请输入 11 位手机号');
    return valid;
  };

  async function getCode() {
    // Enter and the button both lead here, so a request that is still running turns away the next
    // one.
    if (sending || !isPhone()) return;
    setError('');
    setSending(true);
    const answer = await desk.auth.sendVcode(phone);
    setSending(false);
    if (!answer.ok) {
      setError(answer.error ? errMsg(answer.error) : '验证码发送失败');
      return;
    }
    // A missing number becomes an empty string, which `login` treats as no code requested.
    setVerifyNo(answer.verifyNo ?? '');
    // Until the environment is known, it isn't `local`, so the wording for text messages is used.
    const sent = env === 'local' ? '验证码已发送' : '验证码已发送至手机，请查收短信';
    setHint(`${sent}（5 分钟内有效）`);
    codeField.current?.focus();
  }

  async function login() {
    if (busy || !isPhone()) return;
    // Without this number the code can't be matched to a request, so the user is told to get a
    // code first.
    if (!verifyNo) {
      setError('请先获取验证码');
      return;
    }
    setBusy(true);
    setError('');
    try {
      // The order matters: closing makes the host drop the pending page, so the login has to be
      // handed over before that. If the login fails, neither call runs and the dialog stays open
      // for another try.
      onLogin(await desk.auth.login(phone, vcode, verifyNo));
      onClose();
    } catch (failure) {
      const text = errMsg(failure);
      setError(STALE_CODE.test(text) ? '验证码已失效，请重新获取验证码后登录' : text);
    } finally {
      // Runs after success and failure alike, so the OK button can be used again after an error.
      setBusy(false);
    }
  }

  const onEnter = (event: KeyboardEvent, action: () => Promise<void>) => {
    // An Enter that confirms a candidate of an input method must not submit. Ignoring repeats also
    // keeps a held key from going on to `login` once `getCode` has moved the focus to the code
    // field.
    if (event.key !== 'Enter' || event.repeat || event.nativeEvent.isComposing) return;
    event.preventDefault();
    void action();
  };

  const footer = <DialogButtons ok="登录" onOk={login} okDisabled={busy} onCancel={onClose} />;
  return (
    <Modal title="登录" width={380} onClose={onClose} footer={footer}>
      <div className="login-fields">
        <input
          className="field"
          type="tel"
          aria-label="手机号"
          placeholder="手机号"
          value={phone}
          onChange={(event) => setPhone(typedDigits(event.target))}
          onKeyDown={(event) => onEnter(event, getCode)}
        />
        <div className="login-code">
          <input
            ref={codeField}
            className="field"
            inputMode="numeric"
            autoComplete="one-time-code"
            aria-label="验证码"
            placeholder="验证码"
            value={vcode}
            onChange={(event) => setVcode(typedDigits(event.target))}
            onKeyDown={(event) => onEnter(event, login)}
          />
          <button type="button" className="btn" onClick={(event) => firstClick(event, getCode)}>
            获取验证码
          </button>
        </div>
      </div>
      {(sending || hint) && <p className="hint login-hint">{sending ? '正在发送验证码…' : hint}</p>}
      <p className="dialog-error" role="alert">
        {error}
      </p>
      <p className="login-note">
        {env === 'local'
          ? '本机的在线服务不发短信：验证码在启动应用的终端里'
          : '登录使用 Vondrel 在线服务，验证码以短信发送'}
      </p>
    </Modal>
  );
}

function useApiEnv(): ApiEnv | undefined {
  const [env, setEnv] = useState<ApiEnv>();
  useEffect(() => {
    // A failure is swallowed because only the wording depends on it; `env` then stays undefined.
    desk.app.currentApiEnv().then(setEnv, () => {});
  }, []);
  return env;
}
