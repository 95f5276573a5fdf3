import { reportChange } from '../db/changes';
import { getAllSettings, getSetting, setSetting } from '../db/dao/settings';
import { consents, isConsent, setConsent } from './consent';

/** The settings as pages see them. An archive has no say in the consents. */
export const settingHandlers = {
  getSetting: (key: string) => (isConsent(key) ? consents()[key] : getSetting(key)),
  setSetting(key: string, value: string): void {
    if (!isConsent(key)) return setSetting(key, value);
    setConsent(key, value);
    reportChange('settings');
  },
  getAllSettings: () => ({ ...getAllSettings(), ...consents() }),
};
