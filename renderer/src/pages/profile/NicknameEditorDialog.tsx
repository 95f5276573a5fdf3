import type { Desk, LocalUser } from '@vondrel/bridge';
import { useState } from 'react';
import { EditorFrame } from './EditorFrame';

const LONGEST = 20;

interface NicknameEditorDialogProps {
  currentName: string;
  onClose: () => void;
  onSuccess: (user: LocalUser) => void;
}

export function NicknameEditorDialog({ currentName, ...ends }: NicknameEditorDialogProps) {
  const [name, setName] = useState(currentName);
  const [error, setError] = useState('');
  const save = (own: Desk) => {
    const nickname = name.trim();
    if (nickname && nickname.length <= LONGEST) return own.auth.updateNickname(nickname);
    setError(nickname ? '昵称最多 20 个字符' : '昵称不能为空');
    return undefined;
  };
  return (
    <EditorFrame
      title="修改昵称"
      busyLabel="保存中…"
      // The name may have been changed on another computer, and this would change it back.
      disabled={name.trim() === currentName}
      error={error}
      onError={setError}
      save={save}
      {...ends}
    >
      <input
        className="field"
        aria-label="昵称"
        aria-invalid={error !== ''}
        placeholder="请输入新昵称（1-20 个字符）"
        maxLength={LONGEST}
        value={name}
        onChange={(event) => setName(event.target.value)}
      />
    </EditorFrame>
  );
}
