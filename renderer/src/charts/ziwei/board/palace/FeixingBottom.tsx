/*
 * Renders the lower part of a palace cell: two labels that follow the time layer, the decade name,
 * the age range, the palace name and the ganzhi. The texts come from the palace and the helpers in
 * `labels`, while the handlers in `nav` decide which of them NavSpan makes clickable. It holds no
 * state, so a click acts only through those handlers.
 */
import {
  ageText,
  feixingDyncAge,
  feixingDyncYear,
  TIP_AGE,
  TIP_BENMING,
  TIP_DAXIAN,
  yearTip,
} from './labels';
import { NavSpan } from './NavSpan';
import type { CellBottomProps } from './SihuaBottom';

export function FeixingBottom({ p, layer, nav }: CellBottomProps) {
  // Both labels share one handler and one tip, even when `layer` turns them into texts other than
  // an age and a year.
  const year = { onClick: nav.year, title: yearTip(p.palaceShowYear) };
  return (
    <div className="mp-feixing-bottom">
      <div className="mp-feixing-times">
        <NavSpan className="mp-feixing-age" {...year}>
          {feixingDyncAge(p, layer)}
        </NavSpan>
        <NavSpan className="mp-feixing-year" {...year}>
          {feixingDyncYear(p, layer)}
        </NavSpan>
        <NavSpan className="mp-feixing-daxian" onClick={nav.daxianName} title={TIP_DAXIAN}>
          {p.daxianName}
        </NavSpan>
      </div>
      <div className="mp-feixing-range">
        <NavSpan className={p.currentDaXian ? 'mp-age-now' : ''} onClick={nav.age} title={TIP_AGE}>
          {ageText(p)}
        </NavSpan>
      </div>
      <div className="mp-feixing-name">
        <NavSpan
          className={`mp-name${p.ming ? ' mp-name-ming' : ''}`}
          onClick={nav.benmingName}
          title={TIP_BENMING}
        >
          {p.name}
        </NavSpan>
      </div>
      <div className="mp-feixing-ganzhi">
        <span className="mp-vertical mp-ganzhi">{p.ganzhi}</span>
      </div>
    </div>
  );
}
