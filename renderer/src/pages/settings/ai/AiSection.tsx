/*
 * Settings cards for the channel that answers questions, the consent to send chart notes, and the
 * shortening of long conversations. Values are read from the app's settings on every render and
 * the controls write back through `setSettingValue`, so the component keeps no state of its own.
 * `ByokCard` is mounted only while the channel is 'byok'. It gets the material mode from here,
 * because that is an ordinary setting, but loads its providers itself.
 */
import { useActions, useApp } from '../../../app';
import { Seg } from '../../../settings/controls/Seg';
import { Switch } from '../../../settings/controls/Switch';
import { type SettingKey, readSetting, storedFlag } from '../../../settings/table';
import { Card } from '../../../ui/Card';
import { FormRow } from '../../../ui/FormRow';
import { ByokCard } from './ByokCard';
import './ai.css';

const CHANNELS = [
  { value: 'official', text: '官方' },
  { value: 'byok', text: '自带模型（BYOK）' },
] as const;

/**
 * Used for both reading and withdrawing, so the two can't drift apart. This page can only withdraw
 * consent; the button is disabled if there is none.
 */
const CONSENT = 'ai.noteRef.consent';

/**
 * Values are token counts as strings, to match the `String(trigger)` passed as the selected value:
 * 4 becomes '4000', shown as '4k'.
 */
const TRIGGERS = [4, 8, 12, 16].map((thousands) => ({
  value: String(thousands * 1000),
  text: `${thousands}k`,
}));
const ROUNDS = [3, 6, 9, 12].map((rounds) => ({ value: String(rounds), text: `${rounds} 轮` }));

/** 设置 → AI 通道: which AI answers questions, and how long conversations are shortened. */
export function AiSection() {
  const settings = useApp((app) => app.settings);
  const { setSettingValue } = useActions();
  const channel = readSetting(settings, 'ai.channel');
  const hasConsent = readSetting(settings, CONSENT);
  // Makes a handler for one key. What is picked is stored as a string, and `readSetting` gives it
  // back in the type that the setting has.
  const set = (key: SettingKey) => (value: string) => setSettingValue(key, value);
  // Rounds to whole thousands so that a nearby stored number still selects an option: 7600 / 1000
  // rounds to 8, giving 8000. A value such as 5000 stays as it is and matches none of the options.
  const trigger = Math.round(readSetting(settings, 'ai.compact.triggerTokens') / 1000) * 1000;

  return (
    <div className="ai-settings">
      <Card>
        <FormRow
          label="AI 通道"
          note={
            channel === 'official'
              ? '由官方 AI 服务编排提示词，并结合知识库作答'
              : '用你自己的 API 密钥直接调用模型厂商的接口'
          }
        >
          <Seg label="AI 通道" options={CHANNELS} value={channel} onPick={set('ai.channel')} />
        </FormRow>
      </Card>
      {channel === 'byok' && (
        <ByokCard
          materialMode={readSetting(settings, 'ai.materialMode')}
          onMaterialMode={set('ai.materialMode')}
        />
      )}
      <Card>
        <FormRow
          label="引用批注"
          note={
            hasConsent
              ? '已授权：提问时勾选的命盘批注会随问题一起发送'
              : '未授权：第一次引用批注时会征求你的同意'
          }
        >
          <button
            type="button"
            className="btn"
            disabled={!hasConsent}
            onClick={() => setSettingValue(CONSENT, storedFlag(false))}
          >
            撤回授权
          </button>
        </FormRow>
      </Card>
      <Card>
        <FormRow
          label="自动压缩"
          note="历史对话过长时自动压成摘要；原文永久保留，仅影响发送给模型的内容"
        >
          <Switch
            label="自动压缩"
            isOn={readSetting(settings, 'ai.compact.enabled')}
            onChange={(isOn) => setSettingValue('ai.compact.enabled', storedFlag(isOn))}
          />
        </FormRow>
        <FormRow label="触发阈值" note="窗口外内容超过该规模即触发压缩">
          <Seg
            label="触发阈值"
            options={TRIGGERS}
            value={String(trigger)}
            onPick={set('ai.compact.triggerTokens')}
          />
        </FormRow>
        <FormRow label="保留最近轮数" note="最近 N 轮原文始终原样发送（1 轮 = 一问一答）">
          <Seg
            label="保留最近轮数"
            options={ROUNDS}
            value={String(readSetting(settings, 'ai.compact.keepRounds'))}
            onPick={set('ai.compact.keepRounds')}
          />
        </FormRow>
      </Card>
    </div>
  );
}
