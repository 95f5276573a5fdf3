/*
 * Turns the engine's palaces, stars and decades into the plain objects of `ChartData`.
 * `readChartData` reads each palace twice, in full through `readPalace` and in short through
 * `readBrief`, takes the decades from the map sorted by age and leaves the centre to `readCenter`.
 * Tables keyed by layer let one piece of code read the natal, decade, year, month, day and hour
 * values. On the way, many empty or zero values of the engine become null, and most transformation
 * codes become `Hua` names.
 */
import {
  type ArrangeChartFactory,
  type CharType,
  type Palace,
  PalaceLayerEnum,
  type StarDecorateRecord,
  type StarInfo,
  StarTypeEnum,
} from '@vondrel/engine';
import { GRID_POS } from './branches';
import { readCenter } from './readCenter';
import { statusFor } from './miaowang';
import { huaOfCode } from './overlay';
import type { PersonInput } from '../../birth/types';
import type {
  ChartData,
  ChartDaxian,
  ChartPalace,
  ChartStar,
  Hua,
  LayerKey,
  LayerState,
  LiuYaoStar,
  MiaoWangMap,
  PalaceBrief,
  StarHuaCode,
} from './types';
import type { PlateSettings } from '../../settings/types';

/**
 * Listed from the natal layer down to the hour; `LAYER_KEYS` takes its order from here.
 */
const LAYER_ENUM: Readonly<Record<LayerKey, PalaceLayerEnum>> = {
  benming: PalaceLayerEnum.BEN_MING,
  daxian: PalaceLayerEnum.DA_XIAN,
  liunian: PalaceLayerEnum.LIU_NIAN,
  liuyue: PalaceLayerEnum.LIU_YUE,
  liuri: PalaceLayerEnum.LIU_RI,
  liushi: PalaceLayerEnum.LIU_SHI,
};

/**
 * `Object.keys` keeps the written order for such keys, so loops over it go from the natal layer to
 * the deepest.
 */
const LAYER_KEYS = Object.keys(LAYER_ENUM) as LayerKey[];

/** Only the first six stars of a palace have a row for their transformations. */
const HUA_ROWS = 6;

/**
 * Borrowed from the birth-year field; the fields of the other layers have to fit the same type.
 */
type Decorate = StarInfo['shengNianStarDecorate'];

/**
 * Where a star keeps its transformation for each layer. A new `LayerKey` does not compile until it
 * has an entry here, in `LAYER_ENUM` and in `nameInLayer`.
 */
const decorateOfLayer: Readonly<Record<LayerKey, (star: StarInfo) => Decorate>> = {
  benming: (star) => star.shengNianStarDecorate,
  daxian: (star) => star.daXianStarDecorate,
  liunian: (star) => star.yearStarDecorate,
  liuyue: (star) => star.monthStarDecorate,
  liuri: (star) => star.dayStarDecorate,
  liushi: (star) => star.hourStarDecorate,
};

/**
 * The method that gives the name may be absent, hence the optional calls; the result is then
 * undefined, which `readLayerName` turns into null.
 */
const nameInLayer: Readonly<Record<LayerKey, (palace: Palace) => string | undefined>> = {
  benming: (palace) => palace.benmingPalaceName.benMingName?.(),
  daxian: (palace) => palace.daxianPalaceName.daXianName?.(),
  liunian: (palace) => palace.liunianPalaceName.liuNianName?.(),
  liuyue: (palace) => palace.liuyuePalaceName.liuYueName?.(),
  liuri: (palace) => palace.liuriPalaceName.liuRiName?.(),
  liushi: (palace) => palace.liushiPalaceName.liuShiName?.(),
};

/**
 * The code has to be tested first: `huaOfCode` turns anything unknown into `lu`, so a star without
 * a transformation would show 禄.
 */
const huaOf = (decorate: Decorate): Hua | null => (decorate.code ? huaOfCode(decorate.code) : null);

/**
 * Position i belongs to star i of `mainStars`, with null for a star that is not transformed. A
 * palace of two stars gives two entries, one of eight gives six.
 */
function readHuaList(palace: Palace, layer: LayerKey): (Hua | null)[] {
  return palace.starInfoList.slice(0, HUA_ROWS).map((star) => huaOf(decorateOfLayer[layer](star)));
}

