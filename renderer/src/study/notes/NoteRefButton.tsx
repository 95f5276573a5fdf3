import type { NoteRefPayload } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useState } from 'react';
import { useApp } from '../../app';
import { readSetting } from '../../settings/table';
import { NoteIcon } from '../../ui/icons';
import { useLoaded } from '../../ui/useLoaded';
import { loadNoteRefPayload } from './noteRefs';
import { useNoteRefConsent } from './useNoteRefConsent';
import '../view/pills.css';

interface NoteRefButtonProps {
  uid: string | undefined;
  name: string;
  /** Stands for the name in what is sent. */
  code?: string;
  /** The notes that go along with the next question; null while they do not. */
  onChange: (notes: NoteRefPayload | null) => void;
  disabled?: boolean;
}

/** 引用批注: off at first for each person. Nothing is shown for one without notes. */
export function NoteRefButton(props: NoteRefButtonProps) {
  const { uid, name, code } = props;
  return <NotePill key={[uid, name, code].join('\n')} {...props} />;
}

function NotePill({ uid, name, code, onChange, disabled }: NoteRefButtonProps) {
  const payload = useLoaded(() => loadNoteRefPayload(uid, name, code), ['notes']);
  const askConsent = useNoteRefConsent();
  const hasConsent = useApp((app) => readSetting(app.settings, 'ai.noteRef.consent'));
  const [isOn, setOn] = useState(false);
  // Taken back in the settings while this stood in another window.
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
