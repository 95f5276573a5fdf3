import { BRIGHT_STARS, StarLevelEnum, StarTypeEnum } from '@vondrel/engine';

/** The stars whose brightness the user may set, in the groups of their table. */
export const STAR_CATALOG = BRIGHT_STARS.map(({ code, name, starLevel, starType }) => ({
  code,
  name,
  group:
    starLevel === StarLevelEnum.ONE ? 'main' : starType === StarTypeEnum.MIDDLE ? 'other' : 'six',
}));
