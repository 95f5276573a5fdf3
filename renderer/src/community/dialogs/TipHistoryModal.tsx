import type { TipRecord } from '@vondrel/bridge';
import { useEffect, useState } from 'react';
import { Avatar } from '../../ui/Avatar';
import { Modal } from '../../ui/Modal';
import { coinsText } from '../model/texts';
import { Ago } from '../Ago';
import './dialogs.css';

interface TipHistoryModalProps {
  source: 'asker' | 'response';
  responseId?: number | string;
  consultNo: string;
  onClose: () => void;
}

/** Who has given coins for a question or a response. */
export function TipHistoryModal({ source, responseId, consultNo, onClose }: TipHistoryModalProps) {
  const [tips, setTips] = useState<readonly TipRecord[] | null>(null);
  useEffect(() => {
    let isCurrent = true;
    const list =
      source === 'response' && responseId
        ? desk.community.tipsByResponse(responseId)
        : desk.community.tipsByConsult(consultNo);
    void list
      .catch(() => null)
      .then((found) => {
        if (isCurrent) setTips(found ?? []);
      });
    return () => {
      isCurrent = false;
    };
  }, [source, responseId, consultNo]);

  const total = (tips ?? []).reduce((sum, { amount = 0 }) => sum + amount, 0);
  return (
    <Modal
      title={source === 'asker' ? '发起人收到的打赏' : '这条回应收到的打赏'}
      width={420}
      onClose={onClose}
      footer={
        <button type="button" className="btn btn-primary" onClick={onClose}>
          知道了
        </button>
      }
    >
      {tips && (
        <p className="hint">
          共 {coinsText(total)} · {tips.length} 次
        </p>
      )}
      {!tips && <p className="tip-none">加载中…</p>}
      {tips?.length === 0 && <p className="tip-none">还没有人打赏，来做第一个吧</p>}
      <ul className="tip-rows">
        {tips?.map(({ tipId, amount, fromNickname, fromAvatarUrl, createTime }) => (
          <li key={tipId}>
            <Avatar name={fromNickname || '?'} url={fromAvatarUrl} />
            <b translate={fromNickname ? 'no' : undefined}>{fromNickname || '匿名爱好者'}</b>
            <time className="hint">
              <Ago time={createTime} />
            </time>
            <span>+{coinsText(amount)}</span>
          </li>
        ))}
      </ul>
    </Modal>
  );
}
