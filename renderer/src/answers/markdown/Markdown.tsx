import { isWebAddress } from '@vondrel/bridge';
import { Fragment, memo, type ReactNode } from 'react';
import { ChartBlock } from '../charts/ChartBlock';
import { cellClass } from './cellClass';
import { type Inline, inlineNodes } from './inline';
import { numberRoom } from './numberRoom';
import { type MdBlock, type MdList, parseMd } from './parseMd';
import './markdown.css';

interface MarkdownProps {
  text: string;
  /** True while the answer is still arriving. */
  streaming?: boolean;
}

/**
 * Shows an answer with its charts. The scrolling parent should have `contain: strict`, so that a
 * growing answer causes no layout outside it.
 */
export function Markdown({ text, streaming = false }: MarkdownProps) {
  const blocks = parseMd(text);
  const last = blocks.at(-1);
  if (!last) return null;
  // An incomplete chart shows a placeholder, so it needs no cursor.
  const hasCursor = streaming && !/[\r\n]$/.test(text) && last.t !== 'chart';
  const isWithin = last.t === 'p';
  return (
    <div className="study-md selectable">
      {blocks.map((block, i) => (
        // The index can be the key, because new blocks are only added at the end.
        <Block key={i} block={block} hasCursor={hasCursor && isWithin && block === last} />
      ))}
      {hasCursor && !isWithin && <Cursor />}
    </div>
  );
}

/** Memoized, because new text only changes the last block. */
const Block = memo(
  function Block({ block, hasCursor }: { block: MdBlock; hasCursor: boolean }) {
    switch (block.t) {
      case 'p':
        return (
          <p>
            <Lines lines={block.lines} />
            {hasCursor && <Cursor />}
          </p>
        );
      case 'h': {
        const Heading = `h${block.level}` as 'h1';
        return (
          <Heading>
            <Line text={block.text} />
          </Heading>
        );
      }
      case 'hr':
        return <hr />;
      case 'code':
        return (
          <pre className={block.lang && `language-${block.lang}`}>
            <code>{block.text}</code>
          </pre>
        );
      case 'chart':
        return <ChartBlock raw={block.raw} closed={block.closed} />;
      case 'quote':
        return (
          <blockquote>
            <Lines lines={block.lines} />
          </blockquote>
        );
      case 'ul':
      case 'ol':
        return (
          <ListTag {...block} kind={block.t}>
            {block.sub && <ListTag {...block.sub} />}
          </ListTag>
        );
      case 'table':
        return <Table head={block.head} rows={block.rows} />;
    }
  },
  (before, now) =>
    before.hasCursor === now.hasCursor &&
    JSON.stringify(before.block) === JSON.stringify(now.block),
);

const Cursor = () => (
  <span className="study-cursor" aria-hidden="true">
    ▍
  </span>
);

/** Renders a list. `children` are put into its last item. */
function ListTag({ children, ...list }: MdList & { children?: ReactNode }) {
  const { kind: List, items, start, years } = list;
  return (
    <List start={start} style={{ paddingLeft: numberRoom(list) }}>
      {items.map((item, i) => (
        <li key={i} value={years?.[i]}>
          <Line text={item} />
          {i === items.length - 1 && children}
        </li>
      ))}
    </List>
  );
}

function Table({ head, rows }: { head: string[]; rows: string[][] }) {
  return (
    <div className="study-md-table">
      <table>
        <thead>
          <tr>
            {head.map((cell, i) => (
              <th key={i}>
                <Line text={cell} />
              </th>
            ))}
          </tr>
        </thead>
        {rows.length > 0 && (
          <tbody>
            {rows.map((row, i) => (
              <tr key={i}>
                {row.map((cell, j) => (
                  <td key={j} className={cellClass(cell)}>
                    <Line text={cell} />
                  </td>
                ))}
              </tr>
            ))}
          </tbody>
        )}
      </table>
    </div>
  );
}

const Lines = ({ lines }: { lines: readonly string[] }) =>
  lines.map((line, i) => (
    <Fragment key={i}>
      {i > 0 && <br />}
      <Line text={line} />
    </Fragment>
  ));

const Line = ({ text }: { text: string }) =>
  inlineNodes(text).map((piece, i) => <Fragment key={i}>{drawn(piece)}</Fragment>);

function drawn({ kind, text, source, target }: Inline): ReactNode {
  if (kind === 'text') return text;
  if (kind !== 'link') {
    const Mark = kind;
    return <Mark>{text}</Mark>;
  }
  // Links that are not web addresses are shown as text.
  if (!isWebAddress(target)) return source;
  return (
    <a href={target} target="_blank" rel="noreferrer">
      {text}
    </a>
  );
}
