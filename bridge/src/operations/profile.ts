/*
 * Declares the online calls for a researcher's profile, the settlement of earnings and the linked
 * Alipay account.
 */
import { anything, given, ifGiven, list } from '../forms';
import {
  alipayBinding,
  pageOf,
  researcherProfile,
  settleBalance,
  settleRecord,
} from '../records/profile';
import { codeSent } from '../service/account';
import { online, paged } from '../service/declare';

/**
 * A payout takes two calls: `sendSettlementVcode` gives `verifyNo`, which `settleApply` sends back
 * with the code that the user enters. A null reply to the first is read as an empty `verifyNo`.
 * `settleBalance` throws on null instead, since a default would tell the user that nothing was
 * earned.
 */
export const profile = {
  /** Without an id it is the signed-in user's profile. */
  researcher: online('GET /study/square/researcher/profile', (userId?: string) => ({
    userId,
  })).answers(ifGiven(researcherProfile, null)),
  settleBalance: online('GET /researcher/settlement/balance').answers(given(settleBalance)),
  settleHistory: online('GET /researcher/settlement/history', paged).answers(
    pageOf(list(settleRecord)),
  ),
  settleApply: online(
    'POST /researcher/settlement/apply',
    (amount: number, verifyNo: string, vcode: string) => ({ amount, verifyNo, vcode }),
  ).answers(anything),
  sendSettlementVcode: online('POST /researcher/settlement/send-vcode').answers(codeSent),
  alipayInfo: online('GET /researcher/alipay/info').answers(ifGiven(alipayBinding, null)),
  alipayBind: online('POST /researcher/alipay/bind', (alipayAccount: string, realName: string) => ({
    alipayAccount,
    realName,
  })).answers(anything),
};
