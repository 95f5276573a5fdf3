import { errMsg, type LocalUser } from '@vondrel/bridge';
import { useEffect, useRef, useState } from 'react';
import { useReadApp } from '../../../app';
import { useDialogDraft } from '../../../lib/useDialogDraft';
import { useDialog } from '../../../ui/DialogProvider';
import { isPicture, readPicture, smallPicture } from './readPicture';

export const MAX_IMAGES = 3;

export interface Picture {
  id: string;
  /** A small copy, as a data address; empty until it is made. */
  preview: string;
  /** The picture's address at the service; empty until it is uploaded. */
  url: string;
  /** The account that uploaded it. The service shows it only in topics of this account. */
  uid: string;
}

const newId = () => `${Date.now()}-${Math.random().toString(36).slice(2, 8).padEnd(6, '0')}`;

/**
 * The pictures of a new topic. Each is uploaded as soon as it is chosen. From then on it is kept
 * together with the draft of the topic, which has this key.
 */
export function usePictures(draftKey: string) {
  const { alert } = useDialog();
  const readApp = useReadApp();
  const [{ uploaded }, keep] = useDialogDraft(`${draftKey} pictures`, () => ({
    uploaded: [] as readonly Picture[],
  }));
  const [shown, setShown] = useState(uploaded);
  const current = useRef(shown);
  const isOpen = useRef(true);
  const set = (next: readonly Picture[]) => {
    current.current = next;
    setShown(next);
    keep({ uploaded: next.filter(({ url }) => url) });
  };
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);

  const change = (id: string, part: Partial<Picture>) =>
    set(current.current.map((one) => (one.id === id ? { ...one, ...part } : one)));
  const removeImage = (id: string) => set(current.current.filter((one) => one.id !== id));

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
    const uid = readApp().user?.uid ?? '';
    set([...current.current, { id, preview: '', url: '', uid }]);
    try {
      change(id, { preview: await smallPicture(file) });
      const { name, bytes } = await readPicture(file);
      change(id, { url: await desk.as(uid).community.uploadImage(name, bytes) });
    } catch (failure) {
      removeImage(id);
      if (isOpen.current) void alert(`图片上传失败：${errMsg(failure)}`, '图片');
    }
  }

  /** Removes the pictures of another account, and tells the user to add them again. */
  function addressesFor({ uid }: Pick<LocalUser, 'uid'>): string[] {
    const own = current.current.filter((one) => one.uid === uid);
    if (own.length < current.current.length) {
      set(own);
      throw new Error('图片属于原来的账号，已移除。请重新添加图片，再按「发布」');
    }
    return own.map(({ url }) => url);
  }

  return { pictures: shown, addImages, removeImage, addressesFor };
}
