import { errMsg } from '@vondrel/bridge';
import type { KbEntryInput, KbEntryRow } from '@vondrel/bridge';
import { useDialog } from '../../ui/DialogProvider';
import { removalQuestion } from './kbRows';
import { forgetDraft, storeTexts } from './rowDrafts';

/** Saves and deletes stored rows for both tabs. A failure shows a message and changes nothing. */
export function useStoredRows() {
  const { alert, confirm } = useDialog();

  /** Resolves to true on success. `word` begins the error message. */
  async function tried(word: string, work: () => Promise<unknown>): Promise<boolean> {
    try {
      await work();
      return true;
    } catch (error) {
      void alert(`${word}：${errMsg(error)}`);
      return false;
    }
  }

  async function save(row: KbEntryInput, done: string): Promise<boolean> {
    const isSaved = await tried('保存失败', () => storeTexts(row));
    if (isSaved) void alert(done);
    return isSaved;
  }

  async function remove(row: KbEntryRow): Promise<void> {
    if (!(await confirm(removalQuestion(row)))) return;
    await tried('删除失败', async () => {
      await desk.kb.deleteEntry(row.id);
      forgetDraft(row.id);
    });
  }

  return { tried, save, remove };
}
