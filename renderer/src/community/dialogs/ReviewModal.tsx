/*
 * Shows a stored review read-only: the recognition as a badge, the score for each criterion, the
 * tags and the comment. Everything comes from the response passed in, so nothing is loaded here.
 * The criteria and their order come from DIMS, the same list the review form uses.
 */
import type { ConsultResponse } from '@vondrel/bridge';
import { Modal } from '../../ui/Modal';
import { DIMS } from '../model/options';
import { partsOf } from '../model/texts';
import { StatusBadge } from '../StatusBadge';
import './dialogs.css';

interface ReviewModalProps {
  item: ConsultResponse;
  onClose: () => void;
}

/**
 * Badge styles by recognition. A response without a recognition gets the neutral empty style
 * instead.
 */
const STYLES = { APPROVED: 'approved', PARTIAL: 'partial', NOT_APPROVED: 'rejected' } as const;

/** What the asker wrote about a response. */
export function ReviewModal({ item, onClose }: ReviewModalProps) {
  const { review, recognition, recognitionDesc, nickname } = item;
  // A response without a review renders nothing, so the code below can rely on the review being
  // there.
  if (!review) return null;
  // Missing or empty tags give an empty list, which is shown as "（无）".
  const tags = partsOf(review.tags);
  return (
    <Modal
      title="查看评价"
      width={440}
      onClose={onClose}
      footer={
        <button type="button" className="btn" onClick={onClose}>
          收起
        </button>
      }
    >
      <div className="review">
        <p>
          回应者：<b translate={nickname ? 'no' : undefined}>{nickname || '研习者'}</b>
        </p>
        <h3>回应认可度</h3>
        <p>
          <StatusBadge
            text={recognitionDesc || '已确认'}
            style={recognition ? STYLES[recognition] : ''}
          />
        </p>
        <h3>分项评分</h3>
        <ul className="review-scores">
          {DIMS.map(({ key, label }) => {
            // A criterion missing from the review appears as 0/5 with no star lit.
            const score = review[key] ?? 0;
            return (
              <li key={key}>
                <span>{label}</span>
                <span className="stars" aria-hidden="true">
                  {[1, 2, 3, 4, 5].map((star) => (
                    <span key={star} data-lit={star <= score || undefined}>
                      ★
                    </span>
                  ))}
                </span>
                <span>{score}/5</span>
              </li>
            );
          })}
        </ul>
        <h3>评价标签</h3>
        <p className="review-tags">
          {tags.length === 0 && '（无）'}
          {tags.map((tag) => (
            <span key={tag} className="badge">
              {tag}
            </span>
          ))}
        </p>
        <h3>文字评价</h3>
        <p className="review-comment selectable">{review.comment || '（无）'}</p>
      </div>
    </Modal>
  );
}
