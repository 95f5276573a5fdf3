import type { PackBook } from '@vondrel/bridge';
import { useEffect, useState } from 'react';
import { PageLink } from '../../app';
import { readLocal, writeLocal } from '../../lib/localCopy';
import { useStudyHandOver } from '../../study/handOver/useStudyHandOver';
import { SelectionTip } from '../../study/selection/SelectionTip';
import { useSelectionTip } from '../../study/selection/useSelectionTip';
import { SparkIcon } from '../../ui/icons';
import { Chapter, type Picture } from './Chapter';
import { Toc } from './Toc';
import { useChapter } from './useChapter';
import { Zoom } from './Zoom';

interface ReadingViewProps {
  assetId: string;
  book: PackBook;
  /** The name of the book on the page that opened it. */
  name: string;
  /** The chapter to open, counted from 0; undefined to continue at the last position. */
  chapter: number | undefined;
  entryCount: number;
  /** Undefined if there is no newer version. */
  update: { label: string; isRunning: boolean; start: () => void } | undefined;
}

const TOC_KEY = 'vdl.bookreader.tocOpen';

/** The text, one chapter at a time, with the chapters beside it. */
export function ReadingView(props: ReadingViewProps) {
  const { assetId, book, name, entryCount, update } = props;
  const { chapters } = book;
  const { area, chapter, resumed, isRestored, goChapter } = useChapter(
    assetId,
    book,
    props.chapter,
  );
  const { askAiAboutSelection } = useStudyHandOver();
  const selection = useSelectionTip('br-main');
  const [picture, setPicture] = useState<Picture | null>(null);
  const [isTocOpen, setTocOpen] = useState(() => readLocal(TOC_KEY) !== '0');
  useEffect(() => writeLocal(TOC_KEY, isTocOpen ? '1' : '0'), [isTocOpen]);

  const current = chapters[chapter]!;
  const title = book.title || name;
  const heading = `第 ${current.no ?? chapter + 1} 章 · ${current.title ?? ''}`;
  const tocLabel = isTocOpen ? '收起目录' : '展开目录';
  return (
    <div className="br-body">
      {isTocOpen && (
        <Toc chapters={chapters} current={chapter} resumed={resumed?.chapter} onPick={goChapter} />
      )}
      <button
        type="button"
        className="br-fold"
        title={`点击${tocLabel}`}
        aria-label={tocLabel}
        aria-expanded={isTocOpen}
        onClick={() => setTocOpen(!isTocOpen)}
      >
        {isTocOpen ? '‹' : '›'}
      </button>
      <div className="br-page">
        <header className="br-head">
          <div>
            <h1>{title}</h1>
            <p className="hint">
              {resumed
                ? `续读中 · 第 ${resumed.chapter + 1} 章${resumed.title && ` · ${resumed.title}`}${
                    isRestored ? ' · 已回到上次位置' : ''
                  }（左侧目录可跳章）`
                : `免费全文 · 共 ${chapters.length} 章${
                    entryCount > 0 ? '（AI 词条 / AI 讲解在知识库）' : ''
                  }`}
            </p>
          </div>
          {update && (
            <button
              type="button"
              className="btn btn-primary"
              title="检测到新版内容包"
              disabled={update.isRunning}
              onClick={update.start}
            >
              {update.label}
            </button>
          )}
          {entryCount > 0 && (
            <PageLink page="kb" className="btn btn-bare" title="词条浏览 / AI 讲解 / 收藏">
              知识库词条
            </PageLink>
          )}
        </header>
        <div ref={area} className="br-main" tabIndex={-1} onMouseUp={selection.onMouseUp}>
          <div className="br-column">
            <Chapter packId={assetId} chapter={current} heading={heading} onZoom={setPicture} />
            <nav className="br-pager" aria-label="翻章">
              <button
                type="button"
                className="btn"
                disabled={chapter === 0}
                onClick={() => goChapter(chapter - 1)}
              >
                ‹ 上一章
              </button>
              <span className="hint">
                {chapter + 1} / {chapters.length}
              </span>
              <button
                type="button"
                className="btn"
                disabled={chapter === chapters.length - 1}
                onClick={() => goChapter(chapter + 1)}
              >
                下一章 ›
              </button>
            </nav>
          </div>
        </div>
      </div>
      <SelectionTip
        tip={selection.tip}
        onClear={selection.clear}
        save={{
          source: 'booksel',
          tags: '书籍摘录',
          refId: assetId,
          section: heading,
          titlePrefix: title && `《${title}》 ${heading}`,
        }}
        actions={[
          {
            key: 'ask',
            sign: <SparkIcon />,
            label: '问 AI',
            onClick: (text) =>
              askAiAboutSelection(text, { bookId: assetId, bookName: title, bookChapter: heading }),
          },
        ]}
      />
      {picture && <Zoom picture={picture} onClose={() => setPicture(null)} />}
    </div>
  );
}
