/** Settings as stored: key to text. A key that was never set is absent. */
export type Settings = Readonly<Record<string, string | undefined>>;

/** Plate styles: 四化, 飞星, 三合. */
export type PanKind = 'sihua' | 'feixing' | 'sanhe';
