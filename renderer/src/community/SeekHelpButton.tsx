import { type SeekHelpIntent, useActions } from '../app';
import { IS_FLOAT_WIN } from '../ui/tabs/floatWindow';
import '../archive/tools/ToolButton.css';

interface SeekHelpButtonProps {
  title: string;
  /** Returns what the new topic starts with, or null to stay on the page. */
  onSeek: () => SeekHelpIntent | null;
}

/** Opens a new topic on the square, which only the main window has. */
export function SeekHelpButton({ title, onSeek }: SeekHelpButtonProps) {
  const { setSeekHelpIntent, setPage } = useActions();
  if (IS_FLOAT_WIN) return null;
  const seek = () => {
    const intent = onSeek();
    if (!intent) return;
    setSeekHelpIntent(intent);
    setPage('plaza');
  };
  return (
    <button type="button" className="btn btn-bare tool-button" title={title} onClick={seek}>
      <i style={{ maskImage: 'url(icons/help-icon.png)' }} />
      求测
    </button>
  );
}
