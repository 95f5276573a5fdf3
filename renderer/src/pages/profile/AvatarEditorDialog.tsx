import { errMsg, type LocalUser } from '@vondrel/bridge';
import { useState } from 'react';
import { EditorFrame } from './EditorFrame';

interface AvatarEditorDialogProps {
  /** The address of the picture; empty without one. */
  currentAvatar: string;
  onClose: () => void;
  onSuccess: (user: LocalUser) => void;
}

export function AvatarEditorDialog({ currentAvatar, ...ends }: AvatarEditorDialogProps) {
  const [path, setPath] = useState('');
  const [shown, setShown] = useState(currentAvatar);
  const [error, setError] = useState('');

  async function choose() {
    try {
      const choice = await desk.auth.chooseAvatar();
      if (choice.canceled) return;
      setError(choice.error ?? '');
      if (choice.error !== undefined) return;
      setPath(choice.path);
      setShown(choice.preview);
    } catch (failure) {
      setError(errMsg(failure));
    }
  }

  return (
    <EditorFrame
      title="更换头像"
      busyLabel="上传中…"
      disabled={!path}
      error={error}
      onError={setError}
      save={(own) => own.auth.uploadAvatar(path)}
      {...ends}
    >
      <button
        type="button"
        className="avatar-choice"
        title="点击选择图片"
        onClick={() => void choose()}
      >
        {shown ? <img src={shown} alt="" onError={() => setShown('')} /> : '点击选择图片'}
      </button>
      <p className="hint avatar-hint">支持 jpg / png / webp，≤2MB，上传后自动压缩至 512px</p>
    </EditorFrame>
  );
}
