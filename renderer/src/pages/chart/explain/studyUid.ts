import type { ChartTab } from '../../../app';
import { shownPersonUid } from '../../../app/tabs/chartTabs';
import { birthOfRow } from '../../../birth/personInput';
import { momentOfChart } from '../../../birth/storedBirth';
import type { PersonInput } from '../../../birth/types';
import { personFateBits } from '../../../charts/personFacts';
import type { PlateSettings } from '../../../settings/types';
import { buildCasePayload } from '../../../study/cases/makeCase';
import { isOn, sentChartOf } from '../../../study/cases/sentChart';
import type { NotedChart } from './saveStudyNote';

/**
 * Identifies a chart in the keys of its notes: by uid for a saved person's own chart, else by the
 * whole birth on the board. Name and day alone may fit many charts.
 */
export function studyUid(tab: ChartTab): string {
  const { uid, name, person } = tab;
  return shownPersonUid(tab) ?? `${uid ?? name}_${birthKey(person)}`;
}

/** For example 199001110830_solar_male, and the longitude if true solar time is used. */
function birthKey(person: PersonInput): string {
  const { gender, dateType, isLeap, longitude } = person;
  const digits = momentOfChart(person).replace(/\D/g, '');
  const calendar = dateType === 'lunar' && isLeap ? 'leap' : dateType;
  return [digits, calendar, gender, longitude].filter((part) => part !== undefined).join('_');
}

export function notedChart({ uid, person, shushu }: ChartTab, settings: PlateSettings): NotedChart {
  const birth = `生辰：${personFateBits(person).fate}`;
  const system = shushu === 'char8' ? 'bazi' : 'ziwei';
  const chartOf = (born: PersonInput) => {
    const chart = buildCasePayload(born, system, { settings, miaoWangMap: {} });
    return sentChartOf({ name: '', gender: born.gender, bornDate: '', person: born, ...chart });
  };
  const isChartOf = (line: string) => {
    const born = birthIn(line);
    return line === birth || (born !== undefined && isOn(chartOf(person), chartOf(born)));
  };
  return { personUid: uid, birth, isChartOf };
}

const BIRTH = /^生辰：(.) (公历|农历)(（闰月）)? ([-\d]+ [:\d]+)(?:.*（东经 ([-.\d]+))?/;

/** Reads the birth back from the line that tells it in a note. */
function birthIn(line: string): PersonInput | undefined {
  const [, gender, calendar, leap, bornDate, longitude] = BIRTH.exec(line) ?? [];
  return birthOfRow({
    gender: gender === '女' ? 0 : 1,
    dateType: calendar === '农历' ? 'CN' : 'EN',
    monthType: leap ? 'RUN' : 'NORMAL',
    bornDate,
    ...(longitude && { longitude: Number(longitude) }),
  });
}
