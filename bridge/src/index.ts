import type { Desk } from './desk';

declare global {
  /** Installed before the page's own code runs. */
  const desk: Desk;
}

export { answerLines, endedText, FENCE, FENCE_END } from './answerLines';
export { BROKE_OFF, bookTitle, ensureBookDisclaimer, questionIn, withSkill } from './answerTexts';
export { API_BASES, KB_BASE } from './apiBases';
export type { ApiEnv } from './apiBases';
export type { Unsubscribe } from './declare';
export type { Form } from './forms';
export { operations } from './operations';
export { PICTURE_DENSITY } from './operations/capture';
export { CASES_LISTED } from './operations/cases';
export { FOR_ACCOUNT } from './desk';
export type { Desk, Group, Operations, Versions } from './desk';
export { errMsg, isNetworkFailure } from './errMsg';
export { escapeHtml } from './escapeHtml';
export { fmtArg } from './fmtArg';
export type { Events, FromPage, Handler, Handlers } from './handlers';
export { isRecord } from './isRecord';
export { isWebAddress } from './isWebAddress';
export { SHARE_WEBSITE_URL } from './product';
export type * from './records';
export { packManifest } from './records/packs';
export { BIRTH_FIELDS } from './records/persons';
export type * from './results';
export { service } from './service';
export { envelope } from './service/envelope';
export type * from './service';
export { twoDigits } from './twoDigits';
