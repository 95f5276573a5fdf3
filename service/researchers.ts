/**
 * Names the levels and builds the query that lists researchers with their figures. The stored
 * counts of a researcher are combined with answers and tips summed at query time, through SQL
 * fragments that refer to `account` and `researcher` of the outer query.
 */
export const LEVEL_NAMES: Readonly<Record<string, string>> = {
  L1: '初级研习者',
  L2: '中级研习者',
  L3: '高级研习者',
  L4: '资深研习者',
};

/**
 * Leaves out answers to one's own topic, replies to other responses and rows marked as deleted.
 */
const ANSWERS = `from response join topic on topic.consultNo = response.consultNo
  where userId = account.id and askerId <> userId and parentResponseId is null and deleted = 0`;
/**
 * The number of judged answers. `researcher.responseCount` stands for earlier ones, whose topics
 * are not stored.
 */
const JUDGED = `researcher.responseCount + (select count(recognition) ${ANSWERS})`;
/**
 * Percent times count: 10 earlier answers at 90 and 2 judged ones, 1 of them approved, give 900 +
 * 100 = 1000, and 1000 / 12 rounds to 83.
 */
const APPROVED = `researcher.responseCount * approvalRate
  + 100 * (select count(*) ${ANSWERS} and recognition in ('APPROVED', 'PARTIAL'))`;

/**
 * Without judged answers `nullif` makes the divisor null, and `coalesce` then gives 0.
 */
export const RESEARCHERS = `
  select account.id as userId, nickname, avatarUrl, levelDisplay, levelDisplay as levelCode,
    levelName, certNo, certDate, studyFields, abilityTags,
    substr(account.createTime, 1, 10) as joinDate,
    researcher.responseCount + (select count(*) ${ANSWERS}) as responseCount,
    coalesce(round(1.0 * (${APPROVED}) / nullif(${JUDGED}, 0)), 0) as approvalRate,
    (select coalesce(sum(tipPart), 0) from coin_move
     where accountId = account.id and transType in ('EARN_TIP', 'REVERSE_TIP')) as totalTip
  from researcher join account on account.id = researcher.accountId`;
