import type { PanType } from '@vondrel/bridge';
import type { LiuYaoChart } from '@vondrel/liuyao';
import { type ReactNode, useState } from 'react';
import { CastMoment } from '../../charts/CastMoment';
import { LiuYaoPanel } from '../../charts/liuyao/LiuYaoPanel';
import { readableQimenFacts } from '../../charts/qimen/readableFacts';
import { type StudySystem, studySystemOption } from '../studySystem';
import { Launcher } from './Launcher';
import { PaneFrame, PaneTitle } from './PaneFrame';
import { PersonBoard, type StudiedBoard } from './PersonBoard';
import { StyleSwitch } from './StyleSwitch';
import type { Point } from './useDrag';

interface ChartFloatingWindowProps extends StudiedBoard {
  title: string;
  system: StudySystem;
  liuyaoChart?: LiuYaoChart;
  liuyaoText?: string;
  qimenText?: string;
  initialPosition?: Point;
  zIndex: number;
  panType: PanType;
  onPanTypeChange: (panType: PanType) => void;
  onClose: () => void;
  /** Opens the board in its own window. Only charts of persons can do that. */
  onPopOut: () => void;
}

const NARROWEST = 280;
const WIDEST = 480;

/** Shows the board of a case in a floating pane over the conversation. */
export function ChartFloatingWindow(props: ChartFloatingWindowProps) {
  const { title, system, zIndex, panType, onPanTypeChange, onClose, onPopOut } = props;
  const [form, setForm] = useState<'pane' | 'launcher' | 'full'>('pane');
  const [width, setWidth] = useState(380);
  const [position, setPosition] = useState(props.initialPosition ?? null);
  const [launcherAt, setLauncherAt] = useState<Point | null>(null);

  const frame = { title, zIndex, position, onMove: setPosition };
  const close = <PaneButton onClick={onClose}>关闭</PaneButton>;
  if (system === 'liuyao' || system === 'qimen') {
    const isLiuYao = system === 'liuyao';
    return (
      <PaneFrame
        {...frame}
        system={studySystemOption(system).short}
        width={isLiuYao ? 660 : 420}
        tools={close}
      >
        {isLiuYao ? (
          <LiuYaoBoard {...props} />
        ) : (
          <FactsText text={readableQimenFacts(props.qimenText)} />
        )}
      </PaneFrame>
    );
  }

  const isZiwei = system === 'ziwei';
  const named = isZiwei ? {} : { system: studySystemOption(system).short };
  const styles = isZiwei && <StyleSwitch value={panType} onChange={onPanTypeChange} />;
  if (form === 'launcher') {
    return (
      <Launcher
        zIndex={zIndex - 1}
        position={launcherAt}
        onMove={setLauncherAt}
        onOpen={() => setForm('pane')}
      />
    );
  }
  if (form === 'full') {
    return (
      <section
        className="study-pane-full"
        aria-label={title}
        style={{ zIndex: zIndex + 10 }}
        onKeyDown={({ key }) => key === 'Escape' && setForm('pane')}
      >
        <header>
          <PaneTitle title={title} {...named} />
          {styles}
          <PaneButton autoFocus onClick={() => setForm('pane')}>
            退出全屏
          </PaneButton>
        </header>
        <PersonBoard {...props} isWhole />
      </section>
    );
  }
  return (
    <PaneFrame
      {...frame}
      {...named}
      width={width}
      onResize={(wanted) => setWidth(Math.max(NARROWEST, Math.min(wanted, WIDEST)))}
      onDraggedOut={onPopOut}
      tools={
        <>
          {styles}
          <PaneButton title="弹出为独立窗口" onClick={onPopOut}>
            弹出
          </PaneButton>
          <PaneButton onClick={() => setForm('full')}>全屏</PaneButton>
          <PaneButton onClick={() => setForm('launcher')}>缩小</PaneButton>
          {close}
        </>
      }
    >
      <PersonBoard {...props} />
    </PaneFrame>
  );
}

interface PaneButtonProps {
  title?: string;
  autoFocus?: boolean;
  onClick: () => void;
  children: string;
}

const PaneButton = (props: PaneButtonProps) => <button type="button" className="link" {...props} />;

function LiuYaoBoard({ liuyaoChart, liuyaoText }: Partial<ChartFloatingWindowProps>): ReactNode {
  if (!liuyaoChart) return <FactsText text={liuyaoText} none="（该卦例无卦象信息）" />;
  return (
    <>
      <CastMoment chart={liuyaoChart} />
      <LiuYaoPanel chart={liuyaoChart} showNaYin />
    </>
  );
}

const FactsText = ({ text, none = '（该案例无盘面事实）' }: { text?: string; none?: string }) => (
  <pre className="study-pane-facts selectable">{text || none}</pre>
);
