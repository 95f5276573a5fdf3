/*
 * Declares the requests of the knowledge base, which fall into three parts: entries and their
 * folders, tags of a person, and chart summaries of a person. Entries are addressed by text ids,
 * folders and tags by numbers, and the other records by `personUid`.
 */
import { request } from '../declare';
import type {
  KbEntryBrief,
  KbEntryInput,
  KbEntryQuery,
  KbEntryRow,
  KbFolderRow,
  MingpanTagRow,
  PanSummaryRow,
} from '../records/knowledge';

/**
 * The listings of entries resolve to `KbEntryBrief`; the full row comes from `getEntry`, or null.
 * The folder calls differ in reach: `assignEntryToFolder` and `removeEntryFromFolder` name one
 * pair of entry and folder, while `moveToFolder` replaces the present folder. `addMingpanTag` can
 * resolve to null, so its result needs a check before use.
 */
export const kb = {
  saveEntry: request<[input: KbEntryInput], KbEntryRow>(),
  getEntry: request<[id: string], KbEntryRow | null>(),
  listEntries: request<[q?: KbEntryQuery], KbEntryBrief[]>(),
  listNotes: request<[folderId?: number | null], KbEntryBrief[]>(),
  deleteEntry: request<[id: string], void>(),
  listFolders: request<[], KbFolderRow[]>(),
  addFolder: request<[name: string, parentId?: number], KbFolderRow>(),
  renameFolder: request<[id: number, name: string], void>(),
  deleteFolder: request<[id: number], void>(),
  assignEntryToFolder: request<[entryId: string, folderId: number], void>(),
  removeEntryFromFolder: request<[entryId: string, folderId: number], void>(),
  /** Takes the entry out of its folder and puts it into this one, or into none if it is null. */
  moveToFolder: request<[entryId: string, folderId: number | null], void>(),
  addMingpanTag: request<
    [personUid: string, tag: string, kind?: string, source?: string],
    MingpanTagRow | null
  >(),
  listMingpanTags: request<[personUid: string], MingpanTagRow[]>(),
  deleteMingpanTag: request<[id: number], void>(),
  upsertPanSummary: request<[personUid: string, summary: string, keywords?: string], void>(),
  getPanSummary: request<[personUid: string], PanSummaryRow | null>(),
  searchPanSummaries: request<[keyword: string], PanSummaryRow[]>(),
};
