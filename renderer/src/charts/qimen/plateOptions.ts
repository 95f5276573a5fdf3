import { qimenOn, type QimenSwitchKey, sameValue } from '@vondrel/qimen';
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

/** Returns the same object until a switch of the board changes. */
export function plateOptionsOf(settings: Settings): QimenPlateOptions {
  const on = (key: QimenSwitchKey) => qimenOn(settings, key);
  const options: QimenPlateOptions = {
    anGan: on('qimen.board.anGan'),
    anZhi: on('qimen.showAnZhi'),
    wangShuai: on('qimen.showWangShuai'),
    palaceColor: on('qimen.palaceColor'),
    wuxingColor: on('qimen.wuxingColor'),
    gongTip: on('qimen.showGongTip'),
    gua: on('qimen.showGua'),
    diZhi: on('qimen.showDiZhi'),
    gongHover: on('qimen.gongHover'),
    changSheng: on('qimen.showChangSheng'),
    menGongPo: on('qimen.showMenGongPo'),
    fullName: on('qimen.palaceHintFullName'),
    jiLine: on('qimen.board.showJiLine'),
  };
  if (!kept || !sameValue(kept, options)) kept = options;
  return kept;
}
