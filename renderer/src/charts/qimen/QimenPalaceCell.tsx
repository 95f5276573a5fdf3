/*
 * Draws one palace as a button, from the texts that `buildCell` prepared and the display options.
 * The upper part holds hidden stems, god, marks and star, the door follows, and the lower part
 * holds the stems, branches and trigram. The centre takes a different form when it has no star,
 * door or god. `view` already has empty strings for missing data, so the parts mostly just test
 * for an empty text.
 */
import { memo, type ReactNode } from 'react';
import { ganColorVar, wuxingColorOf } from '../wuxing';
import { elementOfMen, elementOfStar, type PalaceView } from './cell';
import { KONG_ZHU_CHAR } from './footerMarks';
import { qimenGongCoord } from './grid';
import type { QimenPlateOptions } from './plateOptions';

/**
 * `memo` compares these props by identity. Picking another palace changes `selected` in the old
 * and the new one only, so the other palaces are not drawn again as long as `view` and `options`
 * remain the same objects. A copy of either made during rendering would undo this.
 */
interface QimenPalaceCellProps {
  view: PalaceView;
  options: QimenPlateOptions;
  selected: boolean;
}

/**
 * One palace. The board handles its clicks: without a handler among the props, `memo` draws it
 * again only when it looks different.
 */
export const QimenPalaceCell = memo(function QimenPalaceCell(props: QimenPalaceCellProps) {
  const { view, options, selected } = props;
  const { gong, gua, isCenter, centerLayers } = view;
  // A bare centre shows its two stems together with the lodging tip. A centre with layers of its
  // own puts its stems where the other palaces have them and the tip at the bottom, so the tip is
  // drawn once in either case.
  const isBare = isCenter && !centerLayers;
  const { row, col } = qimenGongCoord(gong) ?? {};
  return (
    <button
      type="button"
      className={`qm-cell${isCenter ? ' qm-center' : ''}`}
      style={{ gridArea: `${row} / ${col}` }}
      data-gong={gong}
      aria-label={`${gua}${gong}宫`}
      aria-pressed={selected}
    >
      <span className="qm-upper">
        <span className="qm-edge">
          <HiddenStems view={view} options={options} />
          <span className="qm-shen">
            <Name full={view.shen} short={view.shenShort} />
          </span>
          <Marks view={view} />
        </span>
        {view.xing && <Star view={view} options={options} />}
      </span>
      {view.men && <Door view={view} options={options} />}
      {isBare && (
        <span className="qm-lodged">
          <Stem gan={view.tianGan} options={options} />
          <Stem gan={view.diGan} options={options} />
          <JiTip text={view.jiTip} />
        </span>
      )}
      <span className="qm-lower">
        {!isBare && view.tianGan && <HeavenStem view={view} options={options} />}
        <span className="qm-edge">
          <span className="qm-zhi">{options.diZhi && !isCenter && view.zhiLabel}</span>
          <span className="qm-gua">
            {options.gua && gua}
            {options.gua && options.gongTip && (
              <small>
                {view.direction} · {view.element}
              </small>
            )}
          </span>
          <span className="qm-stem">{!isBare && <Stem gan={view.diGan} options={options} />}</span>
        </span>
        {centerLayers && <JiTip text={view.jiTip} />}
      </span>
    </button>
  );
});

type Part = Pick<QimenPalaceCellProps, 'view' | 'options'>;

/**
 * Renders both forms. CSS shows one of them, depending on the setting and the width of the window.
 */
function Name({ full, short }: { full: string; short: string }) {
  return (
    <>
      <span className="qm-full">{full}</span>
      <span className="qm-short">{short}</span>
    </>
  );
}

