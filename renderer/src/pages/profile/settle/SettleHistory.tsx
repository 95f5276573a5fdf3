import { usePagination } from '../../../app';
import { MoreRows } from '../../../ui/MoreRows';
import { formatDateTime, formatNum } from '../format';

const STATUS: Readonly<Record<number, [label: string, look: string]>> = {
  0: ['待审核', 'pending'],
  1: ['审核通过', 'approved'],
  2: ['已转账', 'transferred'],
  3: ['审核驳回', 'rejected'],
};

export function SettleHistory() {
  const rows = usePagination(
    (...part) => desk.profile.settleHistory(...part),
    [],
    ({ settleNo }) => settleNo,
    10,
  );
  return (
    <div className="coin-rows">
      {rows.list.map((record) => {
        const { settleNo, applyAmount, status, settleAmount, taxAmount, serviceFeeAmount } = record;
        const [label, look] = STATUS[status ?? -1] ?? [status, 'pending'];
        const parts = [`结算 ¥${yuan(settleAmount)}`, `扣税 ¥${yuan(taxAmount)}`];
        if (serviceFeeAmount > 0) parts.push(`服务费 ¥${yuan(serviceFeeAmount)}`);
        parts.push(`到账 ¥${yuan(record.actualAmount)}`);
        return (
          <article key={settleNo} className="coin-row">
            <div>
              <b>{formatNum(applyAmount)} Vond币</b>
              <p className="hint">{parts.join(' · ')}</p>
              {record.reviewComment && (
                <p className="hint selectable">审核意见：{record.reviewComment}</p>
              )}
            </div>
            <div className="coin-end">
              {label !== undefined && <span className={`badge settle-${look}`}>{label}</span>}
              <time className="hint">{formatDateTime(record.applyTime)}</time>
            </div>
          </article>
        );
      })}
      <MoreRows rows={rows} empty="暂无结算记录" />
    </div>
  );
}

const yuan = (value = 0) => value.toFixed(2);
