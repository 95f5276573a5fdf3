import type { PanType } from './snapshots';

export interface TabbarRect {
  x: number;
  y: number;
  width: number;
  height: number;
}

export type FloatGroup = 'qimen' | 'liuyao';

/**
 * What the page of a floating window receives, once. The main process hands it on without looking
 * inside; the records of persons and tabs belong to the pages, which check what they read.
 */
export interface FloatPayload {
  type: 'chart' | 'study' | 'qimen' | 'liuyao';
  /** Absent for chart tabs. */
  group?: FloatGroup;
  uid: string;
  title: string;
  person?: unknown;
  panType?: PanType;
  /** The torn-out tab; the caller closes its own copy when the window opened. */
  tab?: unknown;
  qimenTabs?: unknown[];
  activeQimenTabId?: string;
  liuyaoTabs?: unknown[];
  activeLiuYaoTabId?: string;
  system?: 'ziwei' | 'bazi' | 'liuyao' | 'qimen';
}

export interface FloatOptions {
  /** One window for each identity. */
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
}
