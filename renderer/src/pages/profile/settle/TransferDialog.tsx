import { errMsg, type TransferResult } from '@vondrel/bridge';
import { useState } from 'react';
import { useSending } from '../../../community/useSending';
import { DialogButtons } from '../../../ui/DialogButtons';
import { useDialog } from '../../../ui/DialogProvider';
import { Entries } from '../../../ui/Entries';
import { Modal } from '../../../ui/Modal';
import { formatNum } from '../format';
import { AmountRow } from './AmountRow';
import type { Figures } from './figures';
import { openTransferOf, transfer, type Transferred } from './transfer';

interface TransferDialogProps {
  figures: Figures;
  uid: string;
  onClose: () => void;
  onMoved: () => void;
  onFailed: () => void;
}

const TITLE = '收益转入余额';

/** Turns earnings into coins that the user can spend. */
export function TransferDialog(props: TransferDialogProps) {
  const { figures, uid, onClose, onMoved, onFailed } = props;
  const { transferMax } = figures;
  const { alert } = useDialog();
  const send = useSending();
  const [open, setOpen] = useState(() => openTransferOf(uid));
  const [entered, setEntered] = useState(open?.amount ?? transferMax);
  // After a refusal there may be less than before.
  const amount = open ? entered : Math.min(entered, transferMax);
  const most = Math.max(transferMax, open?.amount ?? 0);
  const isRepeat = amount === open?.amount;
  const [busy, setBusy] = useState(false);
  const earlier = open && `上一次的转入（${formatNum(open.amount)} Vond币）`;

  function tell({ transfer: done, result }: Transferred) {
    const isEarlier = done.requestNo === open?.requestNo;
    if (isEarlier && !result && !open.before) {
      // The earnings could not be read before the earlier transfer, so the entry may be older.
      const doubt = `${earlier}可能已经完成：「收益明细」里有同样数量的一笔。这次没有再转；如果那一笔是更早的，请再转一次。`;
      return void alert(doubt, TITLE);
    }
    const told = [isEarlier && `${earlier}已经完成，这次没有再转。`, result && reportOf(result)];
    void alert(told.filter(Boolean).join('\n\n'), '转入成功');
  }

  async function handleTransfer() {
    setBusy(true);
    setEntered(amount);
    try {
      const isSent = await send(`转入 ${formatNum(amount)} Vond币`, async () => {
        const transferred = await transfer(uid, amount);
        onMoved();
        tell(transferred);
      });
      if (!isSent) setBusy(false);
    } catch (failure) {
      const stillOpen = openTransferOf(uid);
      const reason = errMsg(failure);
      if (earlier && !isRepeat && stillOpen?.requestNo === open?.requestNo) {
        const way = `要办完那一次，请填原来的 ${formatNum(open.amount)}，不会重复转入`;
        void alert(`没有查清${earlier}是否完成，所以这次没有转：${reason}\n\n${way}`, TITLE);
      } else {
        const isOver = earlier && isRepeat && !stillOpen;
        void alert(
          isOver ? `${earlier}没有成功：${reason}\n\n这次的还没有转` : reason,
          stillOpen ? TITLE : '转入失败',
        );
      }
      setOpen(stillOpen);
      setBusy(false);
      onFailed();
    }
  }

  const footer = (
    <DialogButtons
      ok={busy ? '提交中…' : '确认转入'}
      onOk={handleTransfer}
      okDisabled={busy || (!isRepeat && (amount <= 0 || amount > transferMax))}
      onCancel={onClose}
      cancelDisabled={busy}
    />
  );
  return (
    <Modal title={TITLE} width={420} isBusy={busy} onClose={onClose} footer={footer}>
      <Entries isSending={busy}>
        <AmountRow
          placeholder="输入转入Vond币数量"
          amount={amount}
          onChange={(value) => setEntered(Math.min(Math.floor(value), most))}
          onAll={() => setEntered(transferMax)}
        />
      </Entries>
      <p className="hint settle-tip">
        可转入 {formatNum(transferMax)} Vond币（话题收益 +
        打赏收益）。按提现同口径扣除个税与服务费，实际到账以服务端返回为准；转入后可在应用内使用，例如发布付费话题，
        <b>不可转回收益</b>。
      </p>
      {earlier && (
        <p className="hint settle-tip" role="status">
          {earlier}
          没有收到答复。数量不变时，「确认转入」只会办完那一次，不会重复；换一个数量，会先查清那一次。
        </p>
      )}
    </Modal>
  );
}

function reportOf(result: TransferResult): string {
  const figure = (value: number | undefined) => (value === undefined ? '--' : formatNum(value));
  const coins = (value: number | undefined) => `${figure(value)} Vond币`;
  return [
    `转入余额：${coins(result.transferredAmount)}`,
    `扣除个税：${coins(result.taxAmount)}`,
    `扣除服务费：${coins(result.serviceFeeAmount)}`,
    `转后Vond币余额：${coins(result.balance)}`,
    `剩余收益：话题 ${figure(result.settleBalance)} / 打赏 ${coins(result.tipBalance)}`,
    '',
    '按提现同口径扣除个税与服务费，实际到账以服务端返回为准',
  ].join('\n');
}
