/*
 * Renders the head of a topic from data that the parent has already read: its marks, title, text
 * and pictures. It keeps no state and sends nothing; a click on a picture or on the report button
 * goes to the parent's callbacks. Parts without data are left out or replaced by a short notice.
 */
import type { ConsultDetail } from '@vondrel/bridge';
import { consultStatusClass } from '../model/status';
import { coinsText } from '../model/texts';
import { Ago } from '../Ago';
import { FieldTag, StatusBadge } from '../StatusBadge';

interface QuestionProps {
  detail: ConsultDetail;
  images: readonly string[];
  /**
   * Gets the position in `images`, counted from 0, although the button's label counts from 1.
   */
  onPicture: (index: number) => void;
  /** Undefined if the user can't report the topic. */
  onReport: (() => void) | undefined;
}

/** The question with its author and status. */
export function Question({ detail, images, onPicture, onReport }: QuestionProps) {
  // The nickname may be empty, in which case the asker is shown as anonymous.
  const { consultation, askerNickname } = detail;
  // The badge needs `statusDesc` for its text, while `status` only picks its style. A
  // `consultMode` other than the two compared below shows neither a fee nor the free label.
  const { studyField, studyFieldDesc, status, statusDesc, consultMode } = consultation;
  // `createTime` is the fallback for a topic without a `publishTime`.
  const { title, description, publishTime, createTime } = consultation;
  return (
    <>
      <p className="topic-marks">
        <FieldTag code={studyField} text={studyFieldDesc} />
        {statusDesc && <StatusBadge text={statusDesc} style={consultStatusClass(status)} />}
        {consultMode === 'PAID_CONSULT' && (
          <span className="topic-fee">{coinsText(consultation.consultFee)}</span>
        )}
        {consultMode === 'FREE_DISCUSSION' && <span className="topic-fee">免费讨论</span>}
        {onReport && (
          <button type="button" className="link" title="举报该话题" onClick={onReport}>
            举报
          </button>
        )}
        <span className="hint topic-asker">
          <span translate="no">{askerNickname || '匿名'}</span> ·{' '}
          <Ago time={publishTime || createTime} />
        </span>
      </p>
      <h2 className="topic-title selectable">{title}</h2>
      {description ? (
        <p className="topic-text selectable">{description}</p>
      ) : (
        <p className="hint">（该话题暂无描述）</p>
      )}
      {images.length > 0 && (
        <div className="topic-pictures">
          {images.map((address, index) => (
            <button
              key={index}
              type="button"
              aria-label={`查看图片 ${index + 1}`}
              onClick={() => onPicture(index)}
            >
              <img src={address} alt="" />
            </button>
          ))}
        </div>
      )}
    </>
  );
}
