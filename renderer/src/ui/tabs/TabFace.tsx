import { firstClick } from '../../lib/firstClick';
import { Avatar } from '../Avatar';
import { CloseIcon } from '../icons';
import './tabFace.css';

interface TabFaceProps {
  name: string;
  /** The common start of most names in the strip. It is hidden if there are many tabs. */
  lead?: string;
  isActive: boolean;
  /** Native tooltip, for strips without tooltips of their own. */
  title?: string;
  /** A short text after the name. */
  note?: string;
  /** Label of the save button; without it, there is no button. */
  saveText?: string;
  onSave?: () => void;
  onClose: () => void;
}

/** The content of a tab: avatar, name, save button and close button. */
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
          onClick={(event) => firstClick(event, () => onSave?.())}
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
