/*
 * Shows the pictures of a new topic, each with a button to remove it, and takes new ones from a
 * drop or a hidden file input. Both ways end in addImages with an array of files. The list belongs
 * to the caller; the only state here is whether files are held over the zone.
 */
import { type DragEvent, useRef, useState } from 'react';
import { CloseIcon } from '../../../ui/icons';
import { MAX_IMAGES, type usePictures } from './usePictures';

/** While the topic is being sent, the form is disabled. */
const takesFiles = ({ dataTransfer, currentTarget }: DragEvent) =>
  dataTransfer.types.includes('Files') && !currentTarget.matches(':disabled *');

/**
 * The address lookup is left out, as only the sending of the topic needs it.
 */
type PictureZoneProps = Omit<ReturnType<typeof usePictures>, 'addressesFor'>;

/** The pictures of a new topic. The user chooses files or drops them here. */
export function PictureZone({ pictures, addImages, removeImage }: PictureZoneProps) {
  const [isOver, setIsOver] = useState(false);
  const chooser = useRef<HTMLInputElement>(null);
  return (
    <div
      className="post-pictures"
      data-over={isOver || undefined}
      onDragOver={(event) => {
        if (!takesFiles(event)) return;
        // Without this, the browser wouldn't allow a drop here.
        event.preventDefault();
        event.dataTransfer.dropEffect = 'copy';
        setIsOver(true);
      }}
      onDragLeave={({ currentTarget, relatedTarget }) => {
        // The event also fires when the pointer moves onto a child, such as a picture. The element
        // entered then lies inside the zone, so the highlight stays.
        if (!currentTarget.contains(relatedTarget as Node | null)) setIsOver(false);
      }}
      onDrop={(event) => {
        if (!takesFiles(event)) return;
        // Keeps the browser from opening the dropped file itself.
        event.preventDefault();
        setIsOver(false);
        void addImages([...event.dataTransfer.files]);
      }}
    >
      {pictures.map(({ id, preview, url }) => (
        <figure key={id}>
          {preview && <img src={preview} alt="" />}
          {!url && <figcaption>上传中…</figcaption>}
          <button
            type="button"
            title="移除这张图"
            aria-label="移除这张图"
            onClick={() => removeImage(id)}
          >
            <CloseIcon />
          </button>
        </figure>
      ))}
      {pictures.length < MAX_IMAGES && (
        <button
          type="button"
          className="post-add"
          title="选择图片（也可直接把图片拖进来）"
          onClick={() => chooser.current?.click()}
        >
          <span aria-hidden="true">＋</span>
          添加图片
        </button>
      )}
      <input
        ref={chooser}
        type="file"
        accept="image/jpeg,image/png,image/webp"
        multiple
        hidden
        onChange={({ target }) => {
          // Copied into an array first, so that clearing the input below can't take the files away
          // from addImages while it works.
          void addImages([...(target.files ?? [])]);
          // Otherwise the same file couldn't be chosen again.
          target.value = '';
        }}
      />
    </div>
  );
}
