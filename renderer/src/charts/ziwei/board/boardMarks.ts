import type { PanType } from '@vondrel/bridge';
import { readSetting } from '../../../settings/table';
import type { Settings } from '../../../settings/types';
import { panShowShen } from '../overlay';

export type BoardMarks = ReturnType<typeof boardMarksOf>;

/** The marks that the user wants to see on a board of this style. Every palace gets them all. */
export function boardMarksOf(settings: Settings, panType: PanType) {
  const huaStyle = panType === 'feixing' ? panType : 'sihua';
  return {
    showMingHua: panType === 'sanhe' || readSetting(settings, `mingpan.${panType}.showMingSihua`),
    showShen: panShowShen(settings, panType),
    showSanheLaiYin: readSetting(settings, 'mingpan.sanhe.showLaiYin'),
    showXiaoXian: readSetting(settings, 'mingpan.sanhe.showxiaoxian'),
    /** How the transformations are written. */
    shengNianMark: readSetting(settings, `mingpan.${huaStyle}.shengNianMark`),
  };
}
