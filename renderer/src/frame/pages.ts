import type { ComponentType } from 'react';
import type { PageKey } from '../app';

export interface PageEntry {
  key: PageKey;
  title: string;
  /** Loads the code when the page is first opened. */
  load: () => Promise<ComponentType>;
}

/** All pages that can be opened. Links to other pages are hidden. */
export const PAGES: readonly PageEntry[] = [
  {
    key: 'chart',
    title: '命盘',
    load: async () => (await import('../pages/chart/ChartCenter')).ChartCenter,
  },
  {
    key: 'qimen',
    title: '奇门遁甲',
    load: async () => (await import('../pages/qimen/Qimen')).Qimen,
  },
  {
    key: 'liuyao',
    title: '六爻',
    load: async () => (await import('../pages/liuyao/LiuYao')).LiuYao,
  },
  { key: 'home', title: '首页', load: async () => (await import('../pages/home/Home')).Home },
  {
    key: 'recent',
    title: '最近打开',
    load: async () => (await import('../pages/recent/Recent')).Recent,
  },
  {
    key: 'library',
    title: '档案库',
    load: async () => (await import('../pages/library/Library')).Library,
  },
  {
    key: 'kb',
    title: '知识库',
    load: async () => (await import('../pages/kb/Knowledge')).Knowledge,
  },
  {
    key: 'study',
    title: 'AI 研习',
    load: async () => (await import('../pages/study/StudyChat')).StudyChat,
  },
  {
    key: 'market',
    title: '资源市场',
    load: async () => (await import('../pages/market/Market')).Market,
  },
  {
    key: 'myassets',
    title: '我的资产',
    load: async () => (await import('../pages/myassets/MyAssets')).MyAssets,
  },
  {
    key: 'bookread',
    title: '书阅读',
    load: async () => (await import('../pages/bookread/BookReader')).BookReader,
  },
  {
    key: 'plaza',
    title: '研习广场',
    load: async () => (await import('../pages/plaza/Plaza')).Plaza,
  },
  {
    key: 'certification',
    title: '认证中心',
    load: async () => (await import('../pages/certification/Certification')).Certification,
  },
  {
    key: 'message',
    title: '消息中心',
    load: async () => (await import('../pages/message/MessageCenter')).MessageCenter,
  },
  {
    key: 'profile',
    title: '个人中心',
    load: async () => (await import('../pages/profile/Profile')).Profile,
  },
  {
    key: 'settings',
    title: '设置',
    load: async () => (await import('../pages/settings/Settings')).Settings,
  },
  { key: 'help', title: '帮助', load: async () => (await import('../pages/help/Help')).Help },
];
