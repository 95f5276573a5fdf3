/**
 * Holds fixed message texts in two lists that share this shape. `WELCOME` leaves out the age and
 * the read state, so its entries carry only type and wording. `MESSAGES` gives a whole history,
 * oldest first, with ages in hours.
 */
export interface SampleMessage {
  /** The type by which the message centre filters. */
  type: number;
  /**
   * The label shown for `type`. Nothing ties the two together, so keep one label per number across
   * both lists: 4 goes with 系统通知 and 3 with 结算 wherever they occur.
   */
  typeName: string;
  title: string;
  text: string;
  hoursAgo: number;
  /**
   * Left out for unread messages. In `MESSAGES` these are the three newest, at 9, 6 and 3 days.
   */
  isRead?: boolean;
}

/** The messages that every new account gets. */
export const WELCOME: readonly Omit<SampleMessage, 'hoursAgo' | 'isRead'>[] = [
  {
    type: 4,
    typeName: '系统通知',
    title: '欢迎来到研习广场',
    text: '在这里可以带着命盘提问，也可以先看看别人怎么读盘。别人的生辰，请征得同意再贴出来。',
  },
  {
    type: 10,
    typeName: 'Vond币变动',
    title: '3,000 Vond币已到账',
    text: '新账号赠送的 3,000 Vond币已放入余额，可以用来发布付费话题，或打赏对你有帮助的回应。',
  },
];

/**
 * Hours in a day, so that ages can be written in days: `400 * DAY` is 9600 hours. That first
 * message names the certificate number and age that 云山 has in `people.ts`, so change them
 * together.
 */
const DAY = 24;

/** Messages of the sample researcher from before the sample topics. */
export const MESSAGES: readonly SampleMessage[] = [
  {
    type: 4,
    typeName: '系统通知',
    title: '证书已颁发',
    text: '恭喜通过中级研习者认证，证书号 VDL2-000217。现在可以回应付费话题了。',
    hoursAgo: 400 * DAY,
    isRead: true,
  },
  {
    type: 3,
    typeName: '结算',
    title: '结算已转账',
    text: '12,000 Vond币的结算已转到你的支付宝。',
    hoursAgo: 276 * DAY,
    isRead: true,
  },
  {
    type: 13,
    typeName: '收益调整',
    title: '话题收益扣回 900 Vond币',
    text: '一个话题的申诉成立，已扣回它带来的 900 Vond币。',
    hoursAgo: 270 * DAY,
    isRead: true,
  },
  {
    type: 12,
    typeName: '收益退回',
    title: '结算未通过，收益已退回',
    text: '20,000 Vond币已退回收益。支付宝实名与账号不一致，请更换后重新申请。',
    hoursAgo: 188 * DAY,
    isRead: true,
  },
  {
    type: 4,
    typeName: '系统通知',
    title: '收款账号已核验',
    text: '新绑定的支付宝与实名一致，可以重新申请结算了。',
    hoursAgo: 186 * DAY,
    isRead: true,
  },
  {
    type: 3,
    typeName: '结算',
    title: '结算审核通过',
    text: '15,000 Vond币的结算已通过审核，正在安排转账。',
    hoursAgo: 58 * DAY,
    isRead: true,
  },
  {
    type: 7,
    typeName: '话题状态',
    title: '邀请你的话题已撤回',
    text: '「搬家选哪一天」已由发起人撤回，不用再回应了。',
    hoursAgo: 33 * DAY,
    isRead: true,
  },
  {
    type: 3,
    typeName: '结算',
    title: '结算申请已提交',
    text: '10,000 Vond币的结算申请正在审核。',
    hoursAgo: 20 * DAY,
    isRead: true,
  },
  {
    type: 1,
    typeName: '打赏',
    title: '青萍打赏了你 1500 Vond币',
    text: '谢谢你在「流年化忌入财帛，要注意什么」里的回应。',
    hoursAgo: 15 * DAY,
    isRead: true,
  },
  {
    type: 11,
    typeName: '话题收益',
    title: '话题收益 3250 Vond币',
    text: '「庚金生于申月，用神怎么取」已结束，你的回应获得 3250 Vond币。',
    hoursAgo: 12 * DAY,
    isRead: true,
  },
  {
    type: 1,
    typeName: '打赏',
    title: '竹影打赏了你 2000 Vond币',
    text: '谢谢你在「夫妻宫空宫借星怎么看」里的回应。',
    hoursAgo: 9 * DAY,
  },
  {
    type: 1,
    typeName: '打赏',
    title: '北窗打赏了你 1500 Vond币',
    text: '谢谢你在「大限走到迁移宫，该不该换城市」里的回应。',
    hoursAgo: 6 * DAY,
  },
  {
    type: 11,
    typeName: '话题收益',
    title: '话题收益 2500 Vond币',
    text: '「命宫天机巨门，适合做研究吗」已结束，你的回应获得 2500 Vond币。',
    hoursAgo: 3 * DAY,
  },
];
