import type { LocalUser, ResearcherProfile } from '@vondrel/bridge';
import { useState } from 'react';
import { useActions } from '../../app';
import { copyExactly } from '../../lib/copyText';
import { Avatar } from '../../ui/Avatar';
import { useDialog } from '../../ui/DialogProvider';
import { PencilIcon } from '../../ui/icons';
import { useFlash } from '../../ui/useFlash';
import { AvatarEditorDialog } from './AvatarEditorDialog';
import { NicknameEditorDialog } from './NicknameEditorDialog';

interface HeroProps {
  user: LocalUser;
  profile: ResearcherProfile | null;
  /** Called after the service has stored a new name or picture. */
  onChanged: () => void;
}

/** The name and picture of the signed-in user, with buttons to change them or sign out. */
export function Hero({ user, profile, onChanged }: HeroProps) {
  const { uid, nickname } = user;
  const { updateUserInfo, logoutUser, setPage } = useActions();
  const { confirmHarmless } = useDialog();
  const [copied, flashCopied] = useFlash(1500);
  const [editor, setEditor] = useState<'avatar' | 'name' | null>(null);
  const avatarUrl = user.avatarUrl || profile?.avatarUrl || '';
  const name = (profile?.nickname || nickname).trim() || '我';

  const changed = (next: LocalUser) => {
    updateUserInfo({ nickname: next.nickname, avatarUrl: next.avatarUrl || user.avatarUrl });
    onChanged();
  };
  const copy = () =>
    copyExactly(uid).then(
      () => flashCopied('已复制'),
      () => {},
    );
  const logout = async () => {
    if (!(await confirmHarmless(`确定退出登录（${nickname}）？`))) return;
    // Otherwise this page would ask for a new login.
    setPage('home');
    await logoutUser();
  };

  return (
    <header className="profile-hero">
      <button
        type="button"
        className="hero-avatar"
        title="更换头像"
        onClick={() => setEditor('avatar')}
      >
        <Avatar name={name} url={avatarUrl} />
        <span className="hero-change">更换头像</span>
        {profile?.levelDisplay && <span className="hero-level">{profile.levelDisplay}</span>}
      </button>
      <div className="hero-who">
        <p className="hero-name">
          <b translate="no">{nickname}</b>
          {profile?.levelName && <span className="badge badge-brand">{profile.levelName}</span>}
          <button
            type="button"
            className="btn-icon"
            title="修改昵称"
            aria-label="修改昵称"
            onClick={() => setEditor('name')}
          >
            <PencilIcon />
          </button>
        </p>
        <button type="button" className="hero-id" title="点击复制" onClick={() => void copy()}>
          ID：{uid} <span className="badge">{copied || '复制'}</span>
        </button>
      </div>
      <button type="button" className="btn btn-bare" onClick={() => void logout()}>
        退出登录
      </button>
      {editor === 'avatar' && (
        <AvatarEditorDialog
          currentAvatar={avatarUrl}
          onClose={() => setEditor(null)}
          onSuccess={changed}
        />
      )}
      {editor === 'name' && (
        <NicknameEditorDialog
          currentName={nickname}
          onClose={() => setEditor(null)}
          onSuccess={changed}
        />
      )}
    </header>
  );
}
