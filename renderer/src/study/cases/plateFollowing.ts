import type { CaseCtx } from './caseCtx';

const SEPARATOR = '\u0001';

/**
 * Returns a key that identifies a board. For a hexagram or a qimen board, it changes with the
 * facts.
 */
export function plateKeyOf(studied: CaseCtx | null | undefined): string {
  if (!studied) return '';
  const { system = '', uid = '', name, bornDate, qimenText, liuyaoText, chart } = studied;
  const head = [system, uid, name, bornDate];
  const text = qimenText || liuyaoText;
  const kind = text ? (qimenText ? 'qimen' : 'liuyao') : system;
  const content = text ? [text.length, shortHash(text)] : [chart?.panType ?? ''];
  return [kind, ...head, ...content].join(SEPARATOR);
}

export function shortHash(text: string): string {
  let hash = 5381;
  for (let i = 0; i < text.length; i++) hash = (Math.imul(hash, 33) + text.charCodeAt(i)) >>> 0;
  return hash.toString(36);
}

export interface DecidePanelResetInput {
  /** The id of the tab beside the panel. */
  plateId: string | undefined;
  lastPlateId: string | undefined;
  /** `plateKeyOf` for the board that the tab shows now. */
  currentKey: string;
  lastKey: string;
  /** The panel was opened with a chart by its intent. */
  intentBound: boolean;
  /** The user removed the board from the conversation. */
  userUnbound: boolean;
}

interface PanelReset {
  /** Another tab was opened: start a new conversation about its board. */
  newSession: boolean;
  /** The same tab shows another board: continue the conversation with that one. */
  rebind: boolean;
  nextPlateId: string | undefined;
  nextKey: string;
}

/** Decides how a conversation reacts when the board beside it changes. */
export function decidePanelReset(input: DecidePanelResetInput): PanelReset {
  const { plateId: nextPlateId, lastPlateId, currentKey, lastKey } = input;
  const isFirst = lastPlateId === undefined && lastKey === '';
  if (isFirst && input.intentBound) {
    return { newSession: false, rebind: false, nextPlateId, nextKey: currentKey };
  }
  if (nextPlateId !== lastPlateId) {
    return { newSession: true, rebind: true, nextPlateId, nextKey: currentKey };
  }
  const isOther = currentKey !== '' && currentKey !== lastKey;
  return {
    newSession: false,
    rebind: isOther && !input.userUnbound,
    nextPlateId,
    nextKey: isOther ? currentKey : lastKey,
  };
}
