import {
  applyAppearance,
  applySettingToDocument,
  installFloatSettingSync,
  isOwnChoice,
} from '../settings/appearance';
import { reportError } from '../lib/reportError';
import { reloadMiaoWang } from '../charts/ziwei/miaowang';
import { readSetting, type SettingKey, storedFlag } from '../settings/table';
import type { Settings } from '../settings/types';
import type { AppStore } from './state';
import type { DockKey } from './types';

export interface SettingActions {
  /** All settings are changed here: in this window, in the others and in the database. */
  setSettingValue: (key: SettingKey, value: string) => void;
  setSkin: (id: string) => void;
  setSoftMode: (on: boolean) => void;
  setUiFont: (family: string) => void;
  setComplex: (on: boolean) => void;
  setSidebarCollapsed: (on: boolean) => void;
  setRightDock: (key: DockKey) => void;
  /** Reads the user's table of star brightness again after it was changed. */
  refreshMiaoWang: () => Promise<void>;
}

export function settingActions(store: AppStore): SettingActions {
  const setSettingValue = (key: SettingKey, value: string) => {
    store.set({ settings: { ...store.get().settings, [key]: value } });
    if (applySettingToDocument({ key, value })) desk.window.broadcastSetting({ key, value });
    desk.db
      .setSetting(key, value)
      .catch((error: unknown) => reportError('设置保存失败', error, { key }));
  };
  const setFlag = (key: SettingKey) => (on: boolean) => setSettingValue(key, storedFlag(on));

  return {
    setSettingValue,
    setSkin: (id) => setSettingValue('app.skin', id),
    setSoftMode: setFlag('app.softMode'),
    setUiFont: (family) => setSettingValue('app.fontFamily', family),
    setComplex: setFlag('app.complex'),
    setSidebarCollapsed: setFlag('app.sidebarCollapsed'),
    setRightDock: (key) => setSettingValue('mingpan.rightDock', key),
    async refreshMiaoWang() {
      try {
        store.set({ miaoWangMap: await reloadMiaoWang() });
      } catch (error) {
        reportError('妙旺表读取失败（盘面按默认妙旺计算）', error);
      }
    },
  };
}

export async function loadSettings(store: AppStore, keepPanType: boolean): Promise<void> {
  await readSettings(store, {});
  const { settings } = store.get();
  const panType = keepPanType ? store.get().panType : readSetting(settings, 'mingpan.type');
  store.set({ settingsReady: true, panType });
}

/** Called when another program may have changed any of them. */
export const rereadSettings = (store: AppStore): Promise<void> =>
  readSettings(store, store.get().settings);

/** Called when another window has changed settings. Those that each window has for itself stay. */
export const followStoredSettings = (store: AppStore): Promise<void> =>
  readSettings(store, store.get().settings, isOwnChoice);

/**
 * Reads the stored settings. Those that were changed in this window since `known` are newer and
 * stay.
 */
async function readSettings(
  store: AppStore,
  known: Settings,
  isKept: (key: string) => boolean = () => false,
): Promise<void> {
  try {
    const stored = await desk.db.getAllSettings();
    const { settings } = store.get();
    const stays = (key: string) => isKept(key) || settings[key] !== known[key];
    store.set({
      settings: { ...only(stored, (key) => !stays(key)), ...only(settings, stays) },
    });
  } catch (error) {
    reportError('设置读取失败（界面按默认值渲染）', error);
  }
  applyAppearance(store.get().settings);
}

const only = (settings: Settings, isWanted: (key: string) => boolean): Settings =>
  Object.fromEntries(Object.entries(settings).filter(([key]) => isWanted(key)));

/**
 * Takes over changes from other windows, so that this window doesn't write old values back. Consents
 * belong to the account, so they are read again when another one signs in.
 */
export function followSettings(store: AppStore): () => void {
  const readAgain = () => void followStoredSettings(store);
  window.addEventListener('user:login-changed', readAgain);
  const end = installFloatSettingSync(({ key, value }) =>
    store.set({ settings: { ...store.get().settings, [key]: value } }),
  );
  return () => {
    window.removeEventListener('user:login-changed', readAgain);
    end();
  };
}
