import type { ReactNode } from 'react';
import { PageLink, useActions, useApp } from '../../app';
import { Card } from '../../ui/Card';
import { EmptyState, FailedState, LoadingState } from '../../ui/EmptyState';
import type { useBook } from './useBook';

interface NoTextProps {
  hasFocus: boolean;
  book: ReturnType<typeof useBook>;
}

/** Why there is nothing to read, and what to do about it. */
export function NoText({ hasFocus, book }: NoTextProps): ReactNode {
  const isGuest = useApp((app) => !app.user);
  const { setShowLogin } = useActions();
  const { pack, packName, isMissing, error } = book;
  if (isGuest) {
    // Guests can read books that are on this computer, so wait until that is known.
    if (hasFocus && isMissing === undefined) return <LoadingState />;
    return (
      <EmptyState text="登录后可阅读">
        <button type="button" className="btn btn-primary" onClick={() => setShowLogin(true)}>
          登录
        </button>
      </EmptyState>
    );
  }
  if (!hasFocus) {
    return (
      <EmptyState text="未指定要阅读的书籍 —— 请从「我的资产」书卡或「资源市场」书籍详情的「去阅读」进入。">
        <PageLink page="myassets">去我的资产</PageLink>
      </EmptyState>
    );
  }
  if (error) return <FailedState text={error} onRetry={book.reload} />;
  if (pack === undefined) return <LoadingState />;
  if (pack === 'available' || pack === 'outdated') {
    const isNew = pack === 'available';
    return (
      <Card className="br-download">
        <h2>
          《{packName}》{isNew ? '正文内容包尚未下载' : '有新版本（正文排版）可更新'}
        </h2>
        <p className="hint">
          {isNew
            ? '下载后即可离线阅读完整正文；知识库词条与 AI 讲解共用该内容包，下载一次两处可用。'
            : '更新后将获得最新正文排版与内容。'}
        </p>
        <button
          type="button"
          className="btn btn-primary"
          disabled={book.isDownloading}
          onClick={book.doDownload}
        >
          {book.isDownloading
            ? progressLabel('下载中', book.percent)
            : isNew
              ? '下载内容包'
              : '更新内容包'}
        </button>
      </Card>
    );
  }
  return (
    <EmptyState
      text={
        pack === 'ready'
          ? '本书暂无正文章节（提炼词条可在知识库浏览）。'
          : '该书正文内容包尚未发布 —— 发布后自动出现（现有词条可在知识库浏览）。'
      }
    >
      <PageLink page="kb">去知识库读词条</PageLink>
    </EmptyState>
  );
}

export const progressLabel = (label: string, percent: number | undefined): string =>
  percent === undefined ? `${label}…` : `${label} ${Math.round(percent)}%`;
