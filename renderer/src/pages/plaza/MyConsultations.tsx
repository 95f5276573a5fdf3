import { errMsg } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useState } from 'react';
import { useApp } from '../../app';
import { ConsultationDetail } from '../../community/ConsultationDetail';
import { GrowingList } from '../../community/GrowingList';
import { canWithdrawTopic } from '../../community/model/status';
import { withdrawalQuestion } from '../../community/model/withdrawal';
import { useAskLogin } from '../../community/useAskLogin';
import { useDialog } from '../../ui/DialogProvider';
import { Page } from '../../ui/Page';
import { Tabs } from '../../ui/Tabs';
import { usePagination } from '../../ui/usePagination';
import { BackToSquare } from './BackToSquare';
import { type MyRow, myRows } from './myRows';
import { TopicRow } from './TopicRow';

const TABS = [
  { key: 'all', label: '全部' },
  { key: 'ongoing', label: '进行中' },
  { key: 'done', label: '已完成' },
] as const;

type Tab = (typeof TABS)[number]['key'];

/** So many topics and responses are shown. */
const MOST = 100;

/** What the user has asked and answered. */
export function MyConsultations({ onBack }: { onBack: () => void }) {
  const uid = useApp((app) => app.user?.uid);
  const askLogin = useAskLogin();
  const [tab, setTab] = useState<Tab>('all');
  const [opened, setOpened] = useState<string | null>(null);
  const rows = usePagination(
    () => readRows(uid),
    ({ key }) => key,
    uid,
  );
  const withdraw = useWithdrawal(rows.refresh);
  const begin = useEffectEvent(() => {
    if (!uid) askLogin();
  });
  useEffect(() => begin(), [uid]);

  if (opened) return <ConsultationDetail consultNo={opened} onBack={() => setOpened(null)} />;
  const list = rows.list.filter(({ isDone }) => tab === 'all' || isDone === (tab === 'done'));
  return (
    <Page
      title="我的咨询"
      layout="fixed"
      lead={<BackToSquare onClick={onBack} />}
      note={<Tabs label="进度" items={TABS} active={tab} onPick={setTab} />}
    >
      <GrowingList rows={{ ...rows, list }} empty="暂无咨询记录">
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
              <button type="button" className="link link-danger" onClick={() => void withdraw(row)}>
                撤回
              </button>
            )}
          </TopicRow>
        ))}
      </GrowingList>
    </Page>
  );
}

async function readRows(uid: string | undefined) {
  if (!uid) return { list: [] };
  const [asked, answered] = await Promise.all([
    desk.community.myAsked(1, MOST),
    desk.community.myResponses({ page: 1, pageSize: MOST }),
  ]);
  const list = myRows(asked.list, answered.list);
  return { list, total: list.length };
}

/** Takes a topic back. What becomes of its bounty depends on its answers, which the list does not know. */
function useWithdrawal(onDone: () => void) {
  const uid = useApp((app) => app.user?.uid ?? '');
  const { alert, confirm } = useDialog();
  return async ({ consultNo }: MyRow): Promise<void> => {
    try {
      const detail = await desk.community.detail(consultNo);
      if (!(await confirm(withdrawalQuestion(detail, uid), '撤回话题'))) return;
      await desk.community.cancel({ consultNo });
      onDone();
    } catch (failure) {
      await alert(errMsg(failure));
    }
  };
}
