/*
 * Shows the bounty and the number of replies of a topic, and offers the actions that suit the
 * reader's role and the topic's status. Every action is passed on to the parent, which also
 * supplies the tip panel that takes the place of the buttons.
 */
import type { ConsultDetail } from '@vondrel/bridge';
import type { ReactNode } from 'react';
import { canWithdrawTopic, isOpenStatus } from '../model/status';

interface SideCardProps {
  detail: ConsultDetail;
  /** Undefined if it couldn't be read. */
  askerTipTotal?: number;
  isSignedIn: boolean;
  /** Replaces the buttons while it is open. */
  tipPanel: ReactNode;
  /**
   * Its button stays visible while the tip panel is open, unlike the three below.
   */
  onTips: () => void;
  onTipAsker: () => void;
  /**
   * Ends the topic; it doesn't close this card.
   */
  onClose: () => void;
  onWithdraw: () => void;
}

/** The figures of a topic and what can be done with it as a whole. */
export function SideCard(props: SideCardProps) {
  const { detail, askerTipTotal, isSignedIn, tipPanel } = props;
  // Without `isAsker` the reader is treated as a visitor, who may tip the asker but not end the
  // topic.
  const { consultation, isAsker = false, canViewResponses } = detail;
  const { status, consultFee = 0, responseCount = 0 } = consultation;
  // Only an explicit false locks the topic; a missing value leaves the tips and the tip button
  // available.
  const isLocked = canViewResponses === false;
  return (
    <aside className="card topic-side" aria-label="话题信息">
      <dl className="topic-figures">
        <div>
          <dt>悬赏金额</dt>
          <dd>
            {consultFee} <small>Vond币</small>
          </dd>
        </div>
        <div>
          <dt>回复数</dt>
          <dd>{responseCount}</dd>
        </div>
      </dl>
      {!isLocked && (
        <button type="button" className="topic-tips" onClick={props.onTips}>
          <span>
            {isAsker ? '你' : '发起人'}
            {askerTipTotal === undefined ? '收到的打赏' : `共收到${askerTipTotal}打赏`}
          </span>
          <span className="hint">点击查看 ›</span>
        </button>
      )}
      {tipPanel || (
        <div className="topic-buttons">
          {!isLocked && !isAsker && (
            <button type="button" className="btn" onClick={props.onTipAsker}>
              打赏发起人
            </button>
          )}
          {isSignedIn && isAsker && isOpenStatus(status) && (
            <button type="button" className="btn" onClick={props.onClose}>
              结束话题
            </button>
          )}
          {canWithdrawTopic(status, isAsker) && (
            <button type="button" className="btn btn-danger" onClick={props.onWithdraw}>
              撤回话题
            </button>
          )}
        </div>
      )}
    </aside>
  );
}
