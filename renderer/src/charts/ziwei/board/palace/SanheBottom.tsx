/*
 * Renders the lower part of a 三合 cell: three cycle stars, the names, and `zhangSheng` with the
 * ganzhi. The natal layer shows just the age range and the palace's own name; any other layer goes
 * to LayerNames, which arranges the names by layer. Clicks leave through the handlers in `nav`,
 * and a text whose handler is missing stays plain.
 */
import type { ChartPalace, LayerKey } from '../../types';
import type { BoardMarks } from '../boardMarks';
import { ageText, TIP_AGE, TIP_BENMING, TIP_DAXIAN, yearTip } from './labels';
import { type NavActions, NavSpan } from './NavSpan';

interface SanheBottomProps {
  p: ChartPalace;
  marks: BoardMarks;
  layer: LayerKey;
  nav: NavActions;
}

export function SanheBottom(props: SanheBottomProps) {
  const { p } = props;
  return (
    <div className="mp-sanhe-bottom">
      <div className="mp-sanhe-cycles">
        <span>{p.boshiStar}</span>
        <span>{p.jiangQianStar}</span>
        <span>{p.liunianStar}</span>
      </div>
      {props.layer === 'benming' ? <NatalNames {...props} /> : <LayerNames {...props} />}
      <div className="mp-sanhe-side">
        <span>{p.zhangSheng}</span>
        <span className="mp-vertical mp-ganzhi">{p.ganzhi}</span>
      </div>
    </div>
  );
}

/**
 * The name is a plain span here, since its handler would lead back to the natal chart that is
 * already shown.
 */
function NatalNames({ p, nav }: SanheBottomProps) {
  return (
    <div className="mp-sanhe-names">
      <NavSpan
        className={`mp-sanhe-wide mp-sanhe-age${p.currentDaXian ? ' mp-age-now' : ''}`}
        onClick={nav.age}
        title={TIP_AGE}
      >
        {ageText(p)}
      </NavSpan>
      <span className="mp-sanhe-wide mp-sanhe-natal mp-name">{p.name}</span>
    </div>
  );
}

/**
 * The palace's name in every layer, in the colour of the layer. The decade layer shows year and age
 * in place of the names below it.
 */
function LayerNames({ p, marks, layer, nav }: SanheBottomProps) {
  const decade = layer === 'daxian';
  // Empty without a name or with the mark off, and React then renders nothing. It stands beside
  // the year in the decade and hour layers, and in the first place in the others.
  const xiaoXian = p.xiaoXianName && marks.showXiaoXian && (
    <small className="mp-layer-5">{p.xiaoXianName}</small>
  );
  // Fills the place of the day's name while `layerName.liuri` is empty; in the decade layer it
  // joins the decade name instead.
  const ages = (
    <NavSpan className="mp-layer-1" onClick={nav.age} title={TIP_AGE}>
      <small>{ageText(p)}</small>
    </NavSpan>
  );
  // Above the layer of the hour its place is free, and the month below needs the width.
  const hasHour = layer === 'liushi';
  // The class goes with the number of children: three in the decade layer, six in the others. A
  // missing `xiaoXian` still leaves an empty span in the first place, which keeps the count at
  // six.
  return (
    <div className={`mp-sanhe-names ${decade ? 'mp-sanhe-decade' : 'mp-sanhe-layers'}`}>
      {!decade &&
        (hasHour ? (
          <span className="mp-layer-5">{p.layerName.liushi}</span>
        ) : (
          <span>{xiaoXian}</span>
        ))}
      <span className="mp-sanhe-year mp-layer-2">
        {(decade || hasHour) && xiaoXian}
        {decade ? (
          <NavSpan className="mp-sanhe-year" onClick={nav.year} title={yearTip(p.palaceShowYear)}>
            <span>{p.palaceShowYear}</span>
            <small>{p.palaceShowAge !== null && `${p.palaceShowAge}岁`}</small>
          </NavSpan>
        ) : (
          <span>{p.layerName.liunian}</span>
        )}
      </span>
      {!decade &&
        (p.layerName.liuri ? <span className="mp-layer-4">{p.layerName.liuri}</span> : ages)}
      <span className="mp-sanhe-year">
        {decade && ages}
        <NavSpan className="mp-layer-1 mp-strong" onClick={nav.daxianName} title={TIP_DAXIAN}>
          {p.layerName.daxian}
        </NavSpan>
      </span>
      {!decade && (
        <span className="mp-layer-3">
          {layer === 'liunian' ? p.liuyueShow : p.layerName.liuyue}
        </span>
      )}
      <NavSpan className="mp-layer-0 mp-strong" onClick={nav.benmingName} title={TIP_BENMING}>
        {p.name}
      </NavSpan>
    </div>
  );
}
