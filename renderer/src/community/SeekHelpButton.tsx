import { type SeekHelpIntent, useActions } from '../app';
import { IS_FLOAT_WIN } from '../ui/tabs/floatWindow';
import '../archive/tools/ToolButton.css';

interface SeekHelpButtonProps {
  title: string;
  /** What goes along to the square; null when it cannot. */
  onSeek: () => SeekHelpIntent | null;
}

/** From a chart to a new topic on the square, which only the main window shows. */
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
    <button type="button" className="btn tool-button" title={title} onClick={seek}>
      <i style={{ maskImage: 'url(icons/help-icon.png)' }} />
      求测
    </button>
  );
}
