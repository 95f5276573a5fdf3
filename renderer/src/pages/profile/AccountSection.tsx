import type { CreditBalance } from '@vondrel/bridge';
import { usePagination } from '../../app';
import { Card } from '../../ui/Card';
import { CoinIcon } from '../../ui/icons';
import { FailedState } from '../../ui/EmptyState';
import { MoreRows } from '../../ui/MoreRows';
import type { Loading } from '../../ui/useLoading';
import { formatNum, formatShortTime } from './format';
import { YUAN_PER_COIN } from './settle/figures';
import { Sum } from './settle/Sum';

const TX_TYPE_LABEL: Readonly<Record<string, string>> = {
  CONSUME_TIP: '话题打赏',
  EARN_CONSULT: '话题收益',
  EARN_TIP: '打赏收入',
  EARN_RECOGNITION: '认可奖励',
  SETTLE: '提现结算',
  FREEZE: '冻结',
  UNFREEZE: '解冻',
};

/** The coins that the user can spend, and their history. */
export function AccountSection({ balance }: { balance: Loading<CreditBalance> }) {
  const rows = usePagination(
    async (page, pageSize) => {
      const { records, total } = await desk.pay.transactions(page, pageSize);
      return { list: records, total };
    },
    [],
    ({ transNo }) => transNo,
  );
  return (
    <>
      <Card>
        <Sum
          caption={
            <>
              <CoinIcon /> Vond币余额
            </>
          }
          coins={balance.value?.balance}
          note={
            balance.value
              ? `≈ ¥${(balance.value.yuanValue ?? balance.value.balance * YUAN_PER_COIN).toFixed(2)}`
              : ''
          }
        />
        {balance.error && (
          <FailedState text={balance.error} onRetry={balance.reload} onLogin={balance.onLogin} />
        )}
      </Card>
      <Card title="余额明细">
        <div className="coin-rows">
          {rows.list.map(({ transNo, transType, remark, amount = 0, balanceAfter, createTime }) => (
            <article key={transNo} className="coin-row">
              <div>
                <b>{TX_TYPE_LABEL[transType] ?? transType}</b>
                <p className="hint">{remark || transType}</p>
              </div>
              <div className="coin-end">
                <span className={amount > 0 ? 'coin-in' : undefined}>
                  {amount > 0 && '+'}
                  {formatNum(amount)}
                </span>
                {balanceAfter !== undefined && (
                  <span className="hint">余额 {formatNum(balanceAfter)}</span>
                )}
              </div>
              <time className="hint">{formatShortTime(createTime)}</time>
            </article>
          ))}
          <MoreRows rows={rows} empty="暂无交易记录" />
        </div>
      </Card>
    </>
  );
}
