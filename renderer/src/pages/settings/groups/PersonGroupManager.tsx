/*
 * Lets the user add, rename, sort and delete the groups of persons. `useGroups` supplies the rows
 * and the counts, `ListManager` draws them and calls back into `changes`, and each change reads
 * the groups again once its request has been answered without a refusal. Sorting differs: it shows
 * its result first and reads again even after a failure.
 */
import type { PersonGroupRow } from '@vondrel/bridge';
import { ListManager } from '../../../archive/manager/ListManager';
import { attempt, done, refused, useChanges } from '../../../archive/manager/useChanges';
import { confirmPresent } from '../../../ui/confirmPresent';
import { useDialog } from '../../../ui/DialogProvider';
import { readGroups, useGroups } from './useGroups';

const MAX_GROUPS = 10;
/**
 * Counted with `length`, that is in UTF-16 units: a name of 32 passes, one of 33 is refused, and a
 * character outside the basic plane counts twice.
 */
const MAX_NAME = 32;

/** Manages the groups of persons. Open charts of deleted persons stay open, but are unsaved. */
export function PersonGroupManager({ onClose }: { onClose: () => void }) {
  const { rows, counts, isRead, loadErr, reload, showOrder } = useGroups();
  const { isBusy, run } = useChanges();
  const { confirm } = useDialog();
  const countOf = (id: number | null) => counts.get(id) ?? 0;
  // Adds up the counts themselves and not the rows, so persons without a group and those of
  // deleted groups are included.
  const total = [...counts.values()].reduce((sum, count) => sum + count, 0);

  // Returns the text of the problem, or false if the name can be used. Expects a trimmed name;
  // otherwise one made of blanks would pass as not empty.
  const problemOf = (name: string) => {
    if (!name) return '分组名称不能为空';
    return name.length > MAX_NAME && `分组名称不能超过 ${MAX_NAME} 字`;
  };
  const changes = {
    isBusy,

    add: (text: string) =>
      run('新建失败', async () => {
        const name = text.trim();
        const problem = problemOf(name);
        if (problem) return refused(problem);
        // Compares with the rows last read: with 9 groups a tenth can be added, with 10 the
        // request isn't sent.
        if (rows.length >= MAX_GROUPS) {
          return refused(`最多创建 ${MAX_GROUPS} 个分组（当前 ${rows.length} 个）`);
        }
        const answer = await desk.db.addGroup(name);
        if (!answer.ok) return refused(answer.error || '新建分组失败');
        await reload();
        return done(`已新建分组「${name}」`);
      }),

    rename: (id: number, text: string) =>
      run('改名失败', async () => {
        const name = text.trim();
        const problem = problemOf(name);
        if (problem) return refused(problem);
        const answer = await desk.db.renameGroup(id, name);
        if (!answer.ok) return refused(answer.error || '修改分组名失败');
        await reload();
        return done(`已改名为「${name}」（组内档案不受影响）`);
      }),

    // Shows the new order at once, so that the user can continue before it is stored.
    order: (ids: readonly number[]) =>
      attempt('排序保存失败', async () => {
        // Puts the rows into the order of the ids: rows 1, 2, 3 with the ids 3, 1, 2 become 3, 1,
        // 2. An id without a row is skipped, and a row whose id is missing disappears from view
        // until the next reading.
        showOrder(ids.flatMap((wanted) => rows.filter(({ id }) => id === wanted)));
        try {
          await desk.db.reorderGroups([...ids]);
          return undefined;
        } finally {
          // Runs after a failure too, so the stored order replaces the one shown in advance. It
          // has to start after `showOrder`, which makes `useGroups` drop the answers of earlier
          // readings.
          await reload();
        }
      }),

    remove: (id: number) =>
      run('删除失败', async () => {
        // Remembered before the deletion, because the closing message still needs the name when
        // the row is gone.
        const name = rows.find((row) => row.id === id)?.groupName;
        // Set by each call of `read`, so the closing message uses the count from the latest
        // reading and not the one that the list showed.
        let count = 0;
        // Reads the groups and persons anew and words the question accordingly: a group with 3
        // persons gets the warning that they are deleted as well, an empty one a short question.
        const read = async () => {
          count = (await readGroups()).counts.get(id) ?? 0;
          return count > 0
            ? `分组「${name}」下有 ${count} 个档案，删除分组会连同这些档案与批注一并删除，且不可恢复。\n\n确定删除？`
            : `确定删除空分组「${name}」吗？`;
        };
        // The function goes along with the first text, so that the question can be worded again
        // from current data. Without consent the step ends here, before anything is deleted.
        if (!(await confirmPresent(await read(), read, (text) => confirm(text, '删除分组'))))
          return undefined;
        await desk.db.deleteGroup(id);
        await reload();
        return done(`已删除分组「${name}」${count > 0 ? `（含 ${count} 个档案）` : ''}`);
      }),
  };
  // Turns a stored group into an entry of the list. The note on the delete button depends on the
  // count, so a group that still has persons announces their deletion even before the dialog.
  const entryOf = ({ id, groupName }: PersonGroupRow) => ({
    id,
    name: groupName,
    count: `${countOf(id)} 个`,
    countNote: '该分组下的命理档案数',
    renameNote: '改名（组内档案不受影响）',
    deleteNote:
      countOf(id) > 0 ? `删除（该分组下 ${countOf(id)} 个档案会被一并删除）` : '删除空分组',
  });
  return (
    <ListManager
      title="命理档案分组管理"
      noun="分组"
      about={
        <>
          分组字典<b>紫微与八字共用一套</b>
          （档案库「命理」页顶部的分组胶囊就是这里）；最多 {MAX_GROUPS} 个。改名不影响组内档案；
          <b>删除分组会连同组内档案与批注一起删除</b>。
        </>
      }
      placeholder={`新分组名（≤${MAX_NAME} 字；如：家人 / 朋友 / 客户 / 案例）`}
      entries={isRead ? rows.map(entryOf) : undefined}
      none="还没有分组（可在上方新建分组）。"
      total={`共 ${rows.length} 个分组 · 未分组 ${countOf(null)} 个 · 档案合计 ${total} 个`}
      totalNote="「未分组」不是一条分组记录：指建档时未选分组的档案"
      error={loadErr}
      escapeEnds="manager"
      changes={changes}
      onClose={onClose}
    />
  );
}
