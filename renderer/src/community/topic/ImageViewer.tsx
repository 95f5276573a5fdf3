/*
 * Shows one picture of a list in a modal dialog and lets the user step through the list by button
 * or arrow key. It holds no position of its own: `step` works out the next index and hands it to
 * `onMove`, and the parent passes it back as `index`. Closing is likewise left to the parent.
 */
import type { MouseEvent } from 'react';
import { ChevronLeft, ChevronRight, CloseIcon } from '../../ui/icons';
import { useModalDialog } from '../../ui/useModalDialog';
import { useOwnClicks } from '../../ui/useOwnClicks';
import './imageViewer.css';

interface ImageViewerProps {
  images: readonly string[];
  index: number;
  onMove: (index: number) => void;
  onClose: () => void;
}

/** Shows one picture over the whole window. The first one follows the last. */
export function ImageViewer({ images, index, onMove, onClose }: ImageViewerProps) {
  const dialog = useModalDialog();
  const ownClicks = useOwnClicks();
  // Also true for an empty list, which keeps `step` from dividing by a length of 0.
  const isOne = images.length < 2;
  const step = (count: number) => {
    // The length is added because `%` keeps the sign in JavaScript. Of 3 pictures, going back from
    // 0 gives (0 - 1 + 3) % 3 = 2, and going on from 2 gives 6 % 3 = 0.
    if (!isOne) onMove((index + count + images.length) % images.length);
  };
  const closeBeside = ({ target }: MouseEvent) => {
    // `closest` also covers an icon inside a button, so a click on an arrow doesn't close the
    // viewer.
    if (!(target as Element).closest('img, button')) onClose();
  };
  return (
    <dialog
      {...ownClicks}
      ref={dialog}
      className="viewer"
      aria-label="图片"
      onClick={closeBeside}
      onKeyDown={({ key }) => {
        if (key === 'ArrowLeft') step(-1);
        else if (key === 'ArrowRight') step(1);
      }}
      onCancel={(event) => {
        // Keeps the browser from closing the dialog by itself on Esc, so that the parent's state
        // decides whether it is open.
        event.preventDefault();
        onClose();
      }}
    >
      <img src={images[index]} alt="" draggable={false} />
      <button
        type="button"
        className="viewer-close"
        title="关闭（Esc）"
        aria-label="关闭"
        onClick={onClose}
      >
        <CloseIcon />
      </button>
      {!isOne && (
        <>
          <button
            type="button"
            className="viewer-step"
            title="上一张（←）"
            aria-label="上一张"
            onClick={() => step(-1)}
          >
            <ChevronLeft />
          </button>
          <button
            type="button"
            className="viewer-step viewer-next"
            title="下一张（→）"
            aria-label="下一张"
            onClick={() => step(1)}
          >
            <ChevronRight />
          </button>
          <span className="viewer-place">
            {index + 1} / {images.length}
          </span>
        </>
      )}
    </dialog>
  );
}
