/** The sections of the settings page, in their order. */
export const SETTINGS_SECTIONS = [
  'general',
  'ziwei',
  'bazi',
  'qimen',
  'entries',
  'look',
  'ai',
] as const;
export type SettingsSection = (typeof SETTINGS_SECTIONS)[number];

/** The index of a section. The app state uses it to open that section. */
export const sectionOf = (section: SettingsSection): number => SETTINGS_SECTIONS.indexOf(section);
