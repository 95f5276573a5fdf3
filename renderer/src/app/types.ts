import type { AssetProduct, CustomSkill, PanType } from '@vondrel/bridge';
import type { LiuYaoChart } from '@vondrel/liuyao';
import type { PersonInput } from '../birth/types';
import type { ChartData } from '../charts/ziwei/types';
import type { SettingValue } from '../settings/table';

export type { QimenTab } from '@vondrel/qimen';

export type Shushu = 'ziwei' | 'char8';
export type DockKey = SettingValue<'mingpan.rightDock'>;

/** A birth date without the time. `isLeap` marks a leap month of a lunar date. */
export interface BirthDay {
  year: number;
  month: number;
  day: number;
  isLeap?: boolean;
}

export interface ChartTab {
  id: string;
  name: string;
  /** The saved person; missing for a temporary chart. */
  uid?: string;
  /** The previous `uid`. Used again when the archive has that person instead. */
  lostUid?: string;
  /** Made by 反推, which remembers its conditions and gives the chart again. */
  isInferred?: boolean;
  /** Made by 紫占 for the time at which it was opened. */
  isOfPresent?: boolean;
  shushu: Shushu;
  /** The style the tab was opened with; the page shows `panType` of the app state. */
  panType: PanType;
  /** The birth that is shown. The buttons for the next hour or day change it. */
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

/**
 * What another page passes to the study page or the study panel. Nothing is sent until the user
 * does it.
 */
export interface StudyIntent {
  scene?: string;
  /** Put into the text box. */
  question?: string;
  /**
   * Text that is sent with every question. Without it, `elementFacts` is sent, which describes one
   * element of a chart.
   */
  docText?: string;
  elementFacts?: string;
  bookId?: string;
  bookName?: string;
  /** Set if the question is a passage that the user selected in this chapter. */
  bookChapter?: string;
  /** Only one of the two is set: a skill of the service, or one of the user's own. */
  skillId?: string;
  customSkillId?: number;
  /**
   * The skill as the other page has it, for a question that is sent before this page has read it.
   */
  skill?: Pick<AssetProduct, 'assetId' | 'name' | 'minCharts' | 'category'>;
  customSkill?: CustomSkill;
  /** The system of the charts that are sent; 紫微 by default. */
  system?: 'ziwei' | 'bazi' | 'liuyao' | 'qimen';
  /** Either the chart on the board, or a person in the archive. */
  chartCtx?: ChartCtx;
  personUid?: string;
  /** The question was asked beside a Zi Wei board. */
  carryZiwei?: boolean;
}

interface ChartCtx {
  /** Missing if the person is not saved. */
  uid?: string;
  name: string;
  gender: 'male' | 'female';
  /** YYYY-MM-DD HH:MM, or only the date if the hour is unknown. */
  bornDate: string;
  chart: ChartData;
  /** The hour or day was stepped, so the archive has another birth for this person. */
  isStepped?: boolean;
}

export interface SeekHelpIntent {
  system: 'ziwei' | 'bazi' | 'qimen' | 'liuyao';
  personUid?: string;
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
