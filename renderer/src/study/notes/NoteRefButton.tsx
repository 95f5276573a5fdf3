import type { NoteRefPayload } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useState } from 'react';
import { useApp } from '../../app';
import { readSetting } from '../../settings/table';
import { NoteIcon } from '../../ui/icons';
import { useLoading } from '../../ui/useLoading';
import { loadNoteRefPayload } from './noteRefs';
import { useNoteRefConsent } from './useNoteRefConsent';
import '../view/pills.css';

interface NoteRefButtonProps {
  uid: string | undefined;
  name: string;
  /** Replaces the person's name in the notes that are sent. */
  code?: string;
  /** The names of all persons of the question, in the order of their codes. */
  names?: readonly string[];
  /** Called with the notes for the next question, or with null if none are sent. */
  onChange: (notes: NoteRefPayload | null) => void;
  disabled?: boolean;
}

/**
 * 引用批注: adds the notes on a person to the next question. It starts off for each person. Persons
 * without notes have no button.
 */
export function NoteRefButton(props: NoteRefButtonProps) {
  const { uid, name, code } = props;
  return <NotePill key={[uid, name, code].join('\n')} {...props} />;
}

function NotePill({ uid, name, code, names, onChange, disabled }: NoteRefButtonProps) {
  const { value: payload } = useLoading(
    () => loadNoteRefPayload(uid, name, code, names),
    [uid, name, code, names],
    { subjects: ['notes'], keepsOld: true },
  );
  const askConsent = useNoteRefConsent();
  const hasConsent = useApp((app) => readSetting(app.settings, 'ai.noteRef.consent'));
  const [isOn, setOn] = useState(false);
  // The user withdrew the consent in the settings of another window.
  if (isOn && !hasConsent) setOn(false);
  const sent = isOn && payload ? payload : null;
  const tell = useEffectEvent(onChange);
  useEffect(() => {
    if (!sent) return undefined;
    tell(sent);
    return () => tell(null);
  }, [sent]);

  if (!payload) return null;
  const count = payload.notes.length;
  const toggle = async () => setOn(!isOn && (await askConsent()));
  return (
    <button
      type="button"
      className="study-ref-pill"
      aria-pressed={isOn}
      title={
        isOn
          ? `本次提问会带上该盘 ${count} 条批注（再点取消）`
          : `把该盘 ${count} 条批注一起送给模型，让它结合你的记录作答`
      }
      disabled={disabled}
      onClick={() => void toggle()}
    >
      <NoteIcon /> 引用批注：{isOn ? '●' : '○'}
      <b>{count}</b>
    </button>
  );
}
