import type { AlipayBinding, SettleBalance } from '@vondrel/bridge';
import { useState } from 'react';
import { Card } from '../../../ui/Card';
import { useDialog } from '../../../ui/DialogProvider';
import { ChevronRight } from '../../../ui/icons';
import { Tabs } from '../../../ui/Tabs';
import type { Loading } from '../../../ui/useLoading';
import { WhenLoaded } from '../../../ui/WhenLoaded';
import { formatNum, maskAccount, maskName } from '../format';
import { ApplyDialog } from './ApplyDialog';
import { BindDialog } from './BindDialog';
import { EarningsPanel } from './EarningsPanel';
import { type Figures, figuresOf, percent, YUAN_PER_COIN } from './figures';
import { SettleHistory } from './SettleHistory';
import { Sum } from './Sum';
import { openTransferOf } from './transfer';
import { TransferDialog } from './TransferDialog';
import type { Application } from './useApplication';
import './settle.css';

interface Earnings {
  settle: SettleBalance;
  binding: AlipayBinding | null;
}

interface SettleSectionProps {
  uid: string;
  earnings: Loading<Earnings>;
  /** A new version makes the lists start again; an open dialog keeps its input. */
  version: number;
  application: Application;
  /** Called after the earnings, the coins or the account have changed. */
  onChanged: () => void;
  /** Called after a failure, because the service may have done it all the same. */
  onFailed: () => void;
}

const TABS = [
  { key: 'history', label: '结算历史' },
  { key: 'earnings', label: '收益明细' },
] as const;

export async function readEarnings(): Promise<Earnings> {
  const [settle, binding] = await Promise.all([
    desk.profile.settleBalance(),
    desk.profile.alipayInfo(),
  ]);
  return { settle, binding: binding?.alipayAccount ? binding : null };
}

/** A researcher's earnings, and the ways to pay them out or turn them into coins. */
export const SettleSection = ({ earnings, ...rest }: SettleSectionProps) => (
  <WhenLoaded from={earnings} failed="收益数据获取失败：">
    {(value) => <Loaded {...value} {...rest} isOutdated={earnings.error !== ''} />}
  </WhenLoaded>
);

function Loaded({
  settle,
  binding,
  uid,
  version,
  application,
  onChanged,
  onFailed,
  isOutdated,
}: Earnings & Omit<SettleSectionProps, 'earnings'> & { isOutdated: boolean }) {
  const [dialog, setDialog] = useState<'bind' | 'apply' | 'transfer' | null>(null);
  const { alert } = useDialog();
  const figures = figuresOf(settle);
  const { total, topics, tips, transferMax } = figures;
  // Its repeat moves nothing more, so nothing has to be left for it.
  const isTransferOpen = openTransferOf(uid) !== undefined;
  const hasNone = total <= 0 && !isTransferOpen;
  const close = () => setDialog(null);
  /** The user may have opened another dialog while this one's request was under way. */
  const done = (from: typeof dialog) => () => {
    setDialog((now) => (now === from ? null : now));
    onChanged();
  };
  const transfer = () => {
    if (transferMax > 0 || isTransferOpen) setDialog('transfer');
    else void alert('暂无可转入收益（话题收益与打赏收益都为 0）。', '暂无收益');
  };
  const { alipayAccount: account = '', realName = '' } = binding ?? {};

  return (
    <>
      <Card className="settle-earned">
        <Sum
          caption="可结算余额"
          coins={total}
          note={`≈ ¥${(settle.approxYuan ?? total * YUAN_PER_COIN).toFixed(2)} · 话题收益 ${formatNum(topics)} + 打赏 ${formatNum(tips)}`}
        />
        <div className="settle-ways">
          <button
            type="button"
            className="btn btn-primary"
            // The money might go to another account than the one shown.
            disabled={isOutdated && binding !== null}
            onClick={() => setDialog(binding ? 'apply' : 'bind')}
          >
            {binding ? '申请结算' : '请先绑定支付宝'}
          </button>
          <button
            type="button"
            className="btn"
            disabled={hasNone}
            title={
              hasNone ? '暂无可转入收益' : '把话题收益/打赏收益转入可用Vond币余额（用于站内消费）'
            }
            onClick={transfer}
          >
            转入Vond币余额
          </button>
        </div>
      </Card>
      <Rules figures={figures} />
      <button type="button" className="card settle-alipay" onClick={() => setDialog('bind')}>
        <b>支付宝账户</b>
        {binding ? (
          <>
            <span>
              {maskAccount(account)} · {maskName(realName)}
            </span>
            <span className={binding.isVerified === 1 ? 'badge badge-brand' : 'badge'}>
              {binding.isVerified === 1 ? '已验证' : '待验证'}
            </span>
            <span className="settle-change">更换</span>
          </>
        ) : (
          <>
            <span>尚未绑定，点击去绑定</span>
            <span className="settle-change">
              <ChevronRight />
            </span>
          </>
        )}
      </button>
      <Lists version={version} />

      {dialog === 'bind' && (
        <BindDialog
          initial={binding && { account, realName }}
          onClose={close}
          onBound={done('bind')}
          onFailed={onFailed}
        />
      )}
      {dialog === 'apply' && (
        <ApplyDialog
          figures={figures}
          application={application}
          onClose={close}
          onApplied={done('apply')}
          onFailed={onFailed}
        />
      )}
      {dialog === 'transfer' && (
        <TransferDialog
          figures={figures}
          uid={uid}
          onClose={close}
          onMoved={done('transfer')}
          onFailed={onFailed}
        />
      )}
    </>
  );
}

/** The lists are read again for each version. The chosen one stays. */
function Lists({ version }: { version: number }) {
  const [tab, setTab] = useState<(typeof TABS)[number]['key']>('history');
  return (
    <Card>
      <Tabs items={TABS} active={tab} onPick={setTab} label="结算" />
      {tab === 'history' ? <SettleHistory key={version} /> : <EarningsPanel key={version} />}
    </Card>
  );
}

function Rules({ figures: { min, taxRate, feeRate } }: { figures: Figures }) {
  const rules = {
    最低结算门槛: `${formatNum(min)} Vond币（≈¥${(min * YUAN_PER_COIN).toFixed(0)}）`,
    单笔上限: '¥10,000',
    预扣税率: `${percent(taxRate)}（劳务报酬）`,
    打赏服务费: `${percent(feeRate)}（仅打赏收入）`,
    汇率: '100 Vond币 = ¥1.00',
  };
  return (
    <Card title="结算规则">
      <dl className="profile-facts">
        {Object.entries(rules).map(([name, text]) => (
          <div key={name}>
            <dt>{name}</dt>
            <dd>{text}</dd>
          </div>
        ))}
      </dl>
    </Card>
  );
}
