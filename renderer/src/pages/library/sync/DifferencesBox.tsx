/*
 * Lets the user settle, person by person, whether the local or the cloud version holds. Choices
 * are kept in a map and turned into `settled` at each render, which goes to `onAnswer` on
 * confirmation. Closing or cancelling answers with nothing. Persons without a choice are left out
 * of the answer, so a partial one is possible, but the confirm button needs at least one.
 */
import type { PersonDifference, PersonVersion, SettledDifference } from '@vondrel/bridge';
import { useState } from 'react';
import { bornDateText, DATE_TYPE_TEXT } from '../../../archive/list/archiveItems';
import { genderText } from '../../../birth/personInput';
import { DialogButtons } from '../../../ui/DialogButtons';
import { Modal } from '../../../ui/Modal';
import './DifferencesBox.css';

type Side = SettledDifference['holds'];

/**
 * The order sets the columns, for the headings as well as for the two versions of each person.
 */
const SIDES: readonly { side: Side; label: string }[] = [
  { side: 'local', label: '本机' },
  { side: 'cloud', label: '云端' },
];

interface DifferencesBoxProps {
  /**
   * The objects themselves are the keys of the choices, so they must stay the same while the box
   * is open; a copy would appear as not chosen.
   */
  differences: readonly PersonDifference[];
  /** Gets the persons for whom the user chose a side. */
  onAnswer: (settled?: SettledDifference[]) => void;
}

/** Shows both versions of each person, and the user chooses which one to keep. */
export function DifferencesBox({ differences, onAnswer }: DifferencesBoxProps) {
  // Replaced by a new map at each choice, since React would not notice a change inside the old
  // one.
  const [chosen, setChosen] = useState<ReadonlyMap<PersonDifference, Side>>(new Map());
  // Follows the order of `differences`, not that of the clicks.
  const settled = differences.flatMap((difference) => {
    const holds = chosen.get(difference);
    return holds ? [{ ...difference, holds }] : [];
  });
  const chooseAll = (side: Side) => {
    // Namesakes may be two different people, so a choice for everyone skips them and each has to
    // be chosen singly.
    const same = differences.filter(({ isNamesake }) => !isNamesake);
    // Later entries of a map win. With A on local, B open and the namesake C on local, choosing
    // cloud for all moves A and B to cloud and leaves C on local.
    setChosen(new Map([...chosen, ...same.map((one) => [one, side] as const)]));
  };
  // A single person needs no button to choose all, and gets a question in the singular.
  const isOne = differences.length === 1;
  // If they are the whole list, the general question is dropped and just the one about namesakes
  // is shown.
  const namesakes = differences.filter(({ isNamesake }) => isNamesake);
  return (
    <Modal
      title="本机与云端不一致"
      width={640}
      onClose={() => onAnswer()}
      footer={
        <DialogButtons
          cancel="都不改"
          onCancel={() => onAnswer()}
          ok="确定"
          okDisabled={settled.length === 0}
          onOk={() => onAnswer(settled)}
        />
      }
    >
      {namesakes.length < differences.length && (
        <p className="sync-question">
          {isOne
            ? '这个人的资料两边不同，以哪一边为准？'
            : `有 ${differences.length} 个人的资料两边不同，各以哪一边为准？没有选的，两边都保持原样。`}
        </p>
      )}
      {namesakes.length > 0 && (
        <p className="sync-question">
          {namesakes.map(({ local }) => `「${local.name}」`).join('')}
          两边只有姓名相同。是同一个人，就选正确的一边；是两个人，请不要选，给其中一位改名后再上传。
        </p>
      )}
      <div className="sync-versions">
        {SIDES.map(({ side, label }) => (
          <div key={side} className="sync-side">
            <b>{label}</b>
            {!isOne && (
              <button type="button" className="link" onClick={() => chooseAll(side)}>
                全选
              </button>
            )}
          </div>
        ))}
        {differences.map((difference) =>
          SIDES.map(({ side, label }) => (
            <label key={difference.fateCode + difference.uid + side} className="sync-version">
              <input
                type="radio"
                name={difference.fateCode + difference.uid}
                aria-label={`${difference.local.name}：${label}`}
                checked={chosen.get(difference) === side}
                onChange={() => setChosen(new Map(chosen).set(difference, side))}
              />
              <Version {...difference} side={side} />
            </label>
          )),
        )}
      </div>
    </Modal>
  );
}

/** Highlights what differs from the other side. */
function Version({ local, cloud, side }: PersonDifference & { side: Side }) {
  // Both lists have the same parts in the same places, so they can be compared by index.
  const own = partsOf(side === 'local' ? local : cloud);
  const other = partsOf(side === 'local' ? cloud : local);
  // If neither side has a remark, the last part is cut off. If just one has, both show theirs, and
  // the difference is highlighted.
  const hasRemark = Boolean(local.remark || cloud.remark);
  return (
    <span>
      {own.slice(0, hasRemark ? undefined : -1).map((part, n) => (
        <span key={n} className={part === other[n] ? undefined : 'sync-other'}>
          {part}
        </span>
      ))}
    </span>
  );
}

/**
 * `Object.values` keeps the order written here, and the remark must stay last because `Version`
 * cuts it off by position. The calendar is part of the birth text, so the same date in another
 * calendar counts as different. `satisfies` makes the compiler demand a part for any field added
 * to `PersonVersion`.
 */
const partsOf = (version: PersonVersion): string[] =>
  Object.values({
    name: version.name,
    gender: genderText(version),
    bornDate: `${DATE_TYPE_TEXT[version.dateType]} ${bornDateText(version)}`,
    remark: version.remark ? `备注：${version.remark}` : '没有备注',
  } satisfies Record<Exclude<keyof PersonVersion, 'dateType' | 'monthType'>, string>);
