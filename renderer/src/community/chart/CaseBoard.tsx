/*
 * Draws a saved case with the panel for its `kind`, and the moment of casting above it if the
 * chart has one. Nothing here changes the chart.
 */
import { CastMoment } from '../../charts/CastMoment';
import { LiuYaoPanel } from '../../charts/liuyao/LiuYaoPanel';
import type { QimenPlateOptions } from '../../charts/qimen/plateOptions';
import { QimenPlate } from '../../charts/qimen/QimenPlate';
import type { Snapshot } from './attached';

/**
 * Fixed options, independent of the reader's settings. As a constant outside the component, the
 * object stays the same across renders.
 */
const OPTIONS: QimenPlateOptions = {
  anGan: true,
  anZhi: false,
  wangShuai: true,
  palaceColor: true,
  wuxingColor: true,
  gongTip: false,
  gua: true,
  diZhi: true,
  gongHover: false,
  changSheng: false,
  menGongPo: true,
  fullName: true,
  jiLine: true,
};
/**
 * Fills the plate's handler, so picking a palace has no effect here.
 */
const pickNothing = () => {};

/** The board of a saved case, read-only. */
export const CaseBoard = ({ snapshot }: { snapshot: Snapshot }) => (
  <div className="topic-case" data-kind={snapshot.kind}>
    {/* Boards sent by other users may lack `timeInfo`. */}
    {snapshot.chart.timeInfo && <CastMoment chart={snapshot.chart} />}
    {snapshot.kind === 'LIUYAO' ? (
      <LiuYaoPanel chart={snapshot.chart} />
    ) : (
      <QimenPlate chart={snapshot.chart} options={OPTIONS} onPickGong={pickNothing} />
    )}
  </div>
);
