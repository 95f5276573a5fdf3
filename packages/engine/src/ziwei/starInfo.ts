import type { OrEmpty } from '../core/utils';
import type { StarDecorateRecord } from './starDecorateTable';
import type { StarRecord } from './stars';

type Mark = OrEmpty<StarDecorateRecord>;

/** A star as it sits in one palace, with the transformations that reach it there. */
export class StarInfo {
  /** 庙旺得利平闲陷 */
  starStatus = '';
  /** 生年四化 */
  shengNianStarDecorate: Mark = {};
  /** 命宫四化 */
  mingStarDecorate: Mark = {};
  daXianStarDecorate: Mark = {};
  yearStarDecorate: Mark = {};
  monthStarDecorate: Mark = {};
  dayStarDecorate: Mark = {};
  hourStarDecorate: Mark = {};
  /** 离心自化: given by the stem of its own palace. */
  outterStarDecorate: Mark = {};
  /** 向心自化: given by the stem of the opposite palace. */
  innerStarDecorate: Mark = {};

  constructor(readonly star: StarRecord) {}
}
