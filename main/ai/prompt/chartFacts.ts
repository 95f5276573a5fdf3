/*
 * Puts the chart facts into the prompt as JSON, below a heading for the chart system and a note on
 * how to read them.
 */
import type { RelayContext } from '@vondrel/bridge';
import { systemProfile } from './systemProfile';

const READING_NOTE =
  '（直连通道不做宫干四化归并，也不做飞化归一化：以下是客户端给出的原始命盘事实，请自行判断。没有列出的干支、星曜与宫位不得臆造。' +
  '`today` 是当前公历日期；`currentDaxian` 是当前大限，已按其覆盖的公历年份定位，直接使用即可，不要再换算虚岁或周岁，其起止年龄为虚岁；' +
  '`bazi` 的 `currentDayun` 与 `currentLiunian` 是当前大运与流年，定位方式相同，直接使用即可，其起止年龄也是虚岁。）';

/** The facts of the charts as the page computed them; null when the question has none. */
export function buildChartFactsBlock({
  systemType,
  chartFacts,
  chartFactsList,
}: RelayContext): string | null {
  // A list that isn't empty wins over the single chart.
  const facts = chartFactsList?.length ? chartFactsList : chartFacts ? [chartFacts] : [];
  if (facts.length === 0) return null;
  // One chart is written as a bare object, several as an array.
  const payload = JSON.stringify(facts.length === 1 ? facts[0] : facts);
  const heading = `【${systemProfile(systemType).name}结构化事实（原始数据）】`;
  return `${heading}\n${READING_NOTE}\n${payload}`;
}
