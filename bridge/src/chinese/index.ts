export { HAN } from './convert';
export { isSameName, keywordPattern, textFinder, writingsOf } from './search';
export { shownInTraditional, withNames } from './shown';
