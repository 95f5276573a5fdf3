/*
 * Lists the user's answers page by page, with a tab for each kind of recognition. The tab decides
 * both what the service is asked for and whether rows are filtered here, and a change of tab or
 * login starts the reading anew. RespCard turns an item into a TopicRow and adds Earnings once the
 * item is completed. A click opens the topic in place of the list.
 */
import type { MyResponse } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useState } from 'react';
import { useApp, usePagination } from '../../app';
import { GrowingList } from '../../community/GrowingList';
import { isOpenStatus, myResponseStatusInfo } from '../../community/model/status';
import { coinsText } from '../../community/model/texts';
import { TopicInPlace } from '../../community/TopicInPlace';
import { useAskLogin } from '../../community/useAskLogin';
import { Page } from '../../ui/Page';
import { Tabs } from '../../ui/Tabs';
import { BackToSquare } from './BackToSquare';
import { SignInFirst } from './SignInFirst';
import { TopicRow } from './TopicRow';

const TABS = [
  { key: 'ALL', label: '全部' },
  { key: 'PENDING', label: '待确认' },
  { key: 'APPROVED', label: '已认可' },
  { key: 'PARTIAL', label: '部分认可' },
  { key: 'NOT_APPROVED', label: '不认可' },
] as const;

/** The service can't be asked for these. Their badge says the same as the tab. */
const isPending = (item: MyResponse) => myResponseStatusInfo(item).label === '待确认';

/**
 * Serves as the key of both the pagination and the rendered rows, so the two agree on which
 * answers are the same.
 */
const keyOf = ({ responseNo, responseId }: MyResponse) => responseNo || responseId;

/** The user's answers to others, with the coins that they earned. */
export function MyResponses({ onBack }: { onBack: () => void }) {
  const isSignedIn = useApp((app) => app.user !== null);
  const askLogin = useAskLogin();
  const [tab, setTab] = useState<(typeof TABS)[number]['key']>('ALL');
  const [opened, setOpened] = useState('');
  // APPROVED, PARTIAL and NOT_APPROVED are sent as recognition. ALL and PENDING send none, because
  // spreading false adds no property; for PENDING, isPending then picks the rows from pages of 100
  // instead of 10.
  const rows = usePagination(
    async (page, pageSize) =>
      isSignedIn
        ? desk.community.myResponses({
            page,
            pageSize,
            ...(tab !== 'ALL' && tab !== 'PENDING' && { recognition: tab }),
          })
        : { list: [] },
    [tab, isSignedIn],
    keyOf,
    // Few of them wait, so many are read at a time.
    tab === 'PENDING' ? 100 : 10,
    tab === 'PENDING' ? isPending : undefined,
  );
  // Runs only on mount, as the effect has no dependencies. Someone who arrives signed out is asked
  // to log in and sent back; someone who signs out later stays here and sees SignInFirst in the
  // empty list.
  const leaveSignedOut = useEffectEvent(() => {
    if (isSignedIn) return;
    askLogin();
    onBack();
  });
  useEffect(() => leaveSignedOut(), []);

  return (
    <TopicInPlace consultNo={opened} onBack={() => setOpened('')}>
      <Page
        title="我的回应"
        layout="fixed"
        lead={<BackToSquare onClick={onBack} />}
        note={<Tabs label="认可" items={TABS} active={tab} onPick={setTab} />}
      >
        <GrowingList
          rows={rows}
          className="plaza-rows"
          empty={
            isSignedIn ? (
              <>
                暂无回应记录，
                <button type="button" className="link" onClick={onBack}>
                  去广场看话题
                </button>
              </>
            ) : (
              <SignInFirst />
            )
          }
        >
          {rows.list.map((item) => (
            <RespCard key={keyOf(item)} item={item} onClick={() => setOpened(item.consultNo)} />
          ))}
        </GrowingList>
      </Page>
    </TopicInPlace>
  );
}

/**
 * Fills gaps in the item so that TopicRow gets a title and numbers. isCompleted is turned into a
 * boolean because React would print a bare 0 beside the row.
 */
function RespCard({ item, onClick }: { item: MyResponse; onClick: () => void }) {
  const { label, cls } = myResponseStatusInfo(item);
  return (
    <TopicRow
      badge={{ text: label, style: cls }}
      role="我回答的"
      title={item.consultTitle ?? ''}
      field={item.studyFieldDesc}
      time={item.createTime}
      responseCount={item.responseCount ?? 0}
      feeLabel="话题额度"
      fee={item.consultFee ?? 0}
      onOpen={onClick}
    >
      {Boolean(item.isCompleted) && <Earnings {...item} />}
    </TopicRow>
  );
}

/**
 * Without a recognition there is nothing to show. NOT_APPROVED overrides any amount with the text
 * for no reward.
 */
function Earnings({ recognition, earnAmount, consultStatus }: MyResponse) {
  if (!recognition) return null;
  // The service may name an amount before the topic ends. Until then, 0 means that there is none yet.
  const isKnown = Boolean(earnAmount) || !isOpenStatus(consultStatus);
  // An amount of 50 shows at once, even in an open topic. An amount of 0 or none shows 待结算 while
  // the topic is open, and as coins once it isn't. The no-break space keeps the plus sign on the
  // line of the amount.
  const coins = isKnown ? `+\u00A0${coinsText(earnAmount)}` : '待结算';
  return (
    <span className="mine-earned" data-recognition={recognition}>
      <span className="hint">收益</span> {recognition === 'NOT_APPROVED' ? '未获得奖金' : coins}
    </span>
  );
}
