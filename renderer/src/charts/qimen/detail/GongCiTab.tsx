/*
 * Shows the digest of one palace: why the board has this bureau, what the palace itself says, and
 * its states. `buildGongCiModel` turns chart, configuration and detail into finished lines, while
 * the notes on states come from `relations`. `Row` drops the lines that have no text.
 */
import type { PalaceRelations } from '@vondrel/qimen';
import { type ReactNode, useMemo } from 'react';
import { buildGongCiModel, type GongCiInput } from './gongCi';

interface GongCiTabProps extends GongCiInput {
  relations: PalaceRelations | undefined;
}

export function GongCiTab(props: GongCiTabProps) {
  const { chart, config, detail, relations, showAnGan, showAnZhi, showChangSheng } = props;
  // Memoised on the single fields, because `props` is a new object at every render. A field added
  // to the input has to be added to both lists.
  const model = useMemo(
    () => buildGongCiModel({ chart, config, detail, showAnGan, showAnZhi, showChangSheng }),
    [chart, config, detail, showAnGan, showAnZhi, showChangSheng],
  );
  const { men, xing, shen, gong } = detail.gong;
  const notes = relations?.notes ?? [];
  return (
    <div className="selectable qm-digest">
      <h3>起局（为什么是这个局）</h3>
      <dl>
        <Row label="局">{model.juLine}</Row>
        <Row label="节气">{model.traceLine}</Row>
        <Row label="时刻">{model.timeLine}</Row>
        <Row label="值符">{model.zhiFuLine}</Row>
        <Row label="值使">{model.zhiShiLine}</Row>
        <Row label="口径">
          {model.chips.length > 0 &&
            model.chips.map((chip) => (
              <span key={chip} className="badge">
                {chip}
              </span>
            ))}
        </Row>
      </dl>
      <h3>本宫（单宫断语）</h3>
      <dl>
        <Row label="宫">{model.gongLine}</Row>
        <Row label="凶象">{model.patternsLine}</Row>
        <Row label="十二长生">{model.changShengLine}</Row>
        <Row label="暗干/暗支">{model.anLine}</Row>
      </dl>
      <h3>状态</h3>
      <ul>
        {notes.map((note) => (
          <li key={note}>{note}</li>
        ))}
        {notes.length === 0 && <li>本宫无额外状态</li>}
        {gong === 5 && !men && !xing && !shen && <li>中宫不排门 / 星 / 神</li>}
        {model.centerLine && <li>{model.centerLine}</li>}
      </ul>
    </div>
  );
}

/**
 * Draws nothing, not even the label, if the content is empty or false. An empty array would count
 * as content, which is why the chips are guarded by their length.
 */
function Row({ label, children }: { label: string; children: ReactNode }) {
  return (
    children && (
      <>
        <dt>{label}</dt>
        <dd>{children}</dd>
      </>
    )
  );
}
