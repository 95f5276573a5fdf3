import { errMsg, type TransferResult } from '@vondrel/bridge';
import { useState } from 'react';
import { isUnanswered } from '../../../lib/serviceFailures';
import { DialogButtons } from '../../../ui/DialogButtons';
import { useDialog } from '../../../ui/DialogProvider';
import { Modal } from '../../../ui/Modal';
import { formatNum } from '../format';
import { AmountRow } from './AmountRow';
import type { Figures } from './figures';
import { transferAnswered, transferNoFor } from './transferNo';

interface TransferDialogProps {
  figures: Figures;
  uid: string;
  onClose: () => void;
  onMoved: () => void;
}

/** Moves earnings into the coins that can be spent. */
export function TransferDialog({ figures, uid, onClose, onMoved }: TransferDialogProps) {
  const { transferMax } = figures;
  const { alert } = useDialog();
  const [amount, setAmount] = useState(transferMax);
  const [busy, setBusy] = useState(false);

  async function handleTransfer() {
    setBusy(true);
    try {
      const requestNo = transferNoFor(`${uid} ${amount}`);
      const result = await desk.pay.transferSettleToBalance(amount, requestNo);
      transferAnswered();
      onMoved();
      void alert(reportOf(result), '转入成功');
    } catch (failure) {
      if (!isUnanswered(failure)) transferAnswered();
      void alert(errMsg(failure), '转入失败');
      setBusy(false);
    }
  }

  const footer = (
    <DialogButtons
      ok={busy ? '提交中…' : '确认转入'}
      onOk={handleTransfer}
      okDisabled={busy || amount <= 0 || amount > transferMax}
      onCancel={onClose}
      cancelDisabled={busy}
    />
  );
  return (
    <Modal title="收益转入余额" width={420} onClose={() => !busy && onClose()} footer={footer}>
      <AmountRow
        placeholder="输入转入Vond币数量"
        amount={amount}
        onChange={(value) => setAmount(Math.min(Math.floor(value), transferMax))}
        onAll={() => setAmount(transferMax)}
      />
      <p className="hint settle-tip">
        可转入 {formatNum(transferMax)} Vond币（话题收益 +
        打赏收益）。按提现同口径扣除个税与服务费，实际到账以服务端返回为准；转入后可在应用内使用，例如发布付费话题，
        <b>不可转回收益</b>。
      </p>
    </Modal>
  );
}

function reportOf(result: TransferResult): string {
  const coins = (value = 0) => `${formatNum(value)} Vond币`;
  const { settleBalance = 0, tipBalance } = result;
  return [
    `转入余额：${coins(result.transferredAmount)}`,
    `扣除个税：${coins(result.taxAmount)}`,
    `扣除服务费：${coins(result.serviceFeeAmount)}`,
    `转后Vond币余额：${coins(result.balance)}`,
    `剩余收益：话题 ${formatNum(settleBalance)} / 打赏 ${coins(tipBalance)}`,
    '',
    '按提现同口径扣除个税与服务费，实际到账以服务端返回为准',
  ].join('\n');
}
