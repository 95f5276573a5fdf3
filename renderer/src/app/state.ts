import type { LocalUser } from '@vondrel/bridge';
import type { MiaoWangMap } from '../charts/ziwei/types';
import type { PanKind, Settings } from '../settings/types';
import type { PageKey } from './pageKeys';
import type { Store } from './store';
import type {
  BookReadFocus,
  ChartTab,
  DockKey,
  KbEntryFocus,
  LibraryFilter,
  LiuYaoTab,
  QimenTab,
  SeekHelpIntent,
  Shushu,
  StudyIntent,
} from './types';

/** What survives a restart of the main window. */
export interface SessionRecord {
  page: PageKey;
  tabs: readonly ChartTab[];
  /** Empty without a tab; so are the other two. */
  activeTabId: string;
  qimenTabs: readonly QimenTab[];
  activeQimenTabId: string;
  liuyaoTabs: readonly LiuYaoTab[];
  activeLiuYaoTabId: string;
}

/** What follows from the settings and the tabs. */
interface DerivedState {
  skin: string;
  softMode: boolean;
  uiFont: string;
  /** Traditional characters on screen. */
  complex: boolean;
  sidebarCollapsed: boolean;
  rightDock: DockKey;
  activeTab: ChartTab | undefined;
}

export interface AppState extends SessionRecord, DerivedState {
  /** A floating window has no pages to go to. */
  isMainWindow: boolean;
  /** Every stored setting; empty until `settingsReady`. */
  settings: Settings;
  settingsReady: boolean;
  miaoWangMap: MiaoWangMap;
  /** The section that the settings page opens with; 0 is the first. */
  settingsSection: number;
  libraryFilter: LibraryFilter | null;
  /** System and plate style of the chart page. */
  shushu: Shushu;
  panType: PanKind;
  /** 自化 filter of the 四化 plate. */
  fenxiang: string;
  user: LocalUser | null;
  /** The stored login has been read: without a user nobody is signed in. */
  userReady: boolean;
  showLogin: boolean;
  /** Opened after the next login. */
  pendingCommunityPage: PageKey | null;
  myAssetsBack: PageKey;
  /** One-shot: the page they are meant for takes and clears them. */
  bookReadFocus: BookReadFocus | null;
  kbEntryFocus: KbEntryFocus | null;
  liuyaoFocus: string | null;
  studyIntent: StudyIntent | null;
  seekHelpIntent: SeekHelpIntent | null;
}

export type AppStore = Store<AppState>;
