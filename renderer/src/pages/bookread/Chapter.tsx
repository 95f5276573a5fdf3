import type { BookChapter, BookPara } from '@vondrel/bridge';
import { isWebAddress } from '@vondrel/bridge';
import { memo } from 'react';

export interface Picture {
  src: string;
  caption: string;
}

interface ChapterProps {
  packId: string;
  chapter: BookChapter;
  heading: string;
  onZoom: (picture: Picture) => void;
}

/** The text of one chapter. Reading positions refer to the elements with `data-block`. */
export const Chapter = memo(function Chapter({ packId, chapter, heading, onZoom }: ChapterProps) {
  const { sections = [] } = chapter;
  return (
    <article className="br-chapter selectable">
      <h2>{heading}</h2>
      {sections.length === 0 && (
        <p className="br-void" data-block="void">
          （本章正文整理中）
        </p>
      )}
      {sections.map(({ title, paras = [] }, i) => (
        <section key={i}>
          {title && <h3 data-block={`${i}-t`}>{title}</h3>}
          {paras.length === 0 && (
            <p className="br-void" data-block={`${i}-void`}>
              （本节正文整理中）
            </p>
          )}
          {paras.map((para, j) => (
            <Para key={j} packId={packId} para={para} block={`${i}-${j}`} onZoom={onZoom} />
          ))}
        </section>
      ))}
    </article>
  );
});

interface ParaProps extends Pick<ChapterProps, 'packId' | 'onZoom'> {
  para: BookPara;
  block: string;
}

function Para({ packId, para, block, onZoom }: ParaProps) {
  const { kind, text, src, alt, caption = '', w, h } = para;
  if (kind === 'image' && src) {
    const address = isWebAddress(src) ? src : desk.pack.assetUrl(packId, src);
    // Reserves the size of the picture, or the text below would move when it loads.
    const size = w && h ? { width: `min(100%, ${w}px * var(--fs), 70vh * ${w / h})` } : undefined;
    return (
      <figure data-block={block}>
        <button
          type="button"
          title="点击放大"
          style={size}
          onClick={() => onZoom({ src: address, caption })}
        >
          <img
            src={address}
            alt={alt || caption}
            width={w}
            height={h}
            loading="lazy"
            draggable={false}
          />
        </button>
        {caption && <figcaption>{caption}</figcaption>}
      </figure>
    );
  }
  if (kind === 'quote') return <blockquote data-block={block}>{text}</blockquote>;
  if (kind === 'note') {
    return (
      <p className="br-note" data-block={block}>
        【注】{text}
      </p>
    );
  }
  return (
    <p className={kind === 'placeholder' ? 'br-void' : 'br-text'} data-block={block}>
      {text}
    </p>
  );
}
