import type { NoteRefPayload } from '@vondrel/bridge';
import type { ReactNode } from 'react';
import { type CaseCtx, momentText, studyCaseSystem } from '../../study/cases/caseCtx';
import { NoteRefButton } from '../../study/notes/NoteRefButton';
import { isPersonSystem, studySystemOption } from '../../study/studySystem';

interface PartyCardProps {
  label: string;
  party: CaseCtx | null;
  /** Replaces the person's name in notes that are sent to the AI. */
  code: string;
  /** The names of all parties, which are replaced, too. */
  names: readonly string[];
  onNotes: (notes: NoteRefPayload | null) => void;
  /** Shown after the label. */
  children?: ReactNode;
}

/** Shows 甲方, or the person or case of the report. */
export function PartyCard({ label, party, code, names, onNotes, children }: PartyCardProps) {
  const system = party && studyCaseSystem(party);
  return (
    <section className="ai-chart-party" aria-label={label}>
      <header>
        <span className="hint">{label}</span>
        {children}
      </header>
      {party && system ? (
        <p>
          <b title={party.name} translate={isPersonSystem(system) ? 'no' : undefined}>
            {party.name}
          </b>
          <span className="badge">{studySystemOption(system).short}</span>
          <span className="hint">{momentText(party)}</span>
          {isPersonSystem(system) && (
            <NoteRefButton
              uid={party.uid}
              name={party.name}
              code={code}
              names={names}
              onChange={onNotes}
            />
          )}
        </p>
      ) : (
        <p>当前盘面不可用（请先在盘面页打开一张盘）</p>
      )}
    </section>
  );
}
