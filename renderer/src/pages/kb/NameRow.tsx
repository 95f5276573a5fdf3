import { useOneAtATime } from '../../lib/useOneAtATime';

interface NameRowProps {
  name: string;
  okLabel: string;
  onChange: (name: string) => void;
  onOk: () => Promise<void>;
  onCancel: () => void;
}

/** The field in which the user types the name of a folder. */
export function NameRow({ name, okLabel, onChange, onOk, onCancel }: NameRowProps) {
  const runOne = useOneAtATime();
  return (
    <div className="kb-name">
      <input
        className="field"
        placeholder="目录名"
        aria-label="目录名"
        autoFocus
        value={name}
        onFocus={({ currentTarget }) => currentTarget.select()}
        onChange={(event) => onChange(event.target.value)}
        onKeyDown={(event) => {
          if (event.nativeEvent.isComposing) return;
          if (event.key === 'Escape') onCancel();
          if (event.key !== 'Enter') return;
          // Otherwise the same key press would close the error message.
          event.preventDefault();
          void runOne(onOk);
        }}
      />
      <button type="button" className="link" onClick={() => void runOne(onOk)}>
        {okLabel}
      </button>
      <button type="button" className="btn-icon" aria-label="取消" title="取消" onClick={onCancel}>
        ×
      </button>
    </div>
  );
}
