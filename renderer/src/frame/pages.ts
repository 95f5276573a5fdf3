/*
 * Maps each page key to its title and to a function that loads its component. The loaders use
 * dynamic imports, so listing a page here doesn't run its module; that happens when its loader is
 * first called. Each picks one named export, so callers get a component and not a module.
 */
import type { ComponentType } from 'react';
import type { PageKey } from '../app';

interface PageEntry {
  title: string;
  /** Loads the code when the page is first opened. */
  load: () => Promise<ComponentType>;
}

/**
 * The full `Record` makes the compiler demand an entry for a newly added page key, so a lookup by
 * `PageKey` needs no check for undefined.
 */
export const PAGES: Readonly<Record<PageKey, PageEntry>> = {
  chart: {
    title: '命盘',
    // A failed import rejects the returned promise, and handling that is left to the caller. The
    // startup script, for example, ignores it for the last open page.
    load: async () => (await import('../pages/chart/ChartCenter')).ChartCenter,
  },
  qimen: {
    title: '奇门遁甲',
    // The same module also exports `QimenFloatApp`, which the floating window uses instead.
    load: async () => (await import('../pages/qimen/Qimen')).Qimen,
  },
  liuyao: {
    title: '六爻',
    load: async () => (await import('../pages/liuyao/LiuYao')).LiuYao,
  },
  home: { title: '首页', load: async () => (await import('../pages/home/Home')).Home },
  recent: {
    title: '最近打开',
    load: async () => (await import('../pages/recent/Recent')).Recent,
  },
  library: {
    title: '档案库',
    load: async () => (await import('../pages/library/Library')).Library,
  },
  kb: {
    title: '知识库',
    load: async () => (await import('../pages/kb/Knowledge')).Knowledge,
  },
  study: {
    title: 'AI 研习',
    // Not the component behind the `study` body of a floating window, which comes from another
    // module.
    load: async () => (await import('../pages/study/StudyChat')).StudyChat,
  },
  market: {
    title: '资源市场',
    load: async () => (await import('../pages/market/Market')).Market,
  },
  myassets: {
    title: '我的资产',
    load: async () => (await import('../pages/myassets/MyAssets')).MyAssets,
  },
  bookread: {
    title: '书阅读',
    load: async () => (await import('../pages/bookread/BookReader')).BookReader,
  },
  plaza: {
    title: '研习广场',
    load: async () => (await import('../pages/plaza/Plaza')).Plaza,
  },
  certification: {
    title: '认证中心',
    load: async () => (await import('../pages/certification/Certification')).Certification,
  },
  message: {
    title: '消息中心',
    load: async () => (await import('../pages/message/MessageCenter')).MessageCenter,
  },
  profile: {
    title: '个人中心',
    load: async () => (await import('../pages/profile/Profile')).Profile,
  },
  settings: {
    title: '设置',
    load: async () => (await import('../pages/settings/Settings')).Settings,
  },
  help: { title: '帮助', load: async () => (await import('../pages/help/Help')).Help },
};
