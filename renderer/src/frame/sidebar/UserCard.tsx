import { useActions, useApp } from '../../app';
import { Avatar } from '../../ui/Avatar';
import { ChevronRight } from '../../ui/icons';
import './UserCard.css';

/** The button at the bottom of the sidebar. It opens the login, or the profile once signed in. */
export function UserCard() {
  const user = useApp((app) => app.user);
  const isKnown = useApp((app) => app.userReady);
  const isCurrent = useApp((app) => app.page === 'profile');
  const { setPage, setShowLogin } = useActions();
  if (!user) {
    return (
      <button
        type="button"
        className="user-card user-guest"
        title="点击登录"
        // Hidden but in place until the stored login has been read.
        style={{ visibility: isKnown ? undefined : 'hidden' }}
        onClick={() => setShowLogin(true)}
      >
        <Avatar name="登" />
        <span className="user-lines">
          <b>未登录</b>
          <span>登录后开启广场/云同步</span>
        </span>
      </button>
    );
  }
  return (
    <button
      type="button"
      className="user-card"
      title="个人中心"
      aria-current={isCurrent ? 'page' : undefined}
      onClick={() => setPage('profile')}
    >
      <Avatar name={user.nickname.trim() || '我'} url={user.avatarUrl} />
      <span className="user-lines">
        <b title={user.nickname} translate="no">
          {user.nickname}
        </b>
        <span>个人中心</span>
      </span>
      <span className="user-arrow">
        <ChevronRight />
      </span>
    </button>
  );
}
