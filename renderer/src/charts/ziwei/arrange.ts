import {
  ArrangeChartFactory,
  CharType,
  LunarMonth,
  ObjectUtil,
  PalaceLayerEnum,
  present,
} from '@vondrel/engine';
import { buildInput } from '../../birth/birthInput';
import { ensureEngineInit } from '../engineConfig';
import { readChartData } from './readChart';
import type { PersonInput } from '../../birth/types';
import { type ChartData, DEFAULT_LAYER, type LayerState, type MiaoWangMap } from './types';
import type { PlateSettings } from '../../settings/types';

/*
 * The engine holds one chart for the whole page, and time layers are laid on whatever chart it
 * holds. So each call here arranges its chart, lays the layers and copies the result without a
 * pause: callers see neither another person's palaces nor traces of an earlier layer.
 */

function arrange(person: PersonInput, charType: CharType): ArrangeChartFactory {
  const input = buildInput(person);
  const factory = ArrangeChartFactory.getInstance();
  factory.initPalace(PalaceLayerEnum.BEN_MING);
  factory.arrangeChart(charType, input);
  // The engine ends with the current decade laid, whose 岁前 and 将前 differ from those of the birth.
  factory.resetBenming(present(factory.getBenmingPalace()).dizhi);
  return factory;
}

/** The natal chart of a person. Birth data that the calendar refuses throw. */
export function buildChart(
  person: PersonInput,
  charType: CharType = CharType.SIHUA,
  rules: PlateSettings = {},
  miaoWang: MiaoWangMap = {},
): ChartData {
  ensureEngineInit(rules);
  const factory = arrange(person, charType);
  return readChartData(factory, person, charType, DEFAULT_LAYER, miaoWang, rules);
}

/** The same chart with the selected time layer, which is laid by the rules of the chart. */
export function applyChartLayer(
  chart: ChartData,
  layer: LayerState,
  miaoWang: MiaoWangMap = {},
): ChartData {
  const { person, panType, rules } = chart;
  ensureEngineInit(rules);
  const factory = arrange(person, panType);
  const laid = { ...layer, liuri: existingDay(layer) };
  layLayers(factory, chart, laid);
  return readChartData(factory, person, panType, laid, miaoWang, rules);
}

/** The page offers thirty days for every month. The 30th of a short one shows the 29th. */
function existingDay({ liunianYear: year, liuyue: month, liuri: day }: LayerState): number | null {
  if (year === null || month === null || day === null) return day;
  return Math.min(day, LunarMonth.fromYm(year, month)?.getDayCount() ?? 30);
}

const DEPTH = { benming: 0, daxian: 1, liunian: 2, liuyue: 3, liuri: 4, liushi: 5 } as const;

/** Lays every layer down to the selected one. Stops at a choice that the chart does not have. */
function layLayers(factory: ArrangeChartFactory, chart: ChartData, layer: LayerState): void {
  const depth = DEPTH[layer.layer];
  const { daxianIdx, liunianYear: year, liuyue: month } = layer;

  if (depth >= DEPTH.daxian && daxianIdx !== null) {
    const ming = present(factory.getBenmingPalace()).dizhi.name;
    const dizhi = daxianIdx === -1 ? ming : chart.daxian[daxianIdx]?.dizhi;
    const palace = factory.findPalace((each) => each.dizhi.name === dizhi);
    if (ObjectUtil.isNull(palace)) return;
    factory.arrangeDaxian(palace.dizhi);
  }

  if (depth < DEPTH.liunian || year === null) return;
  const yearPalace = factory.findPalaceByYear(year);
  if (ObjectUtil.isNull(yearPalace)) return;
  factory.arrangeLiunian(yearPalace, year, daxianIdx !== null);

  if (depth < DEPTH.liuyue || month === null) return;
  const monthPalace = factory.findPalaceByMonth(month);
  if (ObjectUtil.isNull(monthPalace)) return;
  factory.arrangeLiuyue(monthPalace, month);

  if (depth < DEPTH.liuri || (layer.layer === 'liuri' && layer.liuri === null)) return;
  const day = layer.liuri ?? 1;
  const dayPalace = factory.findPalaceByDay(day);
  if (ObjectUtil.isNull(dayPalace)) return;
  factory.arrangeLiuri(dayPalace, year, month, day);

  if (depth < DEPTH.liushi || layer.liushi === null) return;
  const hourPalace = factory.findPalaceByHour(layer.liushi);
  if (ObjectUtil.isNull(hourPalace)) return;
  factory.arrangeLiushi(hourPalace, year, month, day);
}
