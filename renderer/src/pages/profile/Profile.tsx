import type { LocalUser } from '@vondrel/bridge';
import { useEffect, useRef, useState } from 'react';
import { useActions, useApp, useOnline, usePageUser } from '../../app';
import { Tabs } from '../../ui/Tabs';
import { AccountSection } from './AccountSection';
import { Hero } from './Hero';
import { HomeSection } from './HomeSection';
import { readEarnings, SettleSection } from './settle/SettleSection';
import { useApplication } from './settle/useApplication';
import './profile.css';

const SECTIONS = [
  { key: 'home', label: '个人主页', note: '研习档案 · 认证 · 数据' },
  { key: 'account', label: '账户信息', note: 'Vond币余额 · 账号' },
  { key: 'settle', label: '收益结算', note: '可结算余额 · 提现' },
] as const;

/** A request that got no answer in time may take as long again to be carried out. */
const LATE_MS = 10_000;

type SectionKey = (typeof SECTIONS)[number]['key'];

/** The signed-in user's own page. */
export function Profile() {
  const user = usePageUser();
  const isSignedOut = useApp((app) => app.userReady) && !user;
  const { setPage } = useActions();
  useEffect(() => {
    if (isSignedOut) setPage('home');
  }, [isSignedOut, setPage]);
  return user && <OwnPage key={user.uid} user={user} />;
}

function OwnPage({ user }: { user: LocalUser }) {
  const [section, setSection] = useState<SectionKey>('home');
  // The data of a section is read when the section is first opened.
  const [opened, setOpened] = useState<Partial<Record<SectionKey, true>>>({});
  if (!opened[section]) setOpened({ ...opened, [section]: true });
  const profile = useOnline(() => desk.profile.researcher(user.uid), [user.uid]);
  // These stay while the user signs in again, and with them the open dialog and its entries.
  const balance = useOnline(
    async () => (opened.account ? desk.pay.balance() : undefined),
    [opened.account],
    { keepsOld: 'afterFailure' },
  );
  const earnings = useOnline(
    async () => (opened.settle ? readEarnings() : undefined),
    [opened.settle],
    { keepsOld: 'afterFailure' },
  );
  const application = useApplication(user.uid);
  const [version, setVersion] = useState(0);
  const [refreshing, setRefreshing] = useState(false);
  const pane = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // In some browsers it returns a promise, which an effect must not return.
    pane.current?.scrollTo(0, 0);
  }, [section]);

  /** Also raises the version, so that the lists of the section start again. */
  async function refreshSection() {
    setRefreshing(true);
    // Goes back to the proposed amount. What the user types from now on is kept.
    if (section === 'settle') application.setAmount(undefined);
    await { home: profile, account: balance, settle: earnings }[section].reload();
    setVersion((now) => now + 1);
    setRefreshing(false);
  }

  function earningsChanged() {
    application.setAmount(undefined);
    setVersion((now) => now + 1);
    void earnings.restart();
    void balance.reload();
  }
  /** The dialog stays open, with its entries. */
  function earningsMayHaveChanged() {
    setVersion((now) => now + 1);
    void earnings.reload();
    void balance.reload();
    // After a time-out, a slow service may still be at work.
    setTimeout(() => void earnings.reload(), LATE_MS);
  }

  return (
    <div className="profile">
      <Hero user={user} profile={profile.value ?? null} onChanged={profile.reload} />
      <Tabs isColumn label="个人中心" items={SECTIONS} active={section} onPick={setSection} />
      <div ref={pane} className="profile-pane">
        <div className="profile-refresh">
          <span className="hint">数据变更后可手动刷新</span>
          <button
            type="button"
            className="btn btn-bare"
            disabled={refreshing}
            onClick={() => void refreshSection()}
          >
            {refreshing ? '刷新中…' : '刷新'}
          </button>
        </div>
        {section === 'home' && <HomeSection profile={profile} user={user} />}
        {section === 'account' && <AccountSection key={version} balance={balance} />}
        {section === 'settle' && (
          <SettleSection
            version={version}
            uid={user.uid}
            earnings={earnings}
            application={application}
            onChanged={earningsChanged}
            onFailed={earningsMayHaveChanged}
          />
        )}
      </div>
    </div>
  );
}
