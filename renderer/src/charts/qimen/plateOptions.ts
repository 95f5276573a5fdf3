import { QIMEN_SETTING_KEYS as KEYS, qimenOn, sameValue } from '@vondrel/qimen';
import type { Settings } from '../../settings/types';

/** What a board shows. None of it changes how the board is cast. */
export interface QimenPlateOptions {
  anGan: boolean;
  anZhi: boolean;
  wangShuai: boolean;
  /** Palaces tinted with the skin's colour. */
  palaceColor: boolean;
  wuxingColor: boolean;
  /** Direction and element after the trigram. */
  gongTip: boolean;
  gua: boolean;
  diZhi: boolean;
  gongHover: boolean;
  changSheng: boolean;
  menGongPo: boolean;
  fullName: boolean;
  /** The line between the centre and the palace it lodges with. */
  jiLine: boolean;
}

let kept: QimenPlateOptions | undefined;

/** The same object for as long as no switch of the board changes. */
export function plateOptionsOf(settings: Settings): QimenPlateOptions {
  const on = (key: string) => qimenOn(settings, key, '1');
  const off = (key: string) => qimenOn(settings, key, '0');
  const options: QimenPlateOptions = {
    anGan: on(KEYS.boardAnGan),
    anZhi: off(KEYS.showAnZhi),
    wangShuai: on(KEYS.showWangShuai),
    palaceColor: on(KEYS.palaceColor),
    wuxingColor: on(KEYS.wuxingColor),
    gongTip: off(KEYS.showGongTip),
    gua: on(KEYS.showGua),
    diZhi: on(KEYS.showDiZhi),
    gongHover: on(KEYS.gongHover),
    changSheng: off(KEYS.showChangSheng),
    menGongPo: on(KEYS.showMenGongPo),
    fullName: on(KEYS.palaceHintFullName),
    jiLine: off(KEYS.boardShowJiLine),
  };
  if (!kept || !sameValue(kept, options)) kept = options;
  return kept;
}
