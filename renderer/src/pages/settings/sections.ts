import type { ComponentType } from 'react';
import type { PageKey } from '../../app';
import { AiSection } from './ai/AiSection';
import { BaziSection } from './BaziSection';
import { EntriesSection, hasEntries } from './EntriesSection';
import { GeneralSection } from './general/GeneralSection';
import { LookSection } from './look/LookSection';
import { QimenSection } from './QimenSection';
import { ZiweiSection } from './ziwei/ZiweiSection';

interface Section {
  key: string;
  label: string;
  Body: ComponentType;
  /** Always unless given. */
  isShown?: (pages: readonly PageKey[]) => boolean;
}

/** Other pages ask for a section by its place in this list. */
export const SECTIONS = [
  { key: 'general', label: '通用', Body: GeneralSection },
  { key: 'ziwei', label: '紫微', Body: ZiweiSection },
  { key: 'bazi', label: '八字', Body: BaziSection },
  { key: 'qimen', label: '奇门', Body: QimenSection },
  { key: 'entries', label: '入口', Body: EntriesSection, isShown: hasEntries },
  { key: 'look', label: '外观', Body: LookSection },
  { key: 'ai', label: 'AI 通道', Body: AiSection },
] as const satisfies readonly Section[] as readonly [Section, ...Section[]];

const AI = 6;
/** Where the AI channels stood in an older order. */
const FORMER_AI = [10, 11, 12];

export const sectionAt = (place: number): Section | undefined =>
  SECTIONS[FORMER_AI.includes(place) ? AI : place];
