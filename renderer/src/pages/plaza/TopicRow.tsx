/*
 * Draws one line of the user's own list: a button with badge, role, title and facts on the left,
 * and the sum with optional extra content on the right. It only shows its props and reports a
 * click through onOpen.
 */
import type { ReactNode } from 'react';
import type { StatusStyle } from '../../community/model/status';
import { coinsText } from '../../community/model/texts';
import { Ago } from '../../community/Ago';
import { FieldTag, StatusBadge } from '../../community/StatusBadge';

interface TopicRowProps {
  badge: { text: string; style: StatusStyle };
  role: '我发布的' | '我回答的';
  title: string;
  field?: string;
  time: string;
  responseCount: number;
  feeLabel: '悬赏金额' | '话题额度';
  /**
   * Zero or less shows as 免费 in place of an amount, whichever label stands above it.
   */
  fee: number;
  onOpen: () => void;
  /** Shown at the right end, below the bounty. */
  children?: ReactNode;
}

/** One of the user's own topics or responses. */
export function TopicRow({ badge, title, field, fee, children, ...row }: TopicRowProps) {
  // The children stand outside the button, so a control passed there doesn't trigger onOpen as
  // well.
  return (
    <article className="mine-row">
      <button type="button" className="mine-what" onClick={row.onOpen}>
        <span className="plaza-line">
          <StatusBadge {...badge} />
          <span className="hint">{row.role}</span>
        </span>
        <b title={title}>{title}</b>
        <span className="hint plaza-line plaza-meta">
          {field && <FieldTag text={field} />}
          <span>
            <Ago time={row.time} />
          </span>
          <span>{row.responseCount} 回复</span>
        </span>
      </button>
      <div className="mine-sums">
        <span className="hint">{row.feeLabel}</span>
        <b>{fee > 0 ? coinsText(fee) : '免费'}</b>
        {children}
      </div>
    </article>
  );
}
