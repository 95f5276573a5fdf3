import { useModalDialog } from '../../ui/useModalDialog';
import { useOwnClicks } from '../../ui/useOwnClicks';
import type { Picture } from './Chapter';

/** A picture as large as the window allows; a click anywhere or Escape closes it. */
export function Zoom({ picture, onClose }: { picture: Picture; onClose: () => void }) {
  const dialog = useModalDialog();
  const ownClicks = useOwnClicks();
  return (
    <dialog
      {...ownClicks}
      ref={dialog}
      className="br-zoom"
      title="点击关闭"
      aria-label={picture.caption || '图片'}
      onClick={onClose}
      onCancel={(event) => {
        event.preventDefault();
        onClose();
      }}
    >
      <img src={picture.src} alt={picture.caption} draggable={false} />
      {picture.caption && <p>{picture.caption}</p>}
    </dialog>
  );
}
