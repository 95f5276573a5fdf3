import type { Settings } from '../types';

export interface QimenPanelProps {
  settings: Settings;
  /** Stores a setting; it acts at once. */
  onSet: (key: string, value: string) => void;
}
