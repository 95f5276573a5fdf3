/*
 * Edits the 旺衰 configuration, which is stored as one JSON string under 'qimen.wangShuai'. Each
 * render parses that string, the controls build a changed config from the result, and `commit`
 * normalizes and stores it, which leads to the next render. Only the links between rows and the
 * half-typed new word are local state, so they are gone once the card is unmounted. The preview
 * receives the same parsed config as the table.
 */
import {
  defaultWangShuaiConfig,
  normalizeWangShuaiConfig,
  parseWangShuaiSetting,
  REL_KEYS,
  type WangShuaiConfig,
  type WangShuaiPreset,
} from '@vondrel/qimen';
import { useState } from 'react';
import { useActions, useApp } from '../../../app';
import { optsOf } from '../../../settings/controls/options';
import { Seg } from '../../../settings/controls/Seg';
import { Switch } from '../../../settings/controls/Switch';
import { readSetting } from '../../../settings/table';
import { Card } from '../../../ui/Card';
import { FormRow } from '../../../ui/FormRow';
import { ChevronLeft, ChevronRight, UndoIcon } from '../../../ui/icons';
import { SettingRows } from '../SettingRows';
import { QIMEN_ROWS } from './rows';
import {
  type Links,
  NO_LINKS,
  type Subject,
  withLinkedRow,
  withMovedWord,
  withPreset,
  withPresetRow,
  withWord,
  wordsOf,
} from './wangShuaiEdits';
import { WangShuaiPreview } from './WangShuaiPreview';
import './panels.css';
import './wangShuai.css';

const PRESET_OPTS = optsOf<WangShuaiPreset>(['month_wuxing', 'star_9', 'custom'], {
  month_wuxing: '通行（旺相休囚死）',
  star_9: '奇门专用（旺相休囚废）',
  custom: '自定义',
});

const REL_COLS = {
  woSheng: '我生',
  tongWo: '同我',
  shengWo: '生我',
  woKe: '我克',
  keWo: '克我',
};

/**
 * Each row can follow the one above it; the stars come first and follow nothing, so their row has
 * no checkbox. `follows` is only text for the label: `withLinkedRow` and `withWord` decide what is
 * really copied, and a change to the chain must be made there too.
 */
const SUBJECT_ROWS: readonly { subject: Subject; label: string; follows?: string }[] = [
  { subject: 'star', label: '九星' },
  { subject: 'door', label: '八门', follows: '九星' },
  { subject: 'gan', label: '天盘干', follows: '八门' },
];

/**
 * Joined with line breaks because it is used as a `title`, where a tooltip keeps them but markup
 * would show as plain text.
 */
const GONG_NOTE = [
  '开：宫辞里会多一条该宫的状态词（按「天盘干」那套映射），导出与送 AI 的文本会标「自定义口径」。',
  '关：宫位只论五行、不论旺衰（默认关）。',
  '属解读口径、不动盘面星门落宫；改完要点页头「应用设置」才对已打开的盘生效。',
].join('\n');

/**
 * Tests only whether the stored text is valid JSON. A missing, empty or blank value counts as
 * readable, since there is nothing to lose and no warning is due. Valid JSON that is not a
 * configuration, such as 5, passes this test as well.
 */
function isUnreadable(raw: string | undefined): boolean {
  try {
    if (raw?.trim()) JSON.parse(raw);
    return false;
  } catch {
    return true;
  }
}

