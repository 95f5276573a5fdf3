import { consents, isConsent, setConsent } from '../sync/consent';
import { reportChange } from './changes';
import { getAllSettings, getSetting, setSetting } from './dao/settings';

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
