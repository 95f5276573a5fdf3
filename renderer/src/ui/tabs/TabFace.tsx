import { Avatar } from '../Avatar';
import { CloseIcon } from '../icons';
import './tabFace.css';

interface TabFaceProps {
  name: string;
  /** How most names of the strip begin; left out where many tabs stand. */
  lead?: string;
  isActive: boolean;
  /** Native hint over the name, where the strip shows none of its own. */
  title?: string;
  /** A short word after the name. */
  note?: string;
  /** The mark that saves the tab; without a text there is none. */
  saveText?: string;
  onSave?: () => void;
  onClose: () => void;
}

/** What stands in a tab: whose it is, its mark for saving, and its cross. */
export function TabFace(props: TabFaceProps) {
  const { name, lead = '', isActive, title, note, saveText, onSave, onClose } = props;
  const hasLead = lead !== '' && name.startsWith(lead);
  return (
    <>
      <span className="tab-face" title={title}>
        <Avatar name={name} />
        <span className="tab-name" translate={lead ? undefined : 'no'}>
          {hasLead && <span className="tab-lead">{lead}</span>}
          {hasLead ? name.slice(lead.length) : name}
        </span>
        {note && <small>{note}</small>}
      </span>
      {saveText && (
        <button
          type="button"
          className="tab-save"
          data-save
          tabIndex={isActive ? 0 : -1}
          onClick={onSave}
        >
          {saveText}
        </button>
      )}
      <button
        type="button"
        className="tab-close"
        aria-label={`关闭${name}`}
        tabIndex={-1}
        onClick={onClose}
      >
        <CloseIcon />
      </button>
    </>
  );
}
