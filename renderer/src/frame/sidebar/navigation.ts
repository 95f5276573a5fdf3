import type { PageKey, Shushu } from '../../app';
import type { Settings } from '../../settings/types';
import { PAIPAN_LABELS } from '../../settings/paipanList';
import { readSetting } from '../../settings/table';
import { PAGES } from '../pages';

/** The page that an entry opens. */
export interface Target {
  label: string;
  page: PageKey;
  /** Set for the chart page, which shows two systems. */
  shushu?: Shushu;
}

export type Group = 'paipan' | 'study' | 'community';

export interface Entry {
  title: string;
  /** File name in `public/icons`, which `scripts/make-icons.mjs` fills. */
  icon: string;
  /** One target for a page, several for a group. */
  targets: readonly Target[];
  group?: Group;
}

/** The entries from top to bottom. Groups without targets are left out. */
export function navigation(settings: Settings): Entry[] {
  const entries: Entry[] = [
    {
      title: '排盘',
      icon: 'paipan-icon.png',
      group: 'paipan',
      targets: paipanTargets(settings),
    },
    pageEntry('home', 'home-icon.png'),
    pageEntry('recent', 'last-open-icon.png'),
    pageEntry('library', 'doc-icon.png'),
    {
      title: '研习',
      icon: 'ai.png',
      group: 'study',
      targets: readSetting(settings, 'mingpan.study.showStudy')
        ? pageTargets('kb', 'study', 'market')
        : [],
    },
    {
      title: '广场',
      icon: 'quanzi-icon.png',
      group: 'community',
      targets: readSetting(settings, 'mingpan.community.showCommunity')
        ? pageTargets('plaza', 'certification', 'message')
        : [],
    },
    pageEntry('settings', 'setup-icon.png'),
    pageEntry('help', 'help-icon.png'),
  ];
  return entries.filter(({ targets }) => targets.length > 0);
}

const paipanTargets = (settings: Settings): Target[] =>
  readSetting(settings, 'nav.paipanList').map((key) => {
    const label = PAIPAN_LABELS[key];
    if (key === 'liuyao' || key === 'qimen') return { label, page: key };
    return { label, page: 'chart', shushu: key };
  });

const pageTargets = (...keys: PageKey[]): Target[] =>
  keys.map((key) => ({ label: PAGES[key].title, page: key }));

const pageEntry = (key: PageKey, icon: string): Entry => ({
  title: PAGES[key].title,
  icon,
  targets: pageTargets(key),
});

/** In the narrow sidebar, the tooltip of a group lists its entries. */
export function tooltipOf({ title, group, targets }: Entry): string {
  return group ? `${title}（${targets.map(({ label }) => label).join(' / ')}）` : title;
}
