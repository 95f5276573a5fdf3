import { type ChartTab, defaultShushu, useActions, useReadApp } from '../../app';
import { type ChartOpenChoice, shushuListOf } from './openChoice';

/** The person whose charts open. Without a uid, they are temporary. */
export type ChartsTarget = Pick<ChartTab, 'name' | 'uid' | 'person'>;

/** Opens one or both charts of a person. Of two, the user's preferred system is shown. */
export function useOpenCharts(): (target: ChartsTarget, choice: ChartOpenChoice) => void {
  const { addTab, setActiveTabId } = useActions();
  const readApp = useReadApp();
  return (target, choice) => {
    const opened = shushuListOf(choice).map((shushu) => {
      const { name, uid, person } = target;
      return { shushu, id: addTab({ name, uid, shushu, person, origHour: person.hour }) };
    });
    const first = defaultShushu(readApp().settings);
    const shown = opened.find(({ shushu }) => shushu === first) ?? opened[0];
    if (shown) setActiveTabId(shown.id);
  };
}
