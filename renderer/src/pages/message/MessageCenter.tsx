/*
 * Chooses between the inbox and a request to log in, depending on whether there is a user. Until
 * that is known it shows nothing.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useActions, useApp, usePageUser } from '../../app';
import { EmptyState } from '../../ui/EmptyState';
import { Page } from '../../ui/Page';
import { Inbox } from './Inbox';
import './message.css';

export function MessageCenter() {
  const user = usePageUser();
  const isKnown = useApp((app) => app.userReady);
  // Remembers that an inbox was shown, so that losing the user later doesn't open the login dialog
  // unasked.
  const [wasOpen, setWasOpen] = useState(false);
  if (user && !wasOpen) setWasOpen(true);
  // The key gives another user a fresh inbox, without the previous one's read marks or open topic.
  if (user) return <Inbox key={user.uid} />;
  // If the login has expired, the user has just closed the login dialog.
  return isKnown && <SignedOut asksAtOnce={!wasOpen} />;
}

function SignedOut({ asksAtOnce }: { asksAtOnce: boolean }) {
  const { setPendingCommunityPage, setShowLogin } = useActions();
  const askLogin = () => {
    setPendingCommunityPage('message');
    setShowLogin(true);
  };
  // Runs once on mounting; the button can ask again later.
  const ask = useEffectEvent(() => {
    if (asksAtOnce) askLogin();
  });
  useEffect(() => ask(), []);
  return (
    <Page layout="fixed" title="消息中心">
      <EmptyState text="请先登录">
        <button type="button" className="btn btn-primary" onClick={askLogin}>
          登录
        </button>
      </EmptyState>
    </Page>
  );
}
