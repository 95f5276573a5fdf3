import { useEffect, useEffectEvent } from 'react';
import { useActions, useApp } from '../../app';
import { EmptyState } from '../../ui/EmptyState';
import { Page } from '../../ui/Page';
import { Inbox } from './Inbox';
import './message.css';

export function MessageCenter() {
  const uid = useApp((app) => app.user?.uid);
  const isKnown = useApp((app) => app.userReady);
  if (uid) return <Inbox key={uid} />;
  return isKnown && <SignedOut />;
}

function SignedOut() {
  const { setPendingCommunityPage, setShowLogin } = useActions();
  const askLogin = () => {
    setPendingCommunityPage('message');
    setShowLogin(true);
  };
  const ask = useEffectEvent(askLogin);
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
