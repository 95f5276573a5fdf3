export { Lunar, Solar } from './dates';
export { EightChar } from './eightChar';
export { JieQi, type TermMap } from './jieQi';
export { DaYun, LiuNian, LiuYue, Yun } from './luck';
export { LunarMonth, LunarYear } from './lunarYear';
export { hourGanZhiOf, LunarUtil } from './lunarUtil';
export { SolarMonth, SolarYear } from './solarMonth';
export { HIDDEN_GAN, TEN_GODS, type TenGodRecord, TenGodRouter } from './tenGod';
export { type LocalDateTime, LocalDateUtil } from './trueSolarTime';
export {
  type EightCharSearch,
  fastBaZiToSolar,
  formatEightChar,
  formatToDateDesc,
  getAge,
  getConstellation,
  getShengxiaoChar,
  momentsWith,
  parseDateTime,
  parseEightChar,
} from './dateUtil';
