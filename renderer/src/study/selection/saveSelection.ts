/*
 * Stores selected text as a note through `desk.kb.saveEntry`, with a title taken from its first
 * line. A failed save rejects, which leaves the message to the caller.
 */
import { headOf } from '../../lib/cutText';

export interface SelectionSource {
  source?: string;
  refId?: string;
  section?: string;
  tags?: string;
  /** The start of the note's title. */
  titlePrefix?: string;
}

export async function saveSelection(text: string, from: SelectionSource = {}): Promise<void> {
  const { source = 'studysel', refId = '', section = '', tags = 'AI解读摘录', titlePrefix } = from;
  const body = text.trim();
  const random = Math.floor(Math.random() * 36 ** 6);
  await desk.kb.saveEntry({
    id: `note_sel_${Date.now().toString(36)}_${random.toString(36).padStart(6, '0')}`,
    level: 'self',
    source,
    refId,
    section,
    title: titleOf(body, titlePrefix),
    body,
    tags,
    fateUid: '',
    note: '',
  });
}

/**
 * With the prefix "A", the body "## B\nC" gives "A · B". Without a prefix, a first line of only
 * "#" leaves nothing, so the fixed title is used even if more text follows.
 */
function titleOf(body: string, prefix = ''): string {
  const [firstLine = ''] = body.split('\n');
  const line = firstLine.replace(/^#+\s*/, '').trim();
  const title = prefix ? headOf(`${prefix} · ${line}`, 44) : headOf(line, 28);
  return title || '对话摘录';
}
