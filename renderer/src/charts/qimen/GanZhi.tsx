/*
 * Draws the stem and the branch of a two-character pillar, each in the colour of its own element
 * unless `colored` is false.
 */
import { ganColorVar, wuxingColorVar, wuxingOf } from '../wuxing';

interface TianGanProps {
  gan: string;
  /** In the colour of its element. */
  colored?: boolean;
}

function TianGan({ gan, colored = true }: TianGanProps) {
  return <span style={colored ? { color: ganColorVar(gan) } : undefined}>{gan}</span>;
}

/** A pillar. */
export function GanZhi({ gz, colored = true }: { gz: string; colored?: boolean }) {
  // `charAt` gives '' past the end, so an empty pillar has an empty branch.
  const zhi = gz.charAt(1);
  return (
    <>
      <TianGan gan={gz.charAt(0)} colored={colored} />
      <span style={colored ? { color: wuxingColorVar(wuxingOf(zhi)) } : undefined}>{zhi}</span>
    </>
  );
}
