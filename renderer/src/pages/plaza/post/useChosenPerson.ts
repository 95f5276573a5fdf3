import { useEffect, useEffectEvent } from 'react';
import type { SeekHelpIntent } from '../../../app';
import { hasBirthDate } from '../../../birth/personInput';
import { useArchiveChange } from '../../../lib/useArchiveChange';
import { chosenNow, type PostForm, withoutName } from './draft';

interface ChosenPerson {
  form: PostForm;
  setForm: (change: (form: PostForm) => PostForm) => void;
  /** The chart that the user came from. */
  chart: SeekHelpIntent | undefined;
  onGone: (reason: unknown) => void;
}

/**
 * Keeps the topic's person up to date with the archive while the user writes. Returns a function
 * that reads the person once more, and rejects if the person can no longer be sent.
 */
export function useChosenPerson({ form, setForm, chart, onGone }: ChosenPerson) {
  async function readAnew(): Promise<PostForm> {
    const { person } = form;
    if (!person) return form;
    const row = await desk.db.getPerson(person.uid);
    const now = row && hasBirthDate(row) ? row : null;
    const follow = (latest: PostForm): PostForm =>
      latest.person?.uid === person.uid ? { ...latest, ...chosenNow(latest, now) } : latest;
    setForm(follow);
    if (now) return follow(form);
    const reason = row ? '没有完整的出生日期' : '已不在档案里';
    throw new Error(`「${person.name || '未命名'}」${reason}，话题不再关联这张命盘`);
  }
  const follow = () => void readAnew().catch(onGone);
  useArchiveChange(['persons'], follow);

  const begin = useEffectEvent(async () => {
    setForm(withoutName);
    if (!chart?.personUid) return follow();
    const person = await desk.db.getPerson(chart.personUid).catch(() => null);
    if (!person) return;
    setForm((latest) =>
      withoutName({ ...latest, ...chosenNow(latest, person), boardBirth: chart.birth }),
    );
  });
  useEffect(() => void begin(), []);
  return readAnew;
}
