/*
 * Turns an unchecked payload into the partial session from which a floating window starts, and
 * names the body that shows it. The two question groups are tried first, qimen before liuyao, and
 * whatever belongs to neither is treated as a chart. Question tabs go through a sanitizer, while a
 * chart tab is taken over or built from a person. Failures come back as an `error` value that the
 * page can display.
 */
import type { FloatPayload } from '@vondrel/bridge';
import { isRecord } from '@vondrel/bridge';
import { sanitizeQimenTabs } from '@vondrel/qimen';
import type { ChartTab } from '../../app';
import type { SessionRecord } from '../../app/state';
import { sanitizeLiuYaoTabs } from '../../app/tabs/liuyaoTabs';
import { looksLikeLiuYaoTab, looksLikeQimenTab } from '../../app/tabs/mergeGroup';
import { resolveActiveId } from '../../app/tabs/tabList';
import type { PersonInput } from '../../birth/types';

/** The payload comes from another page, so every field is checked. */
type Unchecked = Readonly<Record<string, unknown>>;
type QuestionGroup = 'qimen' | 'liuyao';

/**
 * Anything that isn't a record becomes an empty one, so a payload of null ends in the ordinary
 * error about missing chart data and not in an exception.
 */
const recordOf = (value: unknown): Unchecked => (isRecord(value) ? value : {});

const LOOKS_LIKE = { qimen: looksLikeQimenTab, liuyao: looksLikeLiuYaoTab };

function rawTabs(payload: Unchecked, group: QuestionGroup): readonly unknown[] {
  // A list that isn't empty wins and is returned unfiltered, because the sanitizer judges its
  // items later. An empty list falls through to the single tab.
  const list = payload[`${group}Tabs`];
  if (Array.isArray(list) && list.length > 0) return list;
  // The group's own field is tried before the generic `tab`, and either counts only if it has the
  // shape of the group.
  const single = [payload[`${group}Tab`], payload['tab']].find(LOOKS_LIKE[group]);
  return single === undefined ? [] : [single];
}

/** An explicit `type` or `group` wins over the fields of the tab. */
function isPayloadOf(payload: Unchecked, group: QuestionGroup): boolean {
  // A mark for the other group rules this one out, whatever the tabs look like. A mark for this
  // group is enough without tabs: `{ group: 'qimen' }` then ends in the qimen error, not in the
  // chart error.
  const marks = [payload['type'], payload['group']];
  if (marks.includes(group === 'qimen' ? 'liuyao' : 'qimen')) return false;
  return marks.includes(group) || rawTabs(payload, group).length > 0;
}

function buildTab(payload: Unchecked): ChartTab | null {
  const { tab, panType, uid, title, system } = payload as Partial<FloatPayload>;
  if (recordOf(tab)['person']) {
    // The rest of the tab stays as it was, including its id. The style beside the tab replaces the
    // tab's own only if it is set.
    return { ...(tab as ChartTab), ...(panType && { panType }) };
  }
  // A person at the top level wins over the one inside `chart`.
  const person = (payload['person'] ?? recordOf(payload['chart'])['person']) as
    | PersonInput
    | undefined;
  if (!person) return null;
  // Empty strings count as missing for id and name. Without a `uid`, the time gives the id and the
  // tab has no `uid` field at all. Any system but `bazi` becomes `ziwei`.
  return {
    id: uid || `float-${Date.now()}`,
    name: title || person.name || '命盘',
    ...(uid && { uid }),
    shushu: system === 'bazi' ? 'char8' : 'ziwei',
    panType: panType ?? 'sihua',
    person,
    origHour: person.hour,
  };
}

export type FloatBody = 'chart' | 'study' | QuestionGroup;
type Opened = { body: FloatBody; session: Partial<SessionRecord> } | { error: string };

/** Turns the payload into a session for the floating window, or into an error message. */
export function openPayload(raw: unknown): Opened {
  const payload = recordOf(raw);
  if (isPayloadOf(payload, 'qimen')) return openQimen(payload);
  if (isPayloadOf(payload, 'liuyao')) return openLiuYao(payload);
  const tab = buildTab(payload);
  if (!tab) return { error: 'payload 缺少命盘数据' };
  return {
    body: payload['type'] === 'study' ? 'study' : 'chart',
    session: { page: 'chart', tabs: [tab], activeTabId: tab.id },
  };
}

function openQimen(payload: Unchecked): Opened {
  const raw = rawTabs(payload, 'qimen');
  const qimenTabs = sanitizeQimenTabs(raw);
  if (qimenTabs.length === 0) {
    // Only rejected tabs are worth a warning. If there were none to begin with, the returned error
    // says enough.
    if (raw.length > 0) {
      console.warn(
        '[qimen] 浮窗 payload 里的奇门页签全部非法（缺 id/name/askTime/config），已拒绝渲染',
      );
    }
    return { error: 'payload 缺少奇门页签数据' };
  }
  // The active id is looked up among the sanitized tabs, since the wanted tab may have been
  // dropped.
  const activeQimenTabId = resolveActiveId(qimenTabs, payload['activeQimenTabId']);
  return {
    body: 'qimen',
    session: { page: 'qimen', tabs: [], activeTabId: '', qimenTabs, activeQimenTabId },
  };
}

function openLiuYao(payload: Unchecked): Opened {
  const raw = rawTabs(payload, 'liuyao');
  const liuyaoTabs = sanitizeLiuYaoTabs(raw);
  if (liuyaoTabs.length === 0) {
    if (raw.length > 0) {
      console.warn(
        '[liuyao] 浮窗 payload 里的六爻页签全部非法（缺 id/name/askTime/chart），已拒绝渲染',
      );
    }
    return { error: 'payload 缺少六爻页签数据' };
  }
  // As for qimen, the session gets an empty list of chart tabs, so the window counts as empty once
  // its last question tab is gone.
  const activeLiuYaoTabId = resolveActiveId(liuyaoTabs, payload['activeLiuYaoTabId']);
  return {
    body: 'liuyao',
    session: { page: 'liuyao', tabs: [], activeTabId: '', liuyaoTabs, activeLiuYaoTabId },
  };
}
