import { useActions, useApp } from '../../app';
import { isStepped, personAsOpened } from '../../app/tabs/chartTabs';
import { birthTexts } from '../../charts/birthTexts';
import { UndoIcon } from '../../ui/icons';

/** Says that the board shows another hour or day than that of the birth, and leads back to it. */
export function SteppedMark() {
  const tab = useApp((app) => app.activeTab);
  const { resetActiveHour } = useActions();
  if (!tab || !isStepped(tab)) return null;
  const { entered } = birthTexts(personAsOpened(tab));
  return (
    <button
      type="button"
      className="link chart-stepped"
      title={`盘上的时间调过，不是出生时间。点击回到 ${entered}`}
      onClick={resetActiveHour}
    >
      已调
      <UndoIcon />
    </button>
  );
}
