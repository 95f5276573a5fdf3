import type { PanType } from '@vondrel/bridge';
import { readSetting } from '../../../settings/table';
import type { Settings } from '../../../settings/types';
import { panShowShen } from '../overlay';
import type { MingpanProps } from './Mingpan';

/** The marks that the user wants to see on a board of this style. */
export function boardMarksOf(settings: Settings, panType: PanType): Partial<MingpanProps> {
  return {
    showMingHua: panType === 'sanhe' || readSetting(settings, `mingpan.${panType}.showMingSihua`),
    showShen: panShowShen(settings, panType),
    showSanheLaiYin: readSetting(settings, 'mingpan.sanhe.showLaiYin'),
    showXiaoXian: readSetting(settings, 'mingpan.sanhe.showxiaoxian'),
  };
}
