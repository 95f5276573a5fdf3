import type { ChartTab } from '../../app';
import { isStepped, personAsOpened } from '../../app/tabs/chartTabs';
import { pickedLuckText } from '../../charts/bazi/baziCase';
import type { LuckMonth } from '../../charts/bazi/luck';
import { personCaption } from '../../export/plates/personCaption';
import type { BoardCaption } from '../../export/share/caption';
import type { PlateSettings } from '../../settings/types';
import { pickedTimeText } from './layers/pickedTime';
import type { ZiweiChart } from './useZiweiChart';

interface Shown {
  tab: ChartTab;
  /** Null for a tab of 八字. */
  chart: ZiweiChart | null;
  luck: LuckMonth | undefined;
  isHidden: boolean;
  settings: PlateSettings;
}

/**
 * The text below a shared picture of the board. It names a person only where the board itself does,
 * because boards of 八字 are shown to others as anonymous examples.
 */
export function readPictureCaption(shown: Shown): BoardCaption {
  if (shown.tab.shushu === 'ziwei') return readCaption(shown);
  const pickedTime = pickedTimeOf(shown);
  return { lines: pickedTime ? [pickedTime] : [] };
}

/** The text below the board in a document. */
export function readCaption(shown: Shown): BoardCaption {
  const { tab, isHidden } = shown;
  const { name, person, shushu } = tab;
  const lines = personCaption({
    name,
    person,
    ...(isStepped(tab) && { born: personAsOpened(tab) }),
    pickedTime: pickedTimeOf(shown),
    isHidden,
  });
  const system = shushu === 'ziwei' ? '紫微斗数' : '八字';
  return { lines: lines.with(0, `${system} · ${lines[0]}`), names: [name] };
}

function pickedTimeOf({ tab, chart, luck, settings }: Shown): string {
  if (chart) return pickedTimeText(chart.shown);
  try {
    return tab.shushu === 'char8' ? pickedLuckText(tab.person, settings, luck) : '';
  } catch {
    // The calendar has no such date.
    return '';
  }
}
