import type { AssetProduct, CustomSkill } from '@vondrel/bridge';
import type { LiuYaoChart } from '@vondrel/liuyao';
import type { PersonInput } from '../birth/types';
import type { ChartData } from '../charts/ziwei/types';
import type { SettingValue } from '../settings/table';
import type { PanKind } from '../settings/types';

export type { QimenTab } from '@vondrel/qimen';

export type Shushu = 'ziwei' | 'char8';
export type DockKey = SettingValue<'mingpan.rightDock'>;

/** A birth date without its time; `isLeap` belongs to lunar dates. */
export interface BirthDay {
  year: number;
  month: number;
  day: number;
  isLeap?: boolean;
}

export interface ChartTab {
  id: string;
  name: string;
  /** The saved person; absent for a temporary chart. */
  uid?: string;
  /** The previous `uid`. Used again when the archive has that person instead. */
  lostUid?: string;
  shushu: Shushu;
  /** The style the tab was opened with; the page shows `panType` of the app state. */
  panType: PanKind;
  /** Moved by the hour and day steps. */
  person: PersonInput;
  /** Birth hour and date as opened, for 重置; the date only after a day step. */
  origHour: number;
  origYmd?: BirthDay;
}

export interface LiuYaoTab {
  id: string;
  name: string;
  question: string;
  category: string;
  askTime: string;
  chart: LiuYaoChart;
  savedUid?: string;
  /** The previous `savedUid`. Used again when the archive has that case instead. */
  lostUid?: string;
  feedback?: string;
  /** The stored 验卦. If `feedback` differs, the user has typed it and not saved it yet. */
  storedFeedback?: string;
}

/** Person filter of the Library: branches of 命宫 and of 紫微. */
export interface LibraryFilter {
  ming?: string;
  ziwei?: string;
}

/** What the study chat or the study panel opens with; nothing of it is sent yet. */
export interface StudyIntent {
  scene?: string;
  /** Stands in the box, ready to be sent. */
  question?: string;
  /** Goes along with every question; without it the facts of one element of a chart. */
  docText?: string;
  elementFacts?: string;
  bookId?: string;
  bookName?: string;
  /** Set if the question is a passage that the user selected in this chapter. */
  bookChapter?: string;
  /** One of them: of the service, or the user's own. */
  skillId?: string;
  customSkillId?: number;
  /** What the other page knows of it, for a question that is sent before it is read here. */
  skill?: Pick<AssetProduct, 'assetId' | 'name' | 'minCharts'>;
  customSkill?: CustomSkill;
  /** The charts by which persons are studied then; those of 紫微 unless given. */
  system?: 'ziwei' | 'bazi';
  /** A chart as it stands on the board, or a person of the archive. */
  chartCtx?: ChartCtx;
  personUid?: string;
  /** It was asked beside a Zi Wei board. */
  carryZiwei?: boolean;
}

interface ChartCtx {
  /** Missing for a chart that is not saved. */
  uid?: string;
  name: string;
  gender: 'male' | 'female';
  /** YYYY-MM-DD HH:MM */
  bornDate: string;
  chart: ChartData;
  /** The hour or day was stepped, so the archive has another birth for this person. */
  isStepped?: boolean;
}

export interface SeekHelpIntent {
  system: 'ziwei' | 'bazi' | 'qimen' | 'liuyao';
  personUid?: string;
  name?: string;
  /** The birth on the board, if its hour or day was stepped. */
  birth?: PersonInput;
}

export interface BookReadFocus {
  assetId: string;
  name: string;
  from: 'kb' | 'market' | 'myassets';
  chapter?: number;
}

export interface KbEntryFocus {
  assetId: string;
  name: string;
  from: string;
}
