/*
 * Collects features of a chart, infers the births that fit them, and opens a chosen one as a new
 * chart tab. The settings are read once, when the dialog opens, and both the offered stars and the
 * search use that copy. Each change of a field is merged into `conditions` and remembered;
 * starting a search or pressing the close button also writes the conditions to the settings. A
 * search replaces the candidates only if it succeeds.
 */
import { DizhiCollection, LunarUtil } from '@vondrel/engine';
import { useLayoutEffect, useRef, useState } from 'react';
import { useActions, useReadApp } from '../../app';
import { Modal } from '../../ui/Modal';
import {
  describeCandidate,
  type FanTuiCandidate,
  fanTuiCandidateToPerson,
  inferBirths,
} from './fanTuiCandidates';
import {
  FANTUI_CACHE_KEY,
  type FanTuiConditions,
  offeredSihua,
  openConditions,
  rememberConditions,
  TIME_RANGES,
} from './fanTuiConditions';
import { SelectField } from './SelectField';
import { withStar } from './sihuaMap';
import './FanTuiDialog.css';

/**
 * The first item of each pair is a key of both `FanTuiConditions` and `offer.stars`, the second is
 * the label.
 */
const SIHUA = [
  ['lu', '化禄'],
  ['quan', '化权'],
  ['ke', '化科'],
  ['ji', '化忌'],
] as const;
/**
 * These keys are also fields of `FanTuiConditions`. They give `branchField` its type, so a new
 * star here needs a field of the same name there.
 */
const STARS = [
  ['ziwei', '紫微'],
  ['zuofu', '左辅'],
  ['wenqu', '文曲'],
  ['hongluan', '红鸾'],
  ['santai', '三台'],
] as const;
/**
 * Entry 0 of the table is left out; `SelectField` gets its empty choice through `empty`.
 */
const STEMS = LunarUtil.GAN.slice(1);
const BRANCHES = DizhiCollection.dizhiList.map(({ name }) => name);

