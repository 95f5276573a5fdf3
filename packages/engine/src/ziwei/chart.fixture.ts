/*
 * Sets up and reads charts for the tests. `configure` loads the settings, a birth helper makes the
 * input, `arrange` lays the chart on new palaces, and the readers at the end find palaces or turn
 * them into short strings that are easy to compare. The settings and the chart are shared single
 * instances, so a further call of `configure` or `arrange` replaces what the former one left.
 */
import { CharConfig, CharType } from '../core/charConfig';
import { DizhiCollection, type DizhiRecord } from '../core/dizhi';
import { GenderEnum } from '../core/enums';
import { present } from '../core/utils';
import { createDefaultUserConfig, type UserConfig } from '../core/userConfig';
import { ArrangeChartFactory } from './arrangeChartFactory';
import type { ChartPalaces } from './chartPalaces';
import { InputInfo } from './inputInfo';
import type { Palace } from './palace';
import { PalaceLayerEnum } from './palaceLayer';
import { StarDecorateTable } from './starDecorateTable';

/** Configures the engine with the default record, after changes to it. */
export function configure(change: (userConfig: UserConfig) => void = () => {}): void {
  const userConfig = createDefaultUserConfig();
  change(userConfig);
  const config = CharConfig.getInstance().initCharConfig(userConfig);
  // The decoration table is a shared instance of its own, so it is refilled here from the config
  // just built.
  StarDecorateTable.getInstance().putNewStarDecorateTable(
    config.ziweiCharConfig.starDecorateConfig,
  );
}

export const lunarBirth = (
  [year, month, day, hour, minute = 0]: readonly number[],
  gender = GenderEnum.MAIL,
): InputInfo => {
  const input = new InputInfo();
  input.gender = gender;
  // A negative month means a leap month: -6 is passed on as 6 with the leap flag set.
  const lunarMonth = present(month);
  input.setLunarDate(
    present(year),
    Math.abs(lunarMonth),
    present(day),
    present(hour),
    minute,
    lunarMonth < 0,
  );
  return input;
};

export const solarBirth = (
  [year, month, day, hour, minute = 0]: readonly number[],
  gender = GenderEnum.MAIL,
): InputInfo => {
  const input = new InputInfo();
  input.gender = gender;
  input.setSolarDate(present(year), present(month), present(day), present(hour), minute);
  return input;
};

export function arrange(input: InputInfo, charType = CharType.SANHE): ArrangeChartFactory {
  const chart = ArrangeChartFactory.getInstance();
  // Has to come first: an arrangement only adds to the palaces, so old ones would keep what the
  // previous chart put there.
  chart.initPalace(PalaceLayerEnum.BEN_MING);
  chart.arrangeChart(charType, input);
  return chart;
}

/**
 * Throws for an unknown name, so a mistyped branch fails at once.
 */
export const branch = (name: string): DizhiRecord =>
  present(DizhiCollection.fetchDizhiByName(name));

export const palaceOf = (chart: ChartPalaces, name: string): Palace => chart.palaceAt(branch(name));

/** The branches on which a star stands, such as 申寅 for two 天马. */
export const placeOf = (chart: ChartPalaces, star: string): string =>
  [...chart.palaceMap.values()]
    .filter(({ starInfoList }) => starInfoList.some((info) => info.star.name === star))
    .map(({ dizhi }) => dizhi.name)
    .join('');

/** What each palace shows, one word per branch from 子 to 亥. */
export const around = (chart: ChartPalaces, show: (palace: Palace) => unknown): string =>
  [...chart.palaceMap.values()].map(show).join(' ');
