import type { LocalUser } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useActions, useApp } from '../../app';
import { Tabs } from '../../ui/Tabs';
import { AccountSection } from './AccountSection';
import { Hero } from './Hero';
import { HomeSection } from './HomeSection';
import { SettleSection } from './settle/SettleSection';
import { useApplication } from './settle/useApplication';
import { useRead } from './useRead';
import './profile.css';

const SECTIONS = [
  { key: 'home', label: '个人主页', note: '研习档案 · 认证 · 数据' },
  { key: 'account', label: '账户信息', note: 'Vond币余额 · 账号' },
  { key: 'settle', label: '收益结算', note: '可结算余额 · 提现' },
] as const;

type SectionKey = (typeof SECTIONS)[number]['key'];

/** The signed-in user's own page. */
export function Profile() {
  const user = useApp((app) => app.user);
  const isSignedOut = useApp((app) => app.userReady && !app.user);
  const { setPage } = useActions();
  useEffect(() => {
    if (isSignedOut) setPage('home');
  }, [isSignedOut, setPage]);
  return user && <OwnPage key={user.uid} user={user} />;
}

function OwnPage({ user }: { user: LocalUser }) {
  const [section, setSection] = useState<SectionKey>('home');
  const profile = useRead(() => desk.profile.researcher(user.uid));
  const balance = useRead(() => desk.pay.balance());
  const application = useApplication(user.uid);
  const earnings = useRead(async () => {
    // Goes back to the proposed amount. What the user types from now on is kept.
    application.setAmount(undefined);
    const [settle, binding] = await Promise.all([
      desk.profile.settleBalance(),
      desk.profile.alipayInfo(),
    ]);
    // Users who have earned nothing yet may have no record.
    return { settle: settle ?? {}, binding: binding?.alipayAccount ? binding : null };
  });
  const reads = { home: profile, account: balance, settle: earnings };
  const [version, setVersion] = useState(0);
  const [refreshing, setRefreshing] = useState(false);
  const pane = useRef<HTMLDivElement>(null);

  const open = useEffectEvent((key: SectionKey) => {
    pane.current?.scrollTo(0, 0);
    if (reads[key].state === 'unread') void reads[key].reload();
  });
  useEffect(() => open(section), [section]);

  /** Also raises the version, so that the lists of the section start again. */
  async function refreshSection() {
    setRefreshing(true);
    await reads[section].reload();
    setVersion((now) => now + 1);
    setRefreshing(false);
  }

  function earningsChanged() {
    earnings.forget();
    setVersion((now) => now + 1);
    void earnings.reload();
    // If it was never read, opening its section reads it.
    if (balance.state !== 'unread') void balance.reload();
  }

  return (
    <div className="profile">
      <Hero user={user} profile={profile.value ?? null} onChanged={() => void profile.reload()} />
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
          />
        )}
      </div>
    </div>
  );
}
