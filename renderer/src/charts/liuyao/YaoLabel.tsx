import type { YaoRecord } from '@vondrel/liuyao';
import './panel.css';

/** 六亲 and 纳甲 of a line. Branch and element stand out, because readers look for these. */
export function YaoLabel({ y, showNaYin }: { y: YaoRecord; showNaYin: boolean }) {
  return (
    <span className="ly-label">
      <span className="ly-minor">{y.liuQin}</span>
      <span className="ly-ganzhi">
        <small>{y.tiangan}</small>
        {y.dizhi}
        {y.wuxing}
      </span>
      {showNaYin && y.naYin && <span className="ly-minor">{y.naYin}</span>}
    </span>
  );
}

export function YaoGraphic({ yin }: { yin: boolean }) {
  return <i className={yin ? 'ly-bar ly-yin' : 'ly-bar'} />;
}
