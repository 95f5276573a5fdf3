import { useEffect, useEffectEvent } from 'react';
import { useActions, useApp } from '../../app';
import { EmptyState } from '../../ui/EmptyState';
import { Page } from '../../ui/Page';
import { Inbox } from './Inbox';
import './message.css';

export function MessageCenter() {
  const uid = useApp((app) => app.user?.uid);
  return uid ? <Inbox key={uid} /> : <SignedOut />;
}

function SignedOut() {
  const { setPendingCommunityPage, setShowLogin } = useActions();
  const askLogin = () => {
    setPendingCommunityPage('message');
    setShowLogin(true);
  };
  const ask = useEffectEvent(askLogin);
  useEffect(() => {
    let isShown = true;
    // At the start of the application the stored login may not have been read yet.
    void desk.auth.readLocal().then(
      (user) => {
        if (!user && isShown) ask();
      },
      () => {},
    );
    return () => {
      isShown = false;
    };
  }, []);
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
