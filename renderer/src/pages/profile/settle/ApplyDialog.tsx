import { errMsg } from '@vondrel/bridge';
import { useState } from 'react';
import { useSending } from '../../../community/useSending';
import { typedDigits } from '../../../lib/typedDigits';
import { DialogButtons } from '../../../ui/DialogButtons';
import { useDialog } from '../../../ui/DialogProvider';
import { Entries } from '../../../ui/Entries';
import { Modal } from '../../../ui/Modal';
import { AmountRow } from './AmountRow';
import { type Figures, percent, previewOf } from './figures';
import type { Application } from './useApplication';

interface ApplyDialogProps {
  figures: Figures;
  application: Application;
  onClose: () => void;
  onApplied: () => void;
  onFailed: () => void;
}

export function ApplyDialog(props: ApplyDialogProps) {
  const { figures, application, onClose, onApplied, onFailed } = props;
  const {
    setAmount,
    vcode,
    setVcode,
    verifyNo,
    seconds,
    handleSendVcode,
    handleApply,
    mayHaveApplied,
  } = application;
  const { min, max, taxRate, feeRate } = figures;
  const amount = application.amount ?? figures.proposed;
  const { alert } = useDialog();
  const tell = (failure: unknown) => void alert(errMsg(failure));
  const send = useSending();
  const [doing, setDoing] = useState<'sending' | 'submitting' | null>(null);
  const isSubmitting = doing === 'submitting';
  // If the last application has arrived, less is left than it asked for.
  const isPossible = amount >= min && (amount <= max || mayHaveApplied());
  const isValid = isPossible && verifyNo !== '' && vcode.length >= 4;

  async function sendCode() {
    setDoing('sending');
    await send('申请结算', handleSendVcode).catch(tell);
    // Meanwhile the user may have applied with the former code.
    setDoing((now) => (now === 'sending' ? null : now));
  }

  async function apply() {
    setDoing('submitting');
    // Otherwise the proposed amount would follow the balance, which is read again after a failure.
    setAmount(amount);
    try {
      const isSent = await send('申请结算', async () => {
        if (await handleApply(amount)) void alert('上一次的结算申请已经提交，这次没有再申请');
      });
      if (isSent) onApplied();
    } catch (failure) {
      tell(failure);
      onFailed();
    }
    setDoing(null);
  }

  const { settled, tax, fee, paid } = previewOf(amount, figures);
  const footer = (
    <DialogButtons
      ok={isSubmitting ? '提交中…' : '确认结算'}
      onOk={apply}
      okDisabled={!isValid || isSubmitting}
      onCancel={onClose}
      cancelDisabled={isSubmitting}
    />
  );
  return (
    <Modal
      title="申请结算"
      width={420}
      isBusy={isSubmitting}
      keepsEntries
      onClose={onClose}
      footer={footer}
    >
      <Entries isSending={isSubmitting}>
        <AmountRow
          placeholder="输入Vond币数量"
          amount={amount}
          onChange={(value) => setAmount(Math.min(value, max))}
          onAll={() => setAmount(Math.floor(max))}
        />
        <div className="settle-entry">
          <input
            className="field"
            inputMode="numeric"
            aria-label="短信验证码"
            placeholder="短信验证码"
            value={vcode}
            onChange={(event) => setVcode(typedDigits(event.target).slice(0, 6))}
          />
          <button
            type="button"
            className="btn"
            disabled={doing === 'sending' || seconds > 0}
            onClick={() => void sendCode()}
          >
            {doing === 'sending' ? '发送中…' : seconds > 0 ? `${seconds}s后重发` : '获取验证码'}
          </button>
        </div>
      </Entries>
      <dl className="settle-preview">
        <dt>结算金额</dt>
        <dd>¥{settled.toFixed(2)}</dd>
        <dt>预扣税（{percent(taxRate)}）</dt>
        <dd>-¥{tax.toFixed(2)}</dd>
        <dt>服务费（打赏部分 {percent(feeRate)}）</dt>
        <dd>-¥{fee.toFixed(2)}</dd>
        <dt>实际到账</dt>
        <dd>¥{paid.toFixed(2)}</dd>
      </dl>
      <p className="hint">提交后进入审核，请确保支付宝账户信息正确</p>
    </Modal>
  );
}
