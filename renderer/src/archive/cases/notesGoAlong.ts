/** What the question before the deletion of a case adds; nothing for a case without notes. */
export async function notesGoAlong(uid: string): Promise<string> {
  const notes = await desk.db.listNotes(uid);
  return notes.length > 0 ? `\n\n它的 ${notes.length} 条批注会一并删除。` : '';
}
