/** 先天: the trigrams in the order of Fu Xi. */
const XIANTIAN_GUA_NUM: ReadonlyMap<string, number> = new Map(
  [...'乾兑离震巽坎艮坤'].map((gua, i) => [gua, i + 1]),
);
/** 后天: the numbers of the Luo Shu. */
const HOUTIAN_GUA_NUM: ReadonlyMap<string, number> = new Map(
  [...'坎坤震巽中乾兑艮离'].map((gua, i) => [gua, i + 1]),
);
/** 河图: the numbers with which an element is born and completed. */
const HETU_WUXING_NUM: ReadonlyMap<string, readonly number[]> = new Map([
  ['水', [1, 6]],
  ['火', [2, 7]],
  ['木', [3, 8]],
  ['金', [4, 9]],
  ['土', [5, 10]],
]);

/**
 * The fields are optional and unknown, so that a palace from a damaged board, or even an empty
 * object, can be passed in without a check beforehand.
 */
interface PalacePlace {
  gua?: unknown;
  gong?: unknown;
  element?: unknown;
}

/**
 * A number is undefined when its table has no entry: 中 has the 后天 number 5 but no 先天 number. An
 * unknown element gives an empty heTu.
 */
interface PalaceNumbers {
  gua: string;
  gong: number;
  element: string;
  xianTian?: number;
  houTian?: number;
  heTu: readonly number[];
}

/**
 * Anything but a string becomes an empty text, which the tables do not contain. Trimming matters
 * because the lookups need the bare character.
 */
const trimmed = (value: unknown) => (typeof value === 'string' ? value.trim() : '');

function palaceNumbersOf(palace: PalacePlace): PalaceNumbers {
  const gua = trimmed(palace.gua);
  const element = trimmed(palace.element);
  return {
    gua,
    gong: Number.isFinite(palace.gong) ? Number(palace.gong) : Number.NaN,
    element,
    xianTian: XIANTIAN_GUA_NUM.get(gua),
    houTian: HOUTIAN_GUA_NUM.get(gua),
    heTu: HETU_WUXING_NUM.get(element) ?? [],
  };
}

export interface NumberRow {
  key: 'xianTian' | 'houTian' | 'heTu';
  label: string;
  short: string;
  value: string;
  note: string;
}

/** The three numbers of a palace, as texts. */
export function palaceNumberRowsOf(palace: PalacePlace): NumberRow[] {
  const { gua, element, xianTian, houTian, heTu } = palaceNumbersOf(palace);
  // The centre shows its number without the trigram, and trim removes the space that this leaves:
  // 中 gives 5, while 坎 gives 坎 1.
  const ofGua = (number: number | undefined) =>
    number === undefined ? '—' : `${gua === '中' ? '' : gua} ${number}`.trim();
  // There are three rows for any palace, in this order, with a dash where a value is missing. For
  // 坎 with 水 the values are 坎 6, 坎 1 and 水 1、6.
  return [
    {
      key: 'xianTian',
      label: '先天卦数',
      short: '先天',
      value: ofGua(xianTian),
      note:
        xianTian === undefined
          ? '先天八卦只配八宫，中宫无先天卦'
          : '伏羲八卦次序（乾一兑二离三震四巽五坎六艮七坤八）',
    },
    {
      key: 'houTian',
      label: '后天卦数',
      short: '后天',
      value: ofGua(houTian),
      note: '洛书九宫数，与本宫宫位数一致',
    },
    {
      key: 'heTu',
      label: '五行数（河图）',
      short: '河图',
      value: element ? `${element} ${heTu.join('、') || '—'}` : '—',
      note: '河图生成数（天一生水地六成之…）',
    },
  ];
}
