/*
 * Draws one button for each entry of SKINS and hands the id of the clicked one to `setSkin`. The
 * pressed state is compared with `skin` in the app state, not kept here, so the mark moves only
 * when the store holds the new skin.
 */
import { useActions, useApp } from '../../../app';
import { SKINS } from '../../../settings/appearance/skin';

export function SkinGrid() {
  const current = useApp((app) => app.skin);
  const { setSkin } = useActions();
  return (
    <div className="skins" role="group" aria-label="应用皮肤">
      {SKINS.map(({ id, name, description, swatch: [page, accent] }) => (
        <button
          key={id}
          type="button"
          className="skin"
          aria-pressed={id === current}
          onClick={() => setSkin(id)}
        >
          <span className="skin-swatch" style={{ background: page }}>
            <span style={{ background: accent }} />
          </span>
          <span className="skin-name">{name}</span>
          <span className="hint">{description}</span>
        </button>
      ))}
    </div>
  );
}
