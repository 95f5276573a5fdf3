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
  /** Back to the size in which the chart board has its full scale. */
  restoreSize: request<[], void>(),
  createFloat: request<[opts: FloatOptions], OkResult>(),
  closeFloat: request<[floatId: string], OkResult>(),
  /** Handed out once to each page. One that takes the place of a crashed page gets the tabs as they were. */
  getFloatPayload: request<[], OkResult<{ payload?: FloatPayload }>>(),
  /** Told by a floating window after each change, for the main window of the next start. */
  keepTabs: message<[tabs: TornTabs]>(),
  /** What stood in floating windows when the application ended, until it is adopted. */
  getLeftTabs: request<[], TornTabs[]>(),
  /** The main window has them now and remembers them itself. */
  leftTabsAdopted: message<[]>(),
  onFloatClosed: event<string>(),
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
