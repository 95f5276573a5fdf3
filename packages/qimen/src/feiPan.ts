/*
 * Lays out a 飞盘 board. The palace of xunShouYi on the earth plate names the duty star and door;
 * the hour stem then gives the star's new palace and xunIndex the door's. From those two palaces
 * fly deals out each layer along its own path, which the flags can turn forward.
 */
import { type GongMap, invertDiPan } from './diPan';
import { modulo } from './ganZhi';
import {
  feiBuOrder,
  JIU_MEN_ORDER_9,
  JIU_XING_ORDER,
  jiuShenOrderOf,
  QI_YI_ORDER,
} from './palaces';
import type { PanInput, PanResult } from './plate';
import type { FeiPanFlags } from './types';

/** The names from `first` on, one in each palace of the path. */
function fly(path: readonly number[], names: readonly string[], first: string): GongMap {
  // Names wrap round: with nine names and a start of 7, the third palace gets index 9 modulo 9,
  // the first name.
  const start = names.indexOf(first);
  return Object.fromEntries(
    path.map((gong, i) => [gong, names[modulo(start + i, names.length)] ?? '']),
  );
}

/**
 * 飞盘: every layer flies through all nine palaces, the centre among them. That stars and stems
 * part in 阴遁 is meant (docs/rules-of-the-craft.md).
 */
export function calcFeiPan(
  input: Pick<PanInput, 'dun' | 'diPan' | 'xunShouYi' | 'hourGan' | 'xunIndex'>,
  flags: Partial<FeiPanFlags> = {},
): PanResult {
  const { dun, diPan, xunShouYi, hourGan } = input;
  const { centerMenIn = true } = flags;
  const gongOf = invertDiPan(diPan);
  const xunShouGong = gongOf.get(xunShouYi) ?? 5;
  // 甲 hides under xunShouYi, so in its hours the duty star stays at home.
  const fuGong = hourGan === '甲' ? xunShouGong : (gongOf.get(hourGan) ?? xunShouGong);
  const xing = JIU_XING_ORDER[xunShouGong - 1] ?? '';
  const men = JIU_MEN_ORDER_9[xunShouGong - 1] ?? '';

  const menWalk = feiBuOrder(xunShouGong, dun, flags.menForward);
  // xunIndex counts from 1, and the tenth hour returns to step 0.
  const menGong = menWalk[(input.xunIndex - 1) % 9] ?? xunShouGong;
  // Without the centre, fly could neither find 中门 among the names nor start in palace 5.
  if (!centerMenIn && (men === '中门' || menGong === 5)) {
    throw new Error(
      '[qimen] 这一时辰的值使为中门或落在中 5 宫，而「中门参与飞宫」已关，八门无从排布；请换一个时辰，或在设置里开启「中门参与飞宫」',
    );
  }
  const menPath = feiBuOrder(menGong, dun, flags.menForward);

  return {
    jiGong: undefined,
    zhiFu: { xing, yuanGong: xunShouGong, luoGong: fuGong },
    zhiShi: { men, yuanGong: xunShouGong, luoGong: menGong },
    tianGanAt: fly(feiBuOrder(fuGong, dun, flags.tianGanForward), QI_YI_ORDER, xunShouYi),
    xingAt: fly(feiBuOrder(fuGong, dun, flags.xingForward), JIU_XING_ORDER, xing),
    menAt: centerMenIn
      ? fly(menPath, JIU_MEN_ORDER_9, men)
      : fly(
          menPath.filter((gong) => gong !== 5),
          JIU_MEN_ORDER_9.filter((name) => name !== '中门'),
          men,
        ),
    shenAt: fly(feiBuOrder(fuGong, dun, flags.shenForward), jiuShenOrderOf(dun), '值符'),
  };
}