/** The words for the degrees of 旺衰, and the way in which 长生 is counted. */
export function QimenWangShuaiSetting() {
  // Kept as text because it is used twice: parsed into `config`, and tested for the warning, which
  // the parsed result alone could not decide.
  const raw = useApp((app) => app.settings['qimen.wangShuai']);
  // Needed here only to show the `earth` rows, which matter when the stages are counted by
  // element.
  const mode = useApp((app) => readSetting(app.settings, 'qimen.changSheng.mode'));
  const { setSettingValue } = useActions();
  const config = parseWangShuaiSetting(raw);
  // Links are not part of the stored configuration. They start off at each mount, even if two rows
  // happen to hold the same words.
  const [links, setLinks] = useState(NO_LINKS);
  const [newWord, setNewWord] = useState('');
  // Stores the whole configuration, not a difference. `edited` must therefore be built from the
  // current `config`, or the cells and options it leaves out would be lost.
  const commit = (edited: WangShuaiConfig) =>
    setSettingValue('qimen.wangShuai', JSON.stringify(normalizeWangShuaiConfig(edited)));
  // Ticking a link copies the followed row at once, so that the two rows agree from the start.
  // Unticking stores nothing: the row keeps its words, and later edits just stop spreading to it.
  const link = (subject: keyof Links, isOn: boolean) => {
    setLinks({ ...links, [subject]: isOn });
    if (isOn) commit(withLinkedRow(config, subject));
  };
  const addWord = () => {
    // `Array.from` splits by code point, so a character made of two UTF-16 units is not cut in
    // half by the limit of four. Trimming comes first, so that outer spaces do not use up places:
    // " 旺相休囚死" gives "旺相休囚".
    const word = Array.from(newWord.trim()).slice(0, 4).join('');
    // Words must be unique: the list below uses them as React keys, and a second copy could not be
    // told from the first. A blank or known word is dropped without a message.
    if (word && !config.stateOrder.includes(word)) {
      commit({ ...config, stateOrder: [...config.stateOrder, word] });
    }
    // Runs for a refused word too, so the field is empty after each attempt.
    setNewWord('');
  };

  // Without a named preset there is no row to return to, so the restore buttons are disabled.
  const isCustom = config.preset === 'custom';
  // Includes words that a cell still uses though the order does not list them; otherwise that
  // cell's select would have no option for its own value.
  const words = wordsOf(config);
  return (
    <Card title="旺衰与口径设置" className="qimen-panel">
      <FormRow label="预设" note="改下面任意一格会自动切到「自定义」；「我」指月令">
        <Seg
          label="预设"
          options={PRESET_OPTS}
          value={config.preset}
          onPick={(preset) => {
            // A named preset rewrites all three rows, so a tick left on would claim an agreement
            // that the new rows need not have. Choosing 'custom' keeps the rows as they are, and
            // therefore the links too.
            if (preset !== 'custom') setLinks(NO_LINKS);
            commit(withPreset(config, preset));
          }}
        />
      </FormRow>
      {isUnreadable(raw) && (
        <p className="setting-warning">
          存下的旺衰配置读不出来，已按默认显示；改动任意一格会重新存好。
        </p>
      )}
      <div className="wang-shuai-scroll">
        <table className="wang-shuai-table">
          <thead>
            <tr>
              <th>主语</th>
              {REL_KEYS.map((key) => (
                <th key={key}>{REL_COLS[key]}</th>
              ))}
              <th>联动 / 恢复</th>
            </tr>
          </thead>
          <tbody>
            {SUBJECT_ROWS.map(({ subject, label, follows }) => (
              <tr key={subject}>
                <th>{label}</th>
                {REL_KEYS.map((key) => (
                  <td key={key}>
                    <select
                      className="field"
                      aria-label={`${label} ${REL_COLS[key]}`}
                      title="从内置状态词里选；要加新词用下方「状态词顺序 → 新词」"
                      value={config.bySubject[subject][key]}
                      onChange={({ target }) =>
                        commit(withWord(config, subject, key, target.value, links))
                      }
                    >
                      {words.map((word) => (
                        <option key={word}>{word}</option>
                      ))}
                    </select>
                  </td>
                ))}
                <td>
                  <button
                    type="button"
                    className="link"
                    disabled={isCustom}
                    title={isCustom ? '自定义口径下没有可恢复的预设' : '把本行恢复成当前预设的映射'}
                    onClick={() => commit(withPresetRow(config, subject))}
                  >
                    <UndoIcon /> 恢复此行为预设
                  </button>
                  {subject !== 'star' && (
                    <label
                      className="check"
                      title={`勾上后改${follows} ⇒ ${label}跟着改；取消后各改各的`}
                    >
                      <input
                        type="checkbox"
                        checked={links[subject]}
                        onChange={({ target }) => link(subject, target.checked)}
                      />
                      与{follows}一致
                    </label>
                  )}
                </td>
              </tr>
            ))}
          </tbody>
        </table>
      </div>
      <FormRow label="状态词顺序">
        {config.stateOrder.map((word, i) => (
          <span key={word} className="wang-shuai-word">
            <button
              type="button"
              title="前移"
              aria-label={`前移${word}`}
              disabled={i === 0}
              onClick={() => commit(withMovedWord(config, i, i - 1))}
            >
              <ChevronLeft />
            </button>
            {word}
            <button
              type="button"
              title="后移"
              aria-label={`后移${word}`}
              disabled={i === config.stateOrder.length - 1}
              onClick={() => commit(withMovedWord(config, i, i + 1))}
            >
              <ChevronRight />
            </button>
          </span>
        ))}
        <input
          className="field wang-shuai-new"
          aria-label="新词"
          placeholder="新词"
          maxLength={4}
          value={newWord}
          onChange={(event) => setNewWord(event.target.value)}
          onKeyDown={(event) => {
            // With an input method, Enter may only confirm the characters being composed. Without
            // the `isComposing` test, that key press would already add the word and clear the
            // field.
            if (event.key === 'Enter' && !event.nativeEvent.isComposing) addWord();
          }}
        />
        <button type="button" className="btn" disabled={!newWord.trim()} onClick={addWord}>
          ＋ 添加状态词
        </button>
      </FormRow>
      <FormRow label="旺衰作用于宫位">
        <Switch
          label="旺衰作用于宫位"
          isOn={config.applyToGong}
          onChange={(applyToGong) => commit({ ...config, applyToGong })}
        />
        <span className="form-note" title={GONG_NOTE}>
          开 = 宫位也按五行论旺衰；关 = 宫位只论五行
        </span>
      </FormRow>
      <SettingRows rows={QIMEN_ROWS.changSheng} />
      {mode === 'wuxing' && <SettingRows rows={QIMEN_ROWS.earth} />}
      <h3>实时预览（以「五行属木」为主语，按当前映射算一遍）</h3>
      <WangShuaiPreview config={config} />
      <FormRow label="操作">
        <button
          type="button"
          className="btn"
          onClick={() => {
            // The defaults replace only what is stored, so the local state has to be cleared
            // beside them. In the default rows the stars and doors differ, and a door link left
            // ticked would not match the table.
            setLinks(NO_LINKS);
            setNewWord('');
            commit(defaultWangShuaiConfig());
          }}
        >
          恢复默认
        </button>
      </FormRow>
    </Card>
  );
}
