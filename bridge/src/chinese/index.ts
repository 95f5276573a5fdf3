export { HAN } from './convert';
export { inSimplified, isSameName, keywordPattern, textFinder, writingsOf } from './search';
export { shownInTraditional, withNames } from './shown';
