import { errMsg, type LocalUser } from '@vondrel/bridge';
import { useState } from 'react';
import { useSending } from '../../../community/useSending';
import { DialogButtons } from '../../../ui/DialogButtons';
import { Entries } from '../../../ui/Entries';
import { Modal } from '../../../ui/Modal';
import '../../../ui/dialogs.css';

interface BindDialogProps {
  /** The account that is bound now; null if there is none yet. */
  initial: { account: string; realName: string } | null;
  onClose: () => void;
  onBound: () => void;
  onFailed: () => void;
}

/** The Alipay account that receives the payouts. */
export function BindDialog({ initial, onClose, onBound, onFailed }: BindDialogProps) {
  const send = useSending();
  const [account, setAccount] = useState(initial?.account ?? '');
  const [realName, setRealName] = useState(initial?.realName ?? '');
  const [error, setError] = useState('');
  const [busy, setBusy] = useState(false);
  /** After a failure the service may have either account. */
  const [isUncertain, setUncertain] = useState(false);
  const verb = initial ? '更换' : '绑定';
  // Another account may have been bound on another computer, and this would bring the old one back.
  const isSame =
    !isUncertain && account.trim() === initial?.account && realName.trim() === initial.realName;

  async function confirm() {
    if (!account.trim() || !realName.trim()) {
      setError('请填写完整的支付宝账号与真实姓名');
      return;
    }
    setError('');
    setBusy(true);
    try {
      const bind = ({ uid }: LocalUser) =>
        desk.as(uid).profile.alipayBind(account.trim(), realName.trim());
      if (await send(`${verb}支付宝账户`, bind)) onBound();
      else setBusy(false);
    } catch (failure) {
      setError(errMsg(failure));
      setUncertain(true);
      setBusy(false);
      onFailed();
    }
  }

  const footer = (
    <DialogButtons
      ok={busy ? `${verb}中…` : `确认${verb}`}
      onOk={confirm}
      okDisabled={busy || isSame}
      onCancel={onClose}
      cancelDisabled={busy}
    />
  );
  return (
    <Modal
      title={initial ? '更换支付宝账户' : '绑定支付宝'}
      width={400}
      isBusy={busy}
      onClose={onClose}
      footer={footer}
    >
      <Entries isSending={busy}>
        <div className="settle-bind">
          <input
            className="field"
            aria-label="支付宝账号"
            placeholder="支付宝账号（手机号 / 邮箱）"
            value={account}
            onChange={(event) => setAccount(event.target.value)}
          />
          <input
            className="field"
            aria-label="真实姓名"
            placeholder="真实姓名（须与支付宝一致）"
            value={realName}
            onChange={(event) => setRealName(event.target.value)}
          />
        </div>
      </Entries>
      <p className="dialog-error" role="alert">
        {error}
      </p>
      <p className="hint">绑定用于收益结算打款，实名信息仅用于校验，请放心填写</p>
    </Modal>
  );
}