/** 反推: finds births whose chart has the given stars. */
export function FanTuiDialog({ onClose }: { onClose: () => void }) {
  const readApp = useReadApp();
  const { addTab, setPage, setSettingValue } = useActions();
  // Other rules may be chosen in another window meanwhile.
  const [settings] = useState(() => readApp().settings);
  // Computed once from the fixed settings. The same offer must be used for opening, changing and
  // remembering the conditions, so that they refer to the same stars.
  const [offer] = useState(() => offeredSihua(settings));
  const [conditions, setConditions] = useState(() => openConditions(settings, offer));
  const [candidates, setCandidates] = useState<readonly FanTuiCandidate[]>([]);
  const [error, setError] = useState('');
  const list = useRef<HTMLElement>(null);
  // In a low window, the results would appear below the edge.
  useLayoutEffect(() => {
    // Runs after the new candidates are in the page, since the section exists only when there are
    // some; before that, the ref is null. `nearest` doesn't scroll if the list is already in view.
    list.current?.scrollIntoView({ block: 'nearest' });
  }, [candidates]);

  // One choice may alter several fields, as `withStar` and `withBranch` return parts with more
  // than one key. Merging them in a single call keeps the fields consistent.
  const change = (part: Partial<FanTuiConditions>) => {
    const next = { ...conditions, ...part };
    setConditions(next);
    // Gets `next`, because `conditions` still holds the old values until the next render.
    rememberConditions(next, offer);
  };
  // Writes what `rememberConditions` returns, not the raw conditions, under the cache key.
  const keep = () => setSettingValue(FANTUI_CACHE_KEY, rememberConditions(conditions, offer));
  // The conditions are kept before the search, so they are stored even if it fails. On failure the
  // message appears and the earlier candidates stay; on success the message is cleared.
  const run = () => {
    keep();
    const result = inferBirths(conditions, settings);
    setError(result.ok ? '' : result.error);
    if (result.ok) setCandidates(result.candidates);
  };
  // Turns a candidate into a person and shows it. The tab is added before the page is switched to
  // the chart, and the dialog closes last. Candidates with a negative year don't get here, because
  // their buttons are disabled.
  const open = (candidate: FanTuiCandidate) => {
    const { year, month, day, hour } = candidate;
    // For year 1990, month 5 and day 12 this gives '反推·1990-5-12'. The name is used for both the
    // person and the tab.
    const name = `反推·${year}-${month}-${day}`;
    // The select offers only 男 and 女, so everything but 男 is female.
    const gender = conditions.gender === '男' ? 'male' : 'female';
    const person = fanTuiCandidateToPerson(candidate, gender, name);
    addTab({ name, shushu: 'ziwei', person, origHour: hour, isInferred: true });
    setPage('chart');
    onClose();
  };

  // Shared by the five stars and the year branch, so that each of these choices passes through
  // `withBranch`.
  const branchField = (field: (typeof STARS)[number][0] | 'nianzhi', label: string) => (
    <SelectField
      key={field}
      label={label}
      value={conditions[field]}
      names={BRANCHES}
      empty="未知"
      onChange={(name) => change(withBranch(field, name))}
    />
  );
  const footer = (
    <>
      <p className="fantui-error selectable" role="alert">
        {error}
      </p>
      <button
        type="button"
        className="btn"
        onClick={() => {
          keep();
          onClose();
        }}
      >
        关闭
      </button>
      <button type="button" className="btn btn-primary" onClick={run}>
        开始反推
      </button>
    </>
  );
  return (
    <Modal title="反推出生时辰" width={620} keepsEntries onClose={onClose} footer={footer}>
      <div className="fantui">
        <p className="hint">根据命盘特征反推可能的出生时间</p>
        <section>
          <h3>生年四化</h3>
          <div className="fantui-fields">
            {SIHUA.map(([field, label]) => (
              <SelectField
                key={field}
                label={label}
                value={conditions[field]}
                names={offer.stars[field]}
                empty="未知"
                onChange={(star) => change(withStar(offer.rows, conditions, field, star))}
              />
            ))}
          </div>
          <p className="hint">选中任一项后，其余三项按生年四化表自动填充（唯一匹配年干时）</p>
        </section>
        <section>
          <h3>星曜宫位（地支）</h3>
          <div className="fantui-fields">
            {STARS.map(([field, label]) => branchField(field, label))}
          </div>
          <div className="fantui-year">
            {branchField('nianzhi', '年支(出生年份对应地支)')}
            <p className="hint">红鸾与年支二选一填写（互为推算，填一个即可）</p>
          </div>
        </section>
        <section>
          <h3>命宫 / 性别 / 时间段</h3>
          <div className="fantui-fields">
            <SelectField
              label="命宫天干"
              value={conditions.mingGan}
              names={STEMS}
              empty=""
              onChange={(mingGan) => change({ mingGan })}
            />
            <SelectField
              label="命宫地支"
              value={conditions.mingZhi}
              names={BRANCHES}
              empty=""
              onChange={(mingZhi) => change({ mingZhi })}
            />
            <SelectField
              label="性别"
              value={conditions.gender}
              names={['男', '女']}
              onChange={(gender) => change({ gender })}
            />
            <SelectField
              label="时间段"
              value={TIME_RANGES[conditions.timeRange] ?? ''}
              names={TIME_RANGES}
              onChange={(range) => change({ timeRange: TIME_RANGES.indexOf(range) })}
            />
          </div>
        </section>
        {candidates.length > 0 && (
          <section ref={list}>
            <h3>候选出生时间（农历，{candidates.length} 个，点击打开）</h3>
            <div className="fantui-candidates">
              {candidates.map((candidate) => (
                <button
                  key={candidate.day}
                  type="button"
                  className="btn"
                  disabled={candidate.year < 0}
                  onClick={() => open(candidate)}
                >
                  {describeCandidate(candidate)}
                </button>
              ))}
            </div>
          </section>
        )}
      </div>
    </Modal>
  );
}

/** 红鸾 and the year branch determine each other, so choosing one clears the other. */
function withBranch(field: keyof FanTuiConditions, name: string): Partial<FanTuiConditions> {
  // Only a real choice clears the other field. With 年支 set to 子, choosing 卯 for 红鸾 returns both
  // keys and empties 年支. Setting 红鸾 back to unknown has an empty name, falls through to the last
  // line and leaves 年支 as it is.
  if (name && field === 'hongluan') return { hongluan: name, nianzhi: '' };
  if (name && field === 'nianzhi') return { nianzhi: name, hongluan: '' };
  return { [field]: name };
}
