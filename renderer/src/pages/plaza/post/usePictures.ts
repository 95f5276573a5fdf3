import { errMsg } from '@vondrel/bridge';
import { useEffect, useRef, useState } from 'react';
import { useDialog } from '../../../ui/DialogProvider';
import { isPicture, readPicture } from './webpToJpeg';

export const MAX_IMAGES = 3;

export interface Picture {
  id: string;
  /** The address of the local file. */
  preview: string;
  /** The picture's address at the service; empty until it is uploaded. */
  url: string;
  uploading: boolean;
}

const newId = () => `${Date.now()}-${Math.random().toString(36).slice(2, 8).padEnd(6, '0')}`;

/** The pictures of a new topic. Each is uploaded as soon as it is chosen. */
export function usePictures() {
  const { alert } = useDialog();
  const [shown, setShown] = useState<readonly Picture[]>([]);
  const current = useRef(shown);
  const isOpen = useRef(true);
  const set = (next: readonly Picture[]) => {
    current.current = next;
    setShown(next);
  };
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
      for (const { preview } of current.current) URL.revokeObjectURL(preview);
    };
  }, []);

  function removeImage(id: string): void {
    const gone = current.current.find((picture) => picture.id === id);
    if (gone) URL.revokeObjectURL(gone.preview);
    set(current.current.filter((picture) => picture.id !== id));
  }

  async function addImages(files: readonly File[]): Promise<void> {
    const room = MAX_IMAGES - current.current.length;
    if (files.length === 0) return;
    if (room <= 0) return alert(`最多 ${MAX_IMAGES} 张图片`, '图片');
    if (files.length > room) {
      void alert(`最多 ${MAX_IMAGES} 张图片，已只取前 ${room} 张`, '图片');
    }
    for (const file of files.slice(0, room)) {
      if (!isOpen.current) return;
      if (!isPicture(file)) {
        void alert(`「${file.name}」不是 jpg / png / webp 图片，已跳过`, '图片');
        continue;
      }
      // The user may have added other pictures meanwhile.
      if (current.current.length >= MAX_IMAGES) return alert(`最多 ${MAX_IMAGES} 张图片`, '图片');
      await upload(file);
    }
  }

  async function upload(file: File): Promise<void> {
    const id = newId();
    const picture = { id, preview: URL.createObjectURL(file), url: '', uploading: true };
    set([...current.current, picture]);
    try {
      const { name, bytes } = await readPicture(file);
      const url = await desk.community.uploadImage(name, bytes);
      set(current.current.map((one) => (one.id === id ? { ...one, url, uploading: false } : one)));
    } catch (failure) {
      removeImage(id);
      if (isOpen.current) void alert(`图片上传失败：${errMsg(failure)}`, '图片');
    }
  }

  return { pictures: shown, addImages, removeImage };
}