/** The palace's name in a layer; null while that layer is not laid. */
function readLayerName(palace: Palace, layer: LayerKey): string | null {
  // `||` rather than `??`, so that an empty name also counts as not laid.
  return nameInLayer[layer](palace) || null;
}

/** The flowing stars of every layer down to the given one. */
function readLiuYao(palace: Palace, deepest: PalaceLayerEnum): LiuYaoStar[] {
  // Compares the numbers of the enum: for `liunian` the layers 0, 1 and 2 pass and the month, day
  // and hour are left out. A layer without an entry in the map adds nothing.
  return LAYER_KEYS.map((key) => LAYER_ENUM[key])
    .filter((layer) => layer <= deepest)
    .flatMap((layer) =>
      (palace.liuYaoMap.get(layer) ?? []).map((star) => ({ layer, name: star.desc(layer) })),
    );
}

/**
 * The level is raised by one, so the engine's 0 becomes 1, the level by which `mainStarsOf` finds
 * the main stars.
 */
function readStar(info: StarInfo, palace: Palace, miaoWang: MiaoWangMap): ChartStar {
  const { code, name, starLevel, starType } = info.star;
  const hua = huaOf(info.shengNianStarDecorate);
  const star: ChartStar = {
    name,
    level: starLevel + 1,
    type:
      starType === StarTypeEnum.JI ? 'ji' : starType === StarTypeEnum.XIONG ? 'xiong' : 'middle',
    // An empty entry of the user's table hides the brightness; only a missing one asks the engine.
    status: statusFor(miaoWang, code, palace.dizhi.name) ?? (info.starStatus || null),
    code,
  };
  // Leaves the key `hua` out altogether when there is no transformation, as the optional field of
  // `ChartStar` expects.
  return hua ? { ...star, hua } : star;
}

/**
 * Keeps the engine's letter instead of a `Hua`; `zihuaLinesOf` translates it later.
 */
const pair = (star: { name: string }, decorate: StarDecorateRecord): StarHuaCode => ({
  star: star.name,
  code: decorate.code,
});

/**
 * `layer` decides only how deep the flowing stars go. Names and transformations are read for all
 * six layers, whichever is shown.
 */
function readPalace(palace: Palace, layer: LayerState, miaoWang: MiaoWangMap): ChartPalace {
  const dizhi = palace.dizhi.name;
  // An unknown branch gets cell 0, 0, which lies outside the board's 1 to 4.
  const [gridCol, gridRow] = GRID_POS[dizhi] ?? [0, 0];
  const name = palace.benmingPalaceName.name ?? '';
  const mainStars = palace.starInfoList.map((info) => readStar(info, palace, miaoWang));
  const layerName: ChartPalace['layerName'] = {};
  // Only names that exist are stored, so a missing key means that the layer is not laid.
  // `daxianName`, `liunianPalaceName` and `liuyuePalaceName` below are taken from here and agree
  // with it.
  for (const key of LAYER_KEYS) {
    const text = readLayerName(palace, key);
    if (text) layerName[key] = text;
  }
  const month = palace.palaceShowLiuyue;
  // Null when the palace shows no month; `liuyueShow` then becomes null too instead of a text with
  // a missing part.
  const monthGanZhi = month.getGanZhiDesc?.() || null;
  return {
    dizhi,
    ganzhi: palace.getGanZhiDesc(),
    name,
    shen: palace.shen,
    ming: name === '命宫',
    gridCol,
    gridRow,
    mainStars,
    subStars: mainStars.filter((star) => star.level >= 4).map((star) => star.name),
    ageRange: palace.starAge > 0 ? `${palace.starAge}-${palace.endAge}` : null,
    daxianName: layerName.daxian ?? null,
    laiYin: palace.laiYin,
    shengNianHua: readHuaList(palace, 'benming'),
    mingHua: palace.starInfoList.slice(0, HUA_ROWS).map((info) => huaOf(info.mingStarDecorate)),
    boshiStar: palace.boshiStar.name ?? null,
    jiangQianStar: palace.jiangQianStar.name ?? null,
    liunianStar: palace.liunianStar.name ?? null,
    zhangSheng: palace.zhangSheng.desc?.() || null,
    xiaoXianName: palace.xiaoXianPalaceName.xiaoXianName?.() || null,
    ...readZihua(palace),
    zihuaInnerNamed: [...palace.innerStarDecorateMap].flatMap(([star, decorates]) =>
      decorates.map((decorate) => pair(star, decorate)),
    ),
    hua: {
      benming: readHuaList(palace, 'benming'),
      daxian: readHuaList(palace, 'daxian'),
      liunian: readHuaList(palace, 'liunian'),
      liuyue: readHuaList(palace, 'liuyue'),
      liuri: readHuaList(palace, 'liuri'),
      liushi: readHuaList(palace, 'liushi'),
    },
    layerName,
    liuYao: readLiuYao(palace, LAYER_ENUM[layer.layer]),
    liunianAges: palace.palaceAgeList.slice(0, 5),
    xiaoXianAges: palace.xiaoXian.slice(0, 5),
    liuyueGanZhi: monthGanZhi,
    liuyueShow: monthGanZhi && `${month.cnMonth}·${monthGanZhi}`,
    currentDaXian: palace.currentDaXian,
    palaceShowYear: palace.palaceShowYear || null,
    palaceShowAge: palace.palaceShowAge || null,
    liunianPalaceName: layerName.liunian ?? null,
    liuyuePalaceName: layerName.liuyue ?? null,
    palaceShowLiuYueDesc: month.getShowMonthCn?.() || null,
  };
}

