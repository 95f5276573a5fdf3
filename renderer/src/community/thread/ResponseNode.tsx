/*
 * Renders a response and, by calling itself, the replies below it. The depth decides the
 * indentation and which actions appear. The top level receives the handlers from its parent, and
 * only the delete handler is passed further down. Each article is built from a head, the text and
 * a row of actions, and a deleted response keeps only a placeholder, so its replies still have
 * their place.
 */
import type { ConsultResponse } from '@vondrel/bridge';
import { Avatar } from '../../ui/Avatar';
import { RESPONSE_DELETED_PLACEHOLDER } from '../model/texts';
import { Ago } from '../Ago';
import { StatusBadge } from '../StatusBadge';
import './thread.css';

type ResponseId = ConsultResponse['responseId'];

interface ResponseNodeProps {
  item: ConsultResponse;
  /** 0 for an answer to the topic, 1 or more for the replies below it. */
  depth: number;
  /**
   * Empty means that no response counts as the user's own.
   */
  myUserId: string;
  /** The user has liked it since opening the page. */
  upvoted?: boolean;
  /**
   * The buttons for replying, tipping and liking are shown on an approved answer even without a
   * handler, and a click then does nothing.
   */
  onReply?: () => void;
  onTip?: () => void;
  /**
   * Unlike the handlers above, a missing one hides its button.
   */
  onAccept?: () => void;
  onUpvote?: () => void;
  onViewTips?: () => void;
  /** Set if the asker accepted this answer and can still review it. */
  onReview?: () => void;
  onViewReview?: () => void;
  onDelete?: (responseId: ResponseId) => void;
  onReport?: (responseId: ResponseId) => void;
}

/** Deeper replies aren't indented further, or their text would have no room. */
const DEEPEST_INDENT = 3;
/**
 * In pixels per level: depth 2 gives 48, depth 3 gives 72, and depth 5 stays at 72.
 */
const INDENT = 24;

/** A response with its replies below it. */
export function ResponseNode(props: ResponseNodeProps) {
  const { item, depth, myUserId, onDelete } = props;
  const { children = [], deleted, content, tipTotal = 0 } = item;
  // Only a literal true counts, so a missing flag means the response is shown.
  const isDeleted = deleted === true;
  return (
    <>
      <article
        className={depth === 0 ? 'response' : 'response response-reply'}
        data-deleted={isDeleted || undefined}
        style={{ marginLeft: Math.min(depth, DEEPEST_INDENT) * INDENT }}
      >
        {!isDeleted && <Head item={item} />}
        <p className="response-text selectable">
          {isDeleted ? RESPONSE_DELETED_PLACEHOLDER : content}
        </p>
        {!isDeleted && depth === 0 && tipTotal > 0 && (
          <button type="button" className="link response-tips" onClick={props.onViewTips}>
            已收到打赏 {tipTotal} Vond币，点击查看
          </button>
        )}
        {!isDeleted && <Actions {...props} />}
      </article>
      {children.map((reply) => (
        <ResponseNode
          key={reply.responseId}
          item={reply}
          depth={depth + 1}
          myUserId={myUserId}
          onDelete={onDelete}
        />
      ))}
    </>
  );
}

function Head({ item }: Pick<ResponseNodeProps, 'item'>) {
  const { avatarUrl, levelName, isCompleted, recognition, recognitionDesc } = item;
  // Used only for completed responses. One without a recognition gets the approved style and, if
  // it has no description, the text "已采纳".
  const judged = { APPROVED: 'approved', PARTIAL: 'partial', NOT_APPROVED: 'rejected' } as const;
  return (
    <header className="response-head">
      <Avatar name={item.nickname || '研'} url={avatarUrl} />
      <b translate="no">{item.nickname || '匿名'}</b>
      {item.pendingAudit && <StatusBadge text="审核中" style="pending" />}
      {levelName && <span className="badge badge-brand">{levelName}</span>}
      {isCompleted === 1 && (
        <StatusBadge
          text={recognitionDesc || '已采纳'}
          style={recognition ? judged[recognition] : 'approved'}
        />
      )}
      <time className="hint">
        <Ago time={item.createTime} />
      </time>
    </header>
  );
}

/**
 * Replies, and answers that await approval, can only be deleted. Answers also show their review.
 */
function Actions(props: ResponseNodeProps) {
  const { item, depth, myUserId, upvoted, onAccept, onReview } = props;
  const { onViewReview, onDelete, onReport } = props;
  const { responseId, upvoteCount = 0 } = item;
  const isFirst = depth === 0;
  // An answer to the topic itself that isn't waiting for approval. Replying, tipping, liking,
  // accepting and reporting depend on it.
  const isStanding = isFirst && !item.pendingAudit;
  // The response's id may be a number, so it is converted first. The check for an empty text keeps
  // a missing login from matching anything.
  const isMine = myUserId !== '' && myUserId === String(item.userId);
  // Without any button to show, this avoids an empty footer. A reply by somebody else always ends
  // here.
  if (!isStanding && !(isFirst && onViewReview) && !(isMine && onDelete)) return null;
  return (
    <footer className="response-actions">
      {isStanding && (
        <>
          <Action onClick={() => props.onReply?.()}>回复</Action>
          <Action onClick={() => props.onTip?.()}>打赏</Action>
          <Action
            isPressed={upvoted}
            onClick={() => props.onUpvote?.()}
          >{`赞 ${upvoteCount}`}</Action>
          {onAccept && <Action onClick={onAccept}>采纳</Action>}
          {onReview && <Action onClick={onReview}>去评价</Action>}
        </>
      )}
      {isFirst && onViewReview && <Action onClick={onViewReview}>查看评价</Action>}
      {isMine && onDelete && <Action onClick={() => onDelete(responseId)}>删除</Action>}
      {isStanding && !isMine && onReport && (
        <Action onClick={() => onReport(responseId)}>举报</Action>
      )}
    </footer>
  );
}

interface ActionProps {
  /**
   * Left undefined for plain buttons, so aria-pressed is omitted and they aren't announced as
   * toggles.
   */
  isPressed?: boolean;
  onClick: () => void;
  /**
   * A single string, which is why the like button builds its label with a template: text next to
   * an expression in JSX would be two children.
   */
  children: string;
}

const Action = ({ isPressed, onClick, children }: ActionProps) => (
  <button type="button" className="link" aria-pressed={isPressed} onClick={onClick}>
    {children}
  </button>
);
