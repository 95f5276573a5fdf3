import { useEffect, useRef, useState } from 'react';
import { collectChartHtml } from '../../answers/html/collectChartHtml';
import { Markdown } from '../../answers/markdown/Markdown';
import { ExportMenu } from '../../export/ExportMenu';
import { Page } from '../../ui/Page';
import { TextArea } from '../../ui/TextArea';
import sample from './sample.md?raw';
import './TrialPage.css';

/** Shows any text like an answer of the AI, at once or streamed. */
export function TrialPage() {
  const [text, setText] = useState(sample);
  const [piece, setPiece] = useState(6);
  /** The number of characters shown so far while the text is being streamed. */
  const [length, setLength] = useState<number | null>(null);
  const answer = useRef<HTMLDivElement>(null);

  useEffect(() => {
    if (length === null) return undefined;
    const frame = requestAnimationFrame(() =>
      setLength(length < text.length ? length + piece : null),
    );
    return () => cancelAnimationFrame(frame);
  }, [length, piece, text]);

  const isGrowing = length !== null;
  const tools = (
    <>
      <ExportMenu
        title="答案试排"
        scene="study"
        chat={[
          { role: 'user', content: '这盘怎么看？' },
          { role: 'assistant', content: text },
        ]}
        collectChartHtml={() => collectChartHtml(answer.current)}
        captureCharts={async () => []}
      />
      <label className="trial-piece">
        每次字数
        <input
          className="field"
          type="number"
          min={1}
          value={piece}
          onChange={(event) => setPiece(Math.max(1, event.target.valueAsNumber || 1))}
        />
      </label>
      <button type="button" className="btn" onClick={() => setLength(isGrowing ? null : 0)}>
        {isGrowing ? '显示全文' : '逐字生成'}
      </button>
    </>
  );
  return (
    <Page title="答案试排" layout="fixed" tools={tools}>
      <div className="trial">
        <TextArea
          className="field"
          aria-label="原文"
          value={text}
          onChange={(event) => setText(event.target.value)}
        />
        <div ref={answer} className="card trial-answer" role="article">
          <Markdown text={isGrowing ? text.slice(0, length) : text} streaming={isGrowing} />
        </div>
      </div>
    </Page>
  );
}
