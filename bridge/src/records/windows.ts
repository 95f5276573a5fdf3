import type { PanType } from './snapshots';

export interface TabbarRect {
  x: number;
  y: number;
  width: number;
  height: number;
}

export type FloatGroup = 'qimen' | 'liuyao';

/**
 * What the page of a floating window receives once, when it opens. The main process passes it on
 * without checking it; the pages check the persons and tabs in it.
 */
export interface FloatPayload {
  type: 'chart' | 'study' | 'qimen' | 'liuyao';
  /** Absent for chart tabs. */
  group?: FloatGroup;
  uid: string;
  title: string;
  person?: unknown;
  panType?: PanType;
  /** The tab that was dragged out. The caller closes its own copy once the window is open. */
  tab?: unknown;
  qimenTabs?: unknown[];
  activeQimenTabId?: string;
  liuyaoTabs?: unknown[];
  activeLiuYaoTabId?: string;
  system?: 'ziwei' | 'bazi' | 'liuyao' | 'qimen';
}

export interface FloatOptions {
  /** There is only one window for each id. */
  floatId: string;
  width?: number;
  height?: number;
  /** Screen position; the system places the window when absent. */
  x?: number;
  y?: number;
  title?: string;
  payload?: FloatPayload;
}

/** A tab on its way back to the main window. */
export interface MergeTabPayload {
  tab: unknown;
  panType?: PanType;
  group?: FloatGroup;
  qimenTab?: unknown;
}

export interface FloatMergePayload extends MergeTabPayload {
  /** Where the pointer was on the screen when the tab was dropped. */
  screenX: number;
}

export interface MergedTab extends MergeTabPayload {
  /** The drop's place in the main window's page, or null when it is unknown. */
  viewportX: number | null;
}

/** A change of appearance that floating windows follow. */
export interface FloatSettingChange {
  key: string;
  value: string;
}

/** The tabs of a floating window; the page that takes them back checks them. */
export interface TornTabs {
  tabs: readonly unknown[];
  qimenTabs: readonly unknown[];
  liuyaoTabs: readonly unknown[];
  /** The user has closed the window, and doesn't want its saved boards back. */
  isClosed?: boolean;
}
