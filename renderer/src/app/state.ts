import type { LocalUser, PanType } from '@vondrel/bridge';
import type { MiaoWangMap } from '../charts/ziwei/types';
import type { Settings } from '../settings/types';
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

/** The part of the state that the main window restores after a restart. */
export interface SessionRecord {
  page: PageKey;
  tabs: readonly ChartTab[];
  /** Empty if there is no tab. The same holds for the other two ids. */
  activeTabId: string;
  qimenTabs: readonly QimenTab[];
  activeQimenTabId: string;
  liuyaoTabs: readonly LiuYaoTab[];
  activeLiuYaoTabId: string;
}

/** Computed from the settings and the tabs. */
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
  /** A floating window shows only its own tabs and cannot open other pages. */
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
  panType: PanType;
  /** 自化 filter of the 四化 plate. */
  fenxiang: string;
  user: LocalUser | null;
  /** True once the stored login was read. From then on, no `user` means signed out. */
  userReady: boolean;
  /** `question`: for a question in AI 研习, which a model of the user's own could answer, too. */
  showLogin: boolean | 'question';
  /** Opened after the next login. */
  pendingCommunityPage: PageKey | null;
  myAssetsBack: PageKey;
  /** Each of these is passed to one page, which reads and clears it. */
  bookReadFocus: BookReadFocus | null;
  kbEntryFocus: KbEntryFocus | null;
  liuyaoFocus: string | null;
  studyIntent: StudyIntent | null;
  seekHelpIntent: SeekHelpIntent | null;
}

export type AppStore = Store<AppState>;
