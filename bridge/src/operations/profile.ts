import type {
  AlipayBinding,
  PageOf,
  ResearcherProfile,
  SettleBalance,
  SettleRecord,
} from '../records/profile';
import { online, paged } from '../service/declare';
import type { CodeSent } from '../service/account';

export const profile = {
  /** Without an id it is the signed-in user's profile. */
  researcher: online('GET /study/square/researcher/profile', (userId?: string) => ({
    userId,
  })).answers<ResearcherProfile | null>(),
  settleBalance: online('GET /researcher/settlement/balance').answers<SettleBalance | null>(),
  settleHistory: online('GET /researcher/settlement/history', paged).answers<
    PageOf<SettleRecord>
  >(),
  settleApply: online(
    'POST /researcher/settlement/apply',
    (amount: number, verifyNo: string, vcode: string) => ({ amount, verifyNo, vcode }),
  ).answers<unknown>(),
  sendSettlementVcode: online('POST /researcher/settlement/send-vcode').answers<CodeSent>(),
  alipayInfo: online('GET /researcher/alipay/info').answers<AlipayBinding | null>(),
  alipayBind: online('POST /researcher/alipay/bind', (alipayAccount: string, realName: string) => ({
    alipayAccount,
    realName,
  })).answers<unknown>(),
};
