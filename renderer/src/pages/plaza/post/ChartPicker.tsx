/*
 * Lets the user choose a person of the archive by group, or add a new one, and hands the row to
 * onPick. Persons, groups and statistics are loaded together by readArchive. The open group and
 * its rows are derived from them at each render, and PersonLine draws one row. A click on a row
 * and the dialog for a new person both lead to onPick.
 */
import type { PersonRow, PersonStatRow } from '@vondrel/bridge';
import { useState } from 'react';
import {
  bornDateText,
  DATE_TYPE_TEXT,
  filterByGroup,
  groupChips,
} from '../../../archive/list/archiveItems';
import { allPersons, allPersonStats } from '../../../archive/longLists';
import { shengxiaoOf } from '../../../archive/statistics';
import { noBirthText } from '../../../archive/open/noBirthText';
import { AddPanDialog } from '../../../archive/person/AddPanDialog';
import { hasBirthDate, genderText } from '../../../birth/personInput';
import { useDialog } from '../../../ui/DialogProvider';
import { EmptyState } from '../../../ui/EmptyState';
import { Modal } from '../../../ui/Modal';
import { useLoaded } from '../../../ui/useLoaded';
import { VirtualList } from '../../../ui/VirtualList';

interface ChartPickerProps {
  selectedUid: string | undefined;
  onPick: (person: PersonRow) => void;
  onClose: () => void;
}

/** Chooses a person of the archive, or creates one, whose chart is sent with a topic. */
export function ChartPicker({ selectedUid, onPick, onClose }: ChartPickerProps) {
  const { alert } = useDialog();
  const archive = useLoaded(readArchive, ['persons', 'groups']);
  // Null until the user picks a group. Until then the default is worked out anew at each render,
  // so it follows the loaded data.
  const [chosenGroup, setChosenGroup] = useState<number | null>(null);
  const [isAdding, setIsAdding] = useState(false);
  // This return must stay below the hooks, as React needs the same hooks in the same order at each
  // render.
  if (!archive) return null;

  const { persons, stats } = archive;
  // The first chip stands for all persons.
  const groups = groupChips(archive.groups, persons).slice(1);
  // Opens on the first group that has persons: with counts of 0, 3 and 5, the second. If all are
  // empty it is the first, and with no groups the id is null.
  const firstFilled = groups.find(({ count }) => count > 0) ?? groups[0];
  const group = chosenGroup ?? firstFilled?.id ?? null;
  const rows = filterByGroup(persons, group);
  const addButton = (
    <button type="button" className="btn" onClick={() => setIsAdding(true)}>
      ＋ 新增命盘
    </button>
  );

  // Without a birth date, readers of the topic would see no chart.
  const pick = (person: PersonRow) =>
    hasBirthDate(person) ? onPick(person) : void alert(noBirthText(person.name), '选择命盘');

  // The dialog reports only a uid, so the row is read back from the database. If that fails or
  // finds nothing, the picker closes without a choice.
  async function handlePanSaved(uid: string) {
    setIsAdding(false);
    const person = await desk.db.getPerson(uid).catch(() => null);
    if (person) onPick(person);
    else onClose();
  }

  // The list has the group as its key, so another group gets a new list and doesn't inherit the
  // scroll position of the last one.
  return (
    <Modal
      title="选择命盘"
      width={640}
      onClose={onClose}
      footer={
        <>
          <button type="button" className="btn" onClick={onClose}>
            关闭
          </button>
          {addButton}
        </>
      }
    >
      <div className="pick-chart">
        <div className="pick-groups">
          {groups.map(({ id, label }) => (
            <button
              key={id}
              type="button"
              aria-pressed={id === group}
              onClick={() => setChosenGroup(id)}
            >
              {label}
            </button>
          ))}
        </div>
        {rows.length === 0 ? (
          <EmptyState text="该分组暂无命盘">{addButton}</EmptyState>
        ) : (
          <VirtualList
            key={group}
            label="命盘"
            count={rows.length}
            rowHeight={74}
            keyOf={(index) => rows[index]!.uid}
            onOpen={(index) => pick(rows[index]!)}
            renderRow={(index) => {
              const person = rows[index]!;
              return (
                <PersonLine
                  person={person}
                  stat={stats.get(person.uid)}
                  isSelected={person.uid === selectedUid}
                />
              );
            }}
          />
        )}
      </div>
      {isAdding && (
        <AddPanDialog
          onClose={() => setIsAdding(false)}
          onSaved={(uid) => void handlePanSaved(uid)}
        />
      )}
    </Modal>
  );
}

/** Tables that can't be read count as empty. */
async function readArchive() {
  // Each call has its own catch, because Promise.all rejects as soon as one call fails. Without
  // statistics, for example, the persons can still be chosen.
  const [persons, groups, stats] = await Promise.all([
    allPersons().catch(() => []),
    desk.db.listGroups().catch(() => []),
    allPersonStats().catch(() => []),
  ]);
  // Indexed by uid, so that a row finds its statistics without a search through the list.
  return { persons, groups, stats: new Map(stats.map((row) => [row.uid, row])) };
}

interface PersonLineProps {
  person: PersonRow;
  /**
   * Undefined if there are no statistics for the person; the line with 命宫 is then left out.
   */
  stat: PersonStatRow | undefined;
  isSelected: boolean;
}

function PersonLine({ person, stat, isSelected }: PersonLineProps) {
  const { name, dateType, bazi } = person;
  const shengxiao = shengxiaoOf(person);
  // Undefined drops the data-selected attribute. React would write false as the text "false", and
  // a style that tests only for the attribute would match it.
  return (
    <div className="pick-person" data-selected={isSelected || undefined}>
      <p>
        <b translate="no">{name || '未命名'}</b>
        <span>{genderText(person)}</span>
        {dateType && <span>{DATE_TYPE_TEXT[dateType]}</span>}
        {shengxiao && <span>生肖{shengxiao}</span>}
      </p>
      <p>
        {bornDateText(person) || '（未填写出生日期）'}
        {bazi && <span>八字：{bazi}</span>}
      </p>
      {stat && (
        <p>
          命宫 {stat.mingDizhi} · 紫微在 {stat.ziweiDizhi}
        </p>
      )}
    </div>
  );
}
