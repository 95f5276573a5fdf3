/*
 * Shows the user's asked and answered topics in one list, with tabs for their progress. readRows
 * fetches both kinds at once and myRows joins them, then the tabs filter the result without
 * another request. Opening a row sets its consultNo, which TopicInPlace uses to show the topic in
 * place of the list; going back refreshes the rows.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useApp, usePagination } from '../../app';
import { GrowingList } from '../../community/GrowingList';
import { canWithdrawTopic } from '../../community/model/status';
import { TopicInPlace } from '../../community/TopicInPlace';
import { useAskLogin } from '../../community/useAskLogin';
import { useEnding } from '../../community/useEnding';
import { Page } from '../../ui/Page';
import { Tabs } from '../../ui/Tabs';
import { BackToSquare } from './BackToSquare';
import { myRows } from './myRows';
import { SignInFirst } from './SignInFirst';
import { TopicRow } from './TopicRow';

const TABS = [
  { key: 'all', label: '全部' },
  { key: 'ongoing', label: '进行中' },
  { key: 'done', label: '已完成' },
] as const;

/**
 * Derived from TABS, so a new tab extends the type by itself. The filter below must then learn
 * what it means.
 */
type Tab = (typeof TABS)[number]['key'];

/** At most this many topics and responses are shown. */
const MOST = 100;

/** The topics that the user has asked, and those that they have answered. */
export function MyConsultations({ onBack, onPost }: { onBack: () => void; onPost: () => void }) {
  const uid = useApp((app) => app.user?.uid);
  const askLogin = useAskLogin();
  const [tab, setTab] = useState<Tab>('all');
  const [opened, setOpened] = useState('');
  // Only uid is a dependency: signing in or out reads the rows again, while a change of tab
  // doesn't.
  const rows = usePagination(
    () => readRows(uid),
    [uid],
    ({ key }) => key,
  );
  const end = useEnding(rows.refresh);
  // An effect event sees the current uid and askLogin without making askLogin a dependency. The
  // effect thus asks for a login on opening and when the user signs out, but not each time
  // askLogin is a new function.
  const begin = useEffectEvent(() => {
    if (uid === undefined) askLogin();
  });
  useEffect(() => begin(), [uid]);

  // For "done" the right side is true and keeps finished rows; for "ongoing" it is false and keeps
  // the others. "all" skips the comparison. The filtered list replaces rows.list below, while the
  // other fields of rows still describe the unfiltered list.
  const list = rows.list.filter(({ isDone }) => tab === 'all' || isDone === (tab === 'done'));
  // The topic may have ended while it was open, so the list is read again.
  const backToList = () => {
    setOpened('');
    rows.refresh();
  };
  return (
    <TopicInPlace consultNo={opened} onBack={backToList}>
      <Page
        title="我的咨询"
        layout="fixed"
        lead={<BackToSquare onClick={onBack} />}
        note={<Tabs label="进度" items={TABS} active={tab} onPick={setTab} />}
      >
        <GrowingList
          rows={{ ...rows, list }}
          className="plaza-rows"
          empty={
            uid !== undefined ? (
              <>
                暂无咨询记录，
                <button type="button" className="link" onClick={onPost}>
                  发布话题
                </button>
              </>
            ) : (
              <SignInFirst />
            )
          }
        >
          {list.map((row) => (
            <TopicRow
              key={row.key}
              badge={{ text: row.statusText || '进行中', style: row.statusStyle }}
              role={row.role === 'asked' ? '我发布的' : '我回答的'}
              title={row.title}
              field={row.field}
              time={row.time}
              responseCount={row.responseCount}
              feeLabel={row.role === 'asked' ? '悬赏金额' : '话题额度'}
              fee={row.fee}
              onOpen={() => setOpened(row.consultNo)}
            >
              {canWithdrawTopic(row.status, row.role === 'asked') && (
                <button
                  type="button"
                  className="link link-danger"
                  onClick={() => void end('cancel', row.consultNo)}
                >
                  撤回
                </button>
              )}
            </TopicRow>
          ))}
        </GrowingList>
      </Page>
    </TopicInPlace>
  );
}

/**
 * Takes no page number, since one call reads all that is shown. Signed out, it returns no rows and
 * leaves the bridge alone. If either request fails, Promise.all rejects, so half a list is never
 * shown as complete.
 */
async function readRows(uid: string | undefined) {
  if (uid === undefined) return { list: [] };
  const [asked, answered] = await Promise.all([
    desk.community.myAsked(1, MOST),
    desk.community.myResponses({ page: 1, pageSize: MOST }),
  ]);
  // The total is the number of joined rows, not what the service counts, so it matches the list
  // even if the service holds more than MOST.
  const list = myRows(asked.list, answered.list);
  return { list, total: list.length };
}
