import type { RelayContext } from '@vondrel/bridge';
import { genderText } from '../../birth/personInput';
import { buildChatFacts } from '../../charts/ziwei/chatFacts';
import { type CaseCtx, dayText, momentText, studyCaseSystem } from '../cases/caseCtx';

/** Sent with a question that was asked without a chart beside a Zi Wei board. */
const ZIWEI_MARK_TEXT =
  '用户当前研习的是紫微斗数体系（本会话由紫微斗数命盘浮窗发起，非八字）：提问与回答请按紫微斗数体系口径（星曜/宫位/四化/格局/十二宫职等），不要混用八字（四柱/十神/五行旺衰等）体系术语与规则。';

export const ZIWEI_MARK: RelayContext = { systemType: 'ziwei', personalContext: ZIWEI_MARK_TEXT };

/** Names a chart. Stepped charts include the hour, to tell them from the person's own chart. */
function labelOf(studied: CaseCtx): string {
  const when = studied.isStepped ? momentText(studied) : dayText(studied);
  return `${studied.name}（${genderText(studied)}，${when}）`;
}
/** Names a hexagram or a board. Includes the time, because a user may cast several on one day. */
const castLabelOf = ({ name, bornDate }: CaseCtx): string => `${name}（${bornDate.slice(0, 16)}）`;

/** The time that the user looks at on the board; empty if none is picked. */
export const pickedTimeLine = ({ pickedTime }: CaseCtx): string =>
  pickedTime
    ? `用户在盘上选定的时间：${pickedTime}。本次提问里说「这一年」之类，指的就是选定的时间。`
    : '';

/**
 * The chart data that is sent with a question. Several charts are sent only for Zi Wei. Beside a
 * board there is only one chart, which needs no label.
 */
export function chartContext(cases: readonly CaseCtx[], isBesideBoard = false): RelayContext {
  const [main] = cases;
  if (!main) return {};
  const { name, qimenText, liuyaoText, baziFacts, baziText = '' } = main;
  switch (studyCaseSystem(main)) {
    case 'liuyao':
      return {
        docText: liuyaoText?.trim(),
        fateCode: `${castLabelOf(main)}六爻卦例`,
        personalContext: `${name}的六爻卦象`,
      };
    case 'qimen':
      return {
        docText: qimenText?.trim(),
        fateCode: `${castLabelOf(main)}奇门盘例`,
        personalContext: `${name}的奇门遁甲盘面`,
      };
    case 'bazi':
      return {
        fateCode: `${labelOf(main)}八字`,
        personalContext: `${name}的八字命盘（四柱 ${baziText}）`,
        systemType: 'bazi',
        chartFacts: baziFacts,
      };
    case 'ziwei':
      return ziweiContext(cases, isBesideBoard);
  }
}

function ziweiContext(cases: readonly CaseCtx[], isBesideBoard: boolean): RelayContext {
  const facts = cases.flatMap((studied) => {
    if (!studied.chart) return [];
    const own = buildChatFacts(studied.chart);
    return [isBesideBoard ? own : { ...own, caseName: labelOf(studied) }];
  });
  const names = cases.map(({ name }) => name).join('、');
  const isOne = cases.length === 1;
  return {
    fateCode: isOne ? cases.map(labelOf).join('') : `${names}（${cases.length} 张命盘）`,
    personalContext: isOne
      ? `${names}的紫微斗数命盘`
      : `${names}的紫微斗数命盘（共 ${cases.length} 张，可做合盘/双盘对比解读）`,
    systemType: 'ziwei',
    chartFacts: facts[0],
    ...(!isOne && { chartFactsList: facts }),
  };
}
