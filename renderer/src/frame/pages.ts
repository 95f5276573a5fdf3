import type { ComponentType } from 'react';
import type { PageKey } from '../app';
import { ChartCenter } from '../pages/chart/ChartCenter';
import { Home } from '../pages/home/Home';
import { Library } from '../pages/library/Library';
import { Recent } from '../pages/recent/Recent';

interface PageEntry {
  key: PageKey;
  title: string;
  component: ComponentType;
}

/** The pages that are built. Nothing leads to one that does not stand here. */
export const PAGES: readonly PageEntry[] = [
  { key: 'chart', title: '命盘', component: ChartCenter },
  { key: 'home', title: '首页', component: Home },
  { key: 'recent', title: '最近打开', component: Recent },
  { key: 'library', title: '档案库', component: Library },
];
