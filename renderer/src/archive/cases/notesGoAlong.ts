/** A sentence for the dialog that deletes a case; empty if the case has no notes. */
export async function notesGoAlong(uid: string): Promise<string> {
  const notes = await desk.db.listNotes(uid);
  return notes.length > 0 ? `\n\n它的 ${notes.length} 条批注会一并删除。` : '';
}
