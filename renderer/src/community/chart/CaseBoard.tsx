import { Component, type ReactNode } from 'react';
import { CastMoment } from '../../charts/CastMoment';
import { LiuYaoPanel } from '../../charts/liuyao/LiuYaoPanel';
import type { QimenPlateOptions } from '../../charts/qimen/plateOptions';
import { QimenPlate } from '../../charts/qimen/QimenPlate';
import type { Snapshot } from './attached';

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

interface DrawableProps {
  /** Called when the board inside can't be drawn. */
  onBroken: () => void;
  children: ReactNode;
}

/** An error boundary, so that a malformed board doesn't take down the page. */
export class Drawable extends Component<DrawableProps, { isBroken: boolean }> {
  override state = { isBroken: false };

  static getDerivedStateFromError() {
    return { isBroken: true };
  }

  override componentDidCatch(error: unknown) {
    console.error('[consultation] 盘面快照解析失败:', error);
    this.props.onBroken();
  }

  override render() {
    return !this.state.isBroken && this.props.children;
  }
}