/**
 * Shared by `readPalace` and `readBrief`, so both give the same self-transformations. The inner
 * ones are codes alone, the outer ones also name their star.
 */
function readZihua(palace: Palace): Pick<PalaceBrief, 'zihuaInner' | 'zihuaOuter'> {
  return {
    zihuaInner: palace.sendInnerStarDecorate.map((decorate) => decorate.code),
    zihuaOuter: [...palace.outerStarDecorateMap].map(([star, decorate]) => pair(star, decorate)),
  };
}

/**
 * Lists the names of all stars in the palace, without a limit of six.
 */
function readBrief(palace: Palace): PalaceBrief {
  return {
    dizhi: palace.dizhi.name,
    tianGan: palace.tianGan.name ?? '',
    starNames: palace.starInfoList.map((info) => info.star.name),
    ...readZihua(palace),
  };
}

/**
 * `position` is the index in the map sorted by age. `idx` is one more than the `daxianIdx` of a
 * `LayerState`: the decade 16-25 has `idx` 2 and is chosen with 1.
 */
function readDaxian(palace: Palace, position: number): ChartDaxian {
  return {
    idx: position + 1,
    age: `${palace.starAge}-${palace.endAge}`,
    ganzhi: palace.getGanZhiDesc(),
    name: palace.benmingPalaceName.name ?? '',
    dizhi: palace.dizhi.name,
    years: positive(palace.daxian.yearList),
  };
}

/**
 * Drops years of 0 and below; a missing list gives an empty one.
 */
const positive = (years: readonly number[] = []): number[] => years.filter((year) => year > 0);

/**
 * Copies the chart that the engine holds at this moment into plain data. Only `arrange.ts` may call
 * this: at any other time the engine may hold another person's chart.
 */
export function readChartData(
  factory: ArrangeChartFactory,
  person: PersonInput,
  charType: CharType,
  layer: LayerState,
  miaoWang: MiaoWangMap,
  rules: PlateSettings,
): ChartData {
  // Copied into an array because the iterator of a map can be run through only once, and the
  // palaces are needed twice below.
  const palaces = [...factory.getPalaceMap().values()];
  // Nothing here lays `layer` on the engine or applies `rules` to the palaces. The caller has to
  // pass the values with which the chart was arranged, or the stored ones will not match the data.
  return {
    person,
    panType: charType,
    palaces: palaces.map((palace) => readPalace(palace, layer, miaoWang)),
    palaceBrief: palaces.map(readBrief),
    daxian: [...factory.getPalaceSortMap().values()].map(readDaxian),
    tongXianYears: positive(factory.getTongXian().yearList),
    center: readCenter(factory, person, rules),
    layer,
    rules,
  };
}
