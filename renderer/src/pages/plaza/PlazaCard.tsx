/*
 * Draws one topic of the square as a single large button: field, state and price on top, then
 * title, asker, description and counts. It only formats the item it gets, replacing missing names
 * and counts, and reports a click to the parent.
 */
import type { Consultation } from '@vondrel/bridge';
import { CONSULT_STATUS } from '../../community/model/status';
import { coinsText } from '../../community/model/texts';
import { Ago } from '../../community/Ago';
import { FieldTag, StatusBadge } from '../../community/StatusBadge';
import { Avatar } from '../../ui/Avatar';

/**
 * Keyed by the status codes of the service. Expired and answered topics have no style of their
 * own.
 */
const STATES = {
  [CONSULT_STATUS.COMPLETED]: { text: '已完成', style: 'done' },
  [CONSULT_STATUS.EXPIRED]: { text: '已过期' },
  [CONSULT_STATUS.RESPONDED]: { text: '已回应' },
  [CONSULT_STATUS.WAITING]: { text: '等待中', style: 'waiting' },
} as const;

interface PlazaCardProps {
  item: Consultation;
  onClick: () => void;
}

/** A topic in the grid. */
export function PlazaCard({ item, onClick }: PlazaCardProps) {
  // These defaults replace undefined only, so a null count would pass through them.
  const { askerNickname, viewCount = 0, responseCount = 0 } = item;
  const { askerFeedbackCount = 0 } = item;
  // The cast merely satisfies the compiler. A status that isn't in STATES gives undefined here,
  // and the badge is then left out.
  const state = STATES[item.status as keyof typeof STATES];
  // A button may contain only inline content, so the lines of the card are spans, and the CSS has
  // to lay them out. Nicknames are marked translate="no" to keep page translation from altering
  // them.
  return (
    <button type="button" className="card plaza-card" onClick={onClick}>
      <span className="plaza-line">
        <FieldTag code={item.studyField} text={item.studyFieldDesc} />
        {state && <StatusBadge {...state} />}
        {item.visibility === 'PRIVATE' && <span className="badge">私密</span>}
        {item.consultMode === 'PAID_CONSULT' && (
          <span className="plaza-fee">{coinsText(item.consultFee)}</span>
        )}
        {item.consultMode === 'FREE_DISCUSSION' && <span className="plaza-fee">免费讨论</span>}
      </span>
      <b className="plaza-title" title={item.title}>
        {item.title}
      </b>
      <span className="plaza-line">
        <Avatar name={askerNickname || 'Vond'} url={item.askerAvatarUrl} />
        <span className="plaza-name" translate="no" title={askerNickname || '匿名'}>
          {askerNickname || '匿名'}
        </span>
        <span className="hint">
          {item.consultType === 'DIRECT' ? '指定' : '公开邀请'}
          {item.consultType === 'DIRECT' && item.targetNickname && (
            <span translate="no">@{item.targetNickname}</span>
          )}
        </span>
      </span>
      <span className="plaza-text">{item.description}</span>
      <span className="hint plaza-line plaza-meta">
        <span>
          <Ago time={item.publishTime || item.createTime} />
        </span>
        <span>{viewCount} 浏览</span>
        <span>{responseCount} 回复</span>
        {askerFeedbackCount > 0 && <span>{askerFeedbackCount} 反馈</span>}
      </span>
    </button>
  );
}
