/*
 * Joins each section key with its label and page component, and translates numeric positions into
 * keys. SETTINGS_SECTIONS alone sets the order, both for ALL_SECTIONS and for `sectionAt`.
 */
import type { ComponentType } from 'react';
import { SETTINGS_SECTIONS, type SettingsSection } from '../../settings/sections';
import { AiSection } from './ai/AiSection';
import { BaziSection } from './BaziSection';
import { EntriesSection } from './EntriesSection';
import { GeneralSection } from './general/GeneralSection';
import { LookSection } from './look/LookSection';
import { QimenSection } from './QimenSection';
import { ZiweiSection } from './ziwei/ZiweiSection';

interface Section {
  label: string;
  Body: ComponentType;
}

/**
 * The Record type makes the compiler ask for an entry when a section key is added.
 */
const SECTIONS: Readonly<Record<SettingsSection, Section>> = {
  general: { label: '通用', Body: GeneralSection },
  ziwei: { label: '紫微', Body: ZiweiSection },
  bazi: { label: '八字', Body: BaziSection },
  qimen: { label: '奇门', Body: QimenSection },
  entries: { label: '入口', Body: EntriesSection },
  look: { label: '外观', Body: LookSection },
  ai: { label: 'AI 通道', Body: AiSection },
};

export const ALL_SECTIONS = SETTINGS_SECTIONS.map((key) => ({ key, ...SECTIONS[key] }));

/** The positions that the AI section had before 1.0.0. */
const FORMER_AI = [10, 11, 12];

/**
 * The former positions are tested first, so 11 gives 'ai' whatever the list holds there. Other
 * numbers are plain indexes: 0 gives the first key, and one past the end gives undefined.
 */
export const sectionAt = (place: number): SettingsSection | undefined =>
  FORMER_AI.includes(place) ? 'ai' : SETTINGS_SECTIONS[place];