function HiddenStems({ view: { anGan, anZhi }, options }: Part) {
  // Applies to the hidden stem alone; its label and the hidden branch keep the colour of the text.
  const color = options.wuxingColor ? ganColorVar(anGan) : undefined;
  return (
    <span className="qm-an">
      {options.anGan && anGan && (
        <span>
          暗干<b style={{ color }}>{anGan}</b>
        </span>
      )}
      {options.anZhi && anZhi && (
        <span>
          暗支<i>{anZhi}</i>
        </span>
      )}
    </span>
  );
}

function Marks({ view: { isZhiFu, isZhiShi, kongSources, maXing } }: Pick<Part, 'view'>) {
  // The same branch can be listed more than once. 亥 twice gives 马亥 and counts as one horse, while
  // 亥 and 巳 give 马亥巳 and set `data-long`. The attribute has to be `undefined` to disappear,
  // because React would write `false` out as text.
  const horses = [...new Set(maXing)];
  return (
    <span className="qm-marks">
      {isZhiFu && <i className="qm-fu">符</i>}
      {isZhiShi && <i className="qm-shi">使</i>}
      {kongSources.map((pillar) => (
        <i key={pillar} className="qm-kong">
          {KONG_ZHU_CHAR[pillar]}
        </i>
      ))}
      {horses.length > 0 && (
        <i className="qm-ma" data-long={horses.length > 1 || undefined}>
          马{horses.join('')}
        </i>
      )}
    </span>
  );
}

/**
 * With the setting off there is no style at all, and the colour comes from the style sheet.
 */
const colorOf = (element: string | undefined, { wuxingColor }: QimenPlateOptions) =>
  wuxingColor ? { color: wuxingColorOf(element) } : undefined;

/**
 * The colour rests on `elementOfStar`, as does `wsStar` in `buildCell`, so the two agree. It is
 * given the full name even when CSS shows the short one.
 */
function Star({ view: { xing, xingShort, wsStar, isZhiFu }, options }: Part) {
  return (
    <span className="qm-star">
      <b data-duty={isZhiFu || undefined} style={colorOf(elementOfStar(xing), options)}>
        <Name full={xing} short={xingShort} />
      </b>
      {wsStar && <small>{wsStar}</small>}
    </span>
  );
}

/**
 * `menGongPo` can only be 迫, 制 or empty here, and the option hides it. `wsDoor` needs no option of
 * its own: it is already empty when 旺衰 is turned off.
 */
function Door({ view: { men, menShort, menGongPo, wsDoor, isZhiShi }, options }: Part) {
  return (
    <span className="qm-men">
      <b data-duty={isZhiShi || undefined} style={colorOf(elementOfMen(men), options)}>
        <Name full={men} short={menShort} />
      </b>
      <span className="qm-words">
        {options.menGongPo && menGongPo && <i className="qm-omen">{menGongPo}</i>}
        {wsDoor && <small>{wsDoor}</small>}
      </span>
    </span>
  );
}

/** Right above the earth stem. */
function HeavenStem({ view, options }: Part) {
  // Only the 长生 word depends on an option here. The marks 刑 and 墓 appear whenever the palace has
  // them.
  const { tianGan, csTian, wsGan, jiXingMark, ruMuMark } = view;
  return (
    <span className="qm-stem">
      <span className="qm-words">
        {options.changSheng && csTian && <i>{csTian}</i>}
        <span>
          {wsGan && <small>{wsGan}</small>}
          {jiXingMark && <i className="qm-omen">{jiXingMark}</i>}
          {ruMuMark && <i className="qm-omen">{ruMuMark}</i>}
        </span>
      </span>
      <Stem gan={tianGan} options={options} />
    </span>
  );
}

/**
 * An empty stem is returned as the empty string, which React draws as nothing, so callers may pass
 * a missing stem.
 */
const Stem = ({ gan, options }: { gan: string; options: QimenPlateOptions }): ReactNode =>
  gan && (
    <b className="qm-gan" style={{ color: options.wuxingColor ? ganColorVar(gan) : undefined }}>
      {gan}
    </b>
  );

const JiTip = ({ text }: { text: string }) => <span className="qm-ji">{text}</span>;
