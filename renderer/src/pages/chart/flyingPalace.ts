import { StarDecorateTable } from '@vondrel/engine';
import { ensureEngineInit } from '../../charts/engineConfig';
import { huaOfCode, sanFangFrom } from '../../charts/ziwei/overlay';
import type { ChartData, SanFang } from '../../charts/ziwei/types';
import type { FeiGongLine } from '../../charts/ziwei/board/overlayLayout';
import type { FlyingHit } from '../../charts/ziwei/board/palace/PalaceCell';

/** What a click on a palace shows on the board. */
export interface PalaceView {
  /** The palace whose stem transforms the stars. */
  from: string | null;
  lines: readonly FeiGongLine[];
  sanFang: SanFang | null;
}

/** 飞宫: the view after a click on a palace; a second click clears it. */
export function clickPalace(
  chart: ChartData,
  view: PalaceView,
  dizhi: string,
  showSanFang: boolean,
): PalaceView {
  if (dizhi === view.from) return { from: null, lines: [], sanFang: null };
  const sanFang = showSanFang ? sanFangFrom(dizhi) : null;
  const lines = flyingLines(chart, dizhi);
  return lines ? { from: dizhi, lines, sanFang } : { ...view, sanFang };
}

/** The lines from a palace to the stars that its stem transforms; null if its stem is unknown. */
function flyingLines(chart: ChartData, from: string): FeiGongLine[] | null {
  const stem = chart.palaceBrief.find((palace) => palace.dizhi === from)?.tianGan;
  // The engine may have arranged another chart since, by other rules.
  ensureEngineInit(chart.rules);
  const rows = [...StarDecorateTable.getInstance().starDecorateTable];
  const row = rows.find(([tianGan]) => tianGan.name === stem)?.[1];
  if (!row) return null;
  return [...row].flatMap(([{ name: star }, { code }]) => {
    const to = chart.palaceBrief.find((palace) => palace.starNames.includes(star))?.dizhi;
    return to ? { from, to, hua: huaOfCode(code), star } : [];
  });
}

/** Groups the transformations by the palace that they reach. */
export function hitsByPalace(lines: readonly FeiGongLine[]): Record<string, FlyingHit[]> {
  const hits: Record<string, FlyingHit[]> = {};
  for (const { to, star, hua } of lines) (hits[to] ??= []).push({ star, hua });
  return hits;
}
