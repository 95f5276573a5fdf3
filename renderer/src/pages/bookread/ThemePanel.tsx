import { useActions } from '../../app';
import { READ_THEMES } from '../../settings/appearance/readThemes';
import { CheckIcon } from '../../ui/icons';
import { Modal } from '../../ui/Modal';

/** Chooses the colours of the reader. The rest of the application keeps its own. */
export function ThemePanel({ current, onClose }: { current: string; onClose: () => void }) {
  const { setSettingValue } = useActions();
  return (
    <Modal title="护眼模式" width={380} onClose={onClose}>
      <p className="hint">只作用于本阅读器，软件其它页面不受影响；选择会被记住。</p>
      <div className="br-themes" role="radiogroup" aria-label="护眼模式">
        {READ_THEMES.map(({ key, label, description, swatch }) => (
          <button
            key={key}
            type="button"
            role="radio"
            aria-checked={key === current}
            onClick={() => {
              setSettingValue('book.readTheme', key);
              onClose();
            }}
          >
            <span className="br-swatch" aria-hidden="true">
              {swatch.map((color) => (
                <i key={color} style={{ background: color }} />
              ))}
            </span>
            <span>
              <b>{label}</b>
              <small>{description}</small>
            </span>
            {key === current && <CheckIcon />}
          </button>
        ))}
      </div>
    </Modal>
  );
}
