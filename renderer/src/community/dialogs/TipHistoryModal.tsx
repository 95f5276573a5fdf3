/*
 * Lists the tips given to a topic's asker or to one response, with their total on top. The source
 * decides both the title and which request is made. The result passes through WhenLoaded, which
 * hands the rows to a separate component that adds them up and draws them.
 */
import type { TipRecord } from '@vondrel/bridge';
import { useOnline } from '../../app';
import { Avatar } from '../../ui/Avatar';
import { Modal } from '../../ui/Modal';
import { WhenLoaded } from '../../ui/WhenLoaded';
import { coinsText } from '../model/texts';
import { Ago } from '../Ago';
import './dialogs.css';

interface TipHistoryModalProps {
  source: 'asker' | 'response';
  /**
   * Read only when source is "response". For the asker, the tips are fetched by consultNo.
   */
  responseId?: number | string;
  consultNo: string;
  onClose: () => void;
}

/** Who has given coins for a question or a response. */
export function TipHistoryModal({ source, responseId, consultNo, onClose }: TipHistoryModalProps) {
  // The array lists every prop the request depends on, so a prop newly used in the loader belongs
  // there too.
  const tips = useOnline(
    () =>
      source === 'response' && responseId
        ? desk.community.tipsByResponse(responseId)
        : desk.community.tipsByConsult(consultNo),
    [source, responseId, consultNo],
  );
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
      <WhenLoaded from={tips}>{(rows) => <Tips rows={rows} />}</WhenLoaded>
    </Modal>
  );
}

function Tips({ rows }: { rows: readonly TipRecord[] }) {
  // A tip without an amount counts as 0 instead of turning the sum into NaN: 10, a missing amount
  // and 50 give 60 coins from 3 tips.
  const total = rows.reduce((sum, { amount = 0 }) => sum + amount, 0);
  return (
    <>
      <p className="hint">
        共 {coinsText(total)} · {rows.length} 次
      </p>
      {rows.length === 0 && <p className="tip-none">还没有人打赏，来做第一个吧</p>}
      <ul className="tip-rows">
        {rows.map(({ tipId, amount, fromNickname, fromAvatarUrl, createTime }) => (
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
    </>
  );
}
