import { useEffect, useState } from 'react';
import { useActions, useApp } from '../../app';
import { READ_THEMES } from '../../settings/appearance/readThemes';
import { readSetting } from '../../settings/table';
import { Page } from '../../ui/Page';
import { NoText, progressLabel } from './NoText';
import { ReadingView } from './ReadingView';
import { ThemePanel } from './ThemePanel';
import { useBook } from './useBook';
import './bookread.css';
import './readThemes.css';

const BACK_LABEL = { myassets: '我的资产', kb: '知识库', market: '资源市场' };

/** One book, opened by another page. */
export function BookReader() {
  const focus = useFocus();
  const { assetId = '', name = '', from = 'myassets', chapter } = focus ?? {};
  const { setPage } = useActions();
  const book = useBook(focus?.assetId);
  const theme = useApp((app) => readSetting(app.settings, 'book.readTheme'));
  const [isChoosing, setChoosing] = useState(false);
  const themeLabel = READ_THEMES.find(({ key }) => key === theme)?.label;
  const isReadable = book.pack === 'ready' && !!book.book?.chapters.length;

  return (
    <div className={`br br-${theme}`}>
      <Page
        title="书阅读"
        layout="fixed"
        back={{ label: BACK_LABEL[from], onClick: () => setPage(from) }}
        tools={
          <button
            type="button"
            className="btn btn-bare"
            aria-pressed={theme !== 'default'}
            title="护眼模式：只改变阅读器的底色与文字色，不影响软件其它页面；选择会被记住"
            onClick={() => setChoosing(true)}
          >
            {theme === 'default' ? '护眼模式' : `护眼 · ${themeLabel}`}
          </button>
        }
      >
        {isReadable && book.book ? (
          <ReadingView
            assetId={assetId}
            book={book.book}
            name={name}
            chapter={chapter}
            entryCount={book.entryCount}
            update={
              book.hasUpdate
                ? {
                    label: book.isDownloading
                      ? progressLabel('更新中', book.percent)
                      : '有新版 · 更新',
                    isRunning: book.isDownloading,
                    start: book.doDownload,
                  }
                : undefined
            }
          />
        ) : (
          <NoText hasFocus={focus !== null} book={book} />
        )}
      </Page>
      {isChoosing && <ThemePanel current={theme} onClose={() => setChoosing(false)} />}
    </div>
  );
}

/**
 * The book that another page asked for. It is cleared at once, so that a later visit doesn't open
 * it again.
 */
function useFocus() {
  const handed = useApp((app) => app.bookReadFocus);
  const { setBookReadFocus } = useActions();
  const [focus] = useState(handed);
  useEffect(() => setBookReadFocus(null), [setBookReadFocus]);
  return focus;
}
