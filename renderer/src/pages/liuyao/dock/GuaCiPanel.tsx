/*
 * Shows the texts of a hexagram and of the one it changes into, each line styled by its kind. The
 * texts are in a module that is imported on demand, so the panel first renders without them and
 * fills in once the lookup function is in state.
 */
import type { GuaInfo, LiuYaoChart } from '@vondrel/liuyao';
import { useEffect, useState } from 'react';
import { reportError } from '../../../lib/reportError';
import type { GuaCiRecord } from '../../../texts/guaCi';
import { SidePanel } from '../../../ui/SidePanel';
import { guaCiKinds } from './guaCiKind';
import './guaCi.css';

type FindText = (name: string) => GuaCiRecord | undefined;

/** The classical texts on the hexagram, and on the one that it changes into. */
export function GuaCiPanel({ chart, onClose }: { chart: LiuYaoChart; onClose: () => void }) {
  const { benGua, bianGua } = chart;
  const [find, setFind] = useState<FindText>();
  useEffect(() => {
    // The lookup is wrapped in an arrow function because React would call a bare function given to
    // setFind as an updater and store its result.
    import('../../../texts/guaCi').then(
      ({ guaCiByName }) => setFind(() => guaCiByName),
      (error: unknown) => reportError('卦辞未能加载', error),
    );
  }, []);
  return (
    <SidePanel title="卦辞 · 爻辞 · 彖象" closeLabel="收起面板" onClose={onClose}>
      <div className="selectable gua-texts" key={benGua.name}>
        {!find && <p className="hint">正在加载原文…</p>}
        <GuaTexts tag="主卦" gua={benGua} find={find} />
        {bianGua ? (
          <GuaTexts tag="变卦" gua={bianGua} find={find} />
        ) : (
          <p className="hint">本卦无动爻，故无变卦。</p>
        )}
        <p className="hint">原文为《易经》通行本（含彖、象、文言）；爻辞自下而上。</p>
      </div>
    </SidePanel>
  );
}

interface GuaTextsProps {
  tag: '主卦' | '变卦';
  gua: GuaInfo;
  find: FindText | undefined;
}

function GuaTexts({ tag, gua, find }: GuaTextsProps) {
  // Empty both while the texts load and when the name is not found; the hint at the end checks
  // find to tell the two apart.
  const lines = find?.(gua.name)?.lines ?? [];
  // Runs parallel to lines, so the same index serves both.
  const kinds = guaCiKinds(lines);
  return (
    <section>
      <header>
        <span className={tag === '变卦' ? 'badge badge-brand' : 'badge'}>{tag}</span>
        <h3>{gua.name}</h3>
        {gua.symbol}
        <span className="hint">{`${gua.upperName}上${gua.lowerName}下`}</span>
      </header>
      {lines.map((line, index) => (
        <p key={index} className={`gua-${kinds[index]}`}>
          {line}
        </p>
      ))}
      {find && lines.length === 0 && <p className="hint">未收录该卦原文</p>}
    </section>
  );
}
