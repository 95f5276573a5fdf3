import { event, message, request } from '../declare';
import type {
  FloatMergePayload,
  FloatOptions,
  FloatPayload,
  FloatSettingChange,
  MergedTab,
  TabbarRect,
  TornTabs,
} from '../records/windows';
import type { OkResult } from '../results';

export const window = {
  /** Restores the window size at which a chart board has its full scale. */
  restoreSize: request<[], void>(),
  createFloat: request<[opts: FloatOptions], OkResult>(),
  closeFloat: request<[floatId: string], OkResult>(),
  /**
   * Each page gets the payload only once. A page that replaces a crashed one gets the tabs as they
   * were.
   */
  getFloatPayload: request<[], OkResult<{ payload?: FloatPayload }>>(),
  /**
   * A floating window sends its tabs after each change, so that the main window can open them when
   * that window is gone.
   */
  keepTabs: message<[tabs: TornTabs]>(),
  /**
   * The tabs of floating windows that are gone, one record for each window, until the main window
   * takes them over.
   */
  getLeftTabs: request<[], TornTabs[]>(),
  /** The main window has taken over the first `count` records and will remember them itself. */
  leftTabsAdopted: message<[count: number]>(),
  onFloatClosed: event<string>(),
  /** A floating window was closed, so there are new `getLeftTabs`. */
  onTabsLeft: event<null>(),
  reportTabRect: message<[rect: TabbarRect | null]>(),
  getMainTabRect: request<[], OkResult<{ rect: TabbarRect | null }>>(),
  mergeHover: message<[screenX: number | null]>(),
  moveFloatTo: message<[x: number, y: number]>(),
  mergeTab: request<[payload: FloatMergePayload], OkResult>(),
  onMergeTab: event<MergedTab>(),
  /** The dragged tab's place in the main window's page; null when the drag has left. */
  onMergeHover: event<number | null>(),
  broadcastSetting: message<[change: FloatSettingChange]>(),
  onSettingChanged: event<FloatSettingChange>(),
};
