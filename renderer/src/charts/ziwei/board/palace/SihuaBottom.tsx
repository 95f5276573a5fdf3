/*
 * Renders the lower part of a palace cell when neither the 三合 nor the `feixing` form applies: two
 * labels that follow the time layer, then the palace name, the decade name, the age range and the
 * ganzhi. Its props type also serves FeixingBottom, which shows much the same data in another
 * order.
 */
import type { ChartPalace, LayerKey } from '../../types';
import {
  ageText,
  sihuaDync1,
  sihuaDync2,
  TIP_AGE,
  TIP_BENMING,
  TIP_DAXIAN,
  yearTip,
} from './labels';
import { type NavActions, NavSpan } from './NavSpan';

export interface CellBottomProps {
  p: ChartPalace;
  layer?: LayerKey;
  nav: NavActions;
}

export function SihuaBottom({ p, layer, nav }: CellBottomProps) {
  // Spread into both labels. NavSpan drops the title when there is no `nav.year`, so the tip does
  // not appear on a text that cannot be clicked.
  const year = { onClick: nav.year, title: yearTip(p.palaceShowYear) };
  return (
    <div className="mp-sihua-bottom">
      <NavSpan className="mp-sihua-dync1" {...year}>
        {sihuaDync1(p, layer)}
      </NavSpan>
      <NavSpan className="mp-sihua-dync2" {...year}>
        {sihuaDync2(p, layer)}
      </NavSpan>
      <div className="mp-sihua-name">
        <NavSpan
          className={`mp-vertical mp-name${p.ming ? ' mp-name-ming' : ''}`}
          onClick={nav.benmingName}
          title={TIP_BENMING}
        >
          {p.name}
        </NavSpan>
      </div>
      <div className="mp-sihua-daxian">
        <NavSpan onClick={nav.daxianName} title={TIP_DAXIAN}>
          {p.daxianName}
        </NavSpan>
      </div>
      <div className="mp-sihua-age">
        <NavSpan className={p.currentDaXian ? 'mp-age-now' : ''} onClick={nav.age} title={TIP_AGE}>
          {ageText(p)}
        </NavSpan>
      </div>
      <div className="mp-sihua-ganzhi">
        <span className="mp-vertical mp-ganzhi">{p.ganzhi}</span>
      </div>
    </div>
  );
}
