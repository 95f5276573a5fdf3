import type { CreditTransaction } from '@vondrel/bridge';
import { useState } from 'react';
import { useOnline, usePagination } from '../../../app';
import { MoreRows } from '../../../ui/MoreRows';
import { Tabs } from '../../../ui/Tabs';
import { formatNum, formatShortTime } from '../format';
import { YUAN_PER_COIN } from './figures';

const EARNINGS_TABS = [
  {
    key: 'ALL',
    label: '全部',
    types: 'EARN_CONSULT,EARN_TIP,CONSUME_SETTLE,REVERSE_CONSULT,REVERSE_TIP',
  },
  { key: 'CONSULT', label: '话题分红', types: 'EARN_CONSULT,REVERSE_CONSULT' },
  { key: 'TIP', label: '打赏', types: 'EARN_TIP,REVERSE_TIP' },
  { key: 'SETTLE', label: '提现', types: 'CONSUME_SETTLE' },
] as const;

interface EarningsType {
  label: string;
  colour: string;
  isIncome: boolean;
  /** The figure of the summary that includes this kind. */
  total?: 'topic' | 'tip';
}

const GREY = 'var(--text-3)';
const EARNINGS_TYPE_MAP: Readonly<Record<string, EarningsType>> = {
  EARN_CONSULT: { label: '话题收入', colour: 'var(--success)', isIncome: true, total: 'topic' },
  EARN_TIP: { label: '打赏收入', colour: 'var(--brand)', isIncome: true, total: 'tip' },
  CONSUME_SETTLE: { label: '提现', colour: GREY, isIncome: false },
  REVERSE_CONSULT: {
    label: '追回-话题',
    colour: 'var(--danger)',
    isIncome: false,
    total: 'topic',
  },
  REVERSE_TIP: { label: '追回-打赏', colour: 'var(--danger)', isIncome: false, total: 'tip' },
};

const PAGE_SIZE = 20;

const typeOf = ({ transType, remark, amount = 0 }: CreditTransaction): EarningsType =>
  EARNINGS_TYPE_MAP[transType] ?? {
    label: transType || remark || '流水',
    colour: GREY,
    isIncome: amount > 0,
  };

const coinsOf = (sum: number | undefined) => (sum === undefined ? '--' : formatNum(sum));

/** The history of the earnings and payouts. */
export function EarningsPanel() {
  const [tab, setTab] = useState<(typeof EARNINGS_TABS)[number]['key']>('ALL');
  const summary = useOnline(() => desk.pay.creditSummary(), []);
  const earned = summary.value?.totalEarned;
  const rows = usePagination(
    async (page, pageSize) => {
      const types = EARNINGS_TABS.find(({ key }) => key === tab)?.types;
      const { records, total } = await desk.pay.transactions(page, pageSize, types);
      return { list: records, total };
    },
    [tab],
    ({ transNo }) => transNo,
    PAGE_SIZE,
  );
  const isRead = rows.list.length > 0 || rows.finished;
  const sumOf = (total: EarningsType['total']) =>
    isRead
      ? rows.list
          .slice(0, PAGE_SIZE)
          .reduce((sum, row) => (typeOf(row).total === total ? sum + (row.amount ?? 0) : sum), 0)
      : undefined;

  return (
    <>
      <dl className="earned-totals">
        <div>
          <dt>累计收益</dt>
          <dd>{coinsOf(earned)} Vond币</dd>
          {earned !== undefined && (
            <dd className="hint">≈ ¥{(earned * YUAN_PER_COIN).toFixed(2)}</dd>
          )}
          {summary.error && (
            <dd className="hint" role="alert">
              读取失败{' '}
              <button type="button" className="link" onClick={summary.reload}>
                重试
              </button>
            </dd>
          )}
        </div>
        <div>
          <dt>话题分红</dt>
          <dd>{coinsOf(sumOf('topic'))}</dd>
        </div>
        <div>
          <dt>打赏收入</dt>
          <dd>{coinsOf(sumOf('tip'))}</dd>
        </div>
      </dl>
      <Tabs items={EARNINGS_TABS} active={tab} onPick={setTab} label="收益类型" />
      <div className="coin-rows">
        {rows.list.map((row) => {
          const { label, colour, isIncome } = typeOf(row);
          return (
            <article key={row.transNo} className="coin-row" data-stale={rows.isStale || undefined}>
              <span className="coin-dot" style={{ background: colour }} />
              <div>
                <b>{label}</b>
                {row.remark && <p className="hint">{row.remark}</p>}
              </div>
              <div className="coin-end">
                <span className={isIncome ? 'coin-in' : undefined}>
                  {isIncome && '+'}
                  {formatNum(row.amount)} Vond币
                </span>
                <time className="hint">{formatShortTime(row.createTime)}</time>
              </div>
            </article>
          );
        })}
        <MoreRows rows={rows} empty="暂无收益记录" />
      </div>
    </>
  );
}
