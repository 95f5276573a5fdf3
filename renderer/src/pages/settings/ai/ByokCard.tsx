/*
 * Shows the user's own providers and lets them be chosen, edited, added and deleted. One
 * `createProviders` store holds the configuration; the selector, the warning, the list and the
 * form all work from it, so a change made in one shows in the others. The store is loaded on
 * mount, loaded again when the settings change elsewhere, and flushed on unmount. At most one form
 * is open at a time.
 */
import type { AiProvider } from '@vondrel/bridge';
import { useEffect, useState, useSyncExternalStore } from 'react';
import { useArchiveChange } from '../../../lib/useArchiveChange';
import { Seg } from '../../../settings/controls/Seg';
import { Card } from '../../../ui/Card';
import { FailedState } from '../../../ui/EmptyState';
import { FormRow } from '../../../ui/FormRow';
import { WarningIcon } from '../../../ui/icons';
import { useLoaded } from '../../../ui/useLoaded';
import { CurrentModel } from './CurrentModel';
import { IncompleteWarning } from './IncompleteWarning';
import { ProviderForm } from './ProviderForm';
import { ProviderList } from './ProviderList';
import { createProviders } from './providers';
import type { FormMode } from './useProviderForm';

const MODES = [
  { value: 'full', text: '整本' },
  { value: 'search', text: '自动检索' },
] as const;

/**
 * Keyed by the values of `MODES`, and `materialMode` takes its type from these keys, so a new mode
 * needs an entry in both.
 */
const MODE_NOTES = {
  full: '预算装得下就把该书全部词条按顺序注入（窗口填 128000 时约 2–3 万字/轮，每轮都重发）',
  search:
    '按本次提问在本地检索相关词条后注入（省 token；命中靠宫位/星曜/术语关键词，问得越具体越准）',
};

interface ByokCardProps {
  materialMode: keyof typeof MODE_NOTES;
  onMaterialMode: (mode: string) => void;
}

interface OpenForm {
  /** Each opening gets a new form, which late answers to an earlier one can't reach. */
  number: number;
  mode: FormMode;
  provider?: AiProvider;
}

/**
 * A failed request counts as an empty list. Without presets the button for adding one is disabled;
 * without protocols the form offers just the draft's own. The rest of the card keeps working.
 */
const none = () => Promise.resolve([]);

/** The user's own providers with their models and keys, and the choice of the one that answers. */
export function ByokCard({ materialMode, onMaterialMode }: ByokCardProps) {
  // The function itself is passed, so React calls it for the first render and keeps that store.
  // Calling it on every render would lose the loaded state and the pending save.
  const [providers] = useState(createProviders);
  const { config, isReady, keySet, saveHint } = useSyncExternalStore(
    providers.subscribe,
    providers.read,
  );
  const presets = useLoaded(() => desk.aiConfig.templates().catch(none)) ?? [];
  const protocols = useLoaded(() => desk.aiConfig.protocols().catch(none)) ?? [];
  const [form, setForm] = useState<OpenForm>();
  // A choice of model waits 400 ms before it is saved. Leaving the page within that time would
  // otherwise delay it past the life of this card, so the cleanup saves it at once.
  useEffect(() => {
    void providers.load();
    return () => providers.flush();
  }, [providers]);
  // Changes from this window are skipped, since the store already holds them.
  useArchiveChange(['settings'], ({ own }) => {
    if (!own) void providers.load();
  });

  // If the provider is deleted, here or in another window, its form closes.
  const isGone =
    form?.mode === 'edit' && config.providers.every(({ id }) => id !== form.provider?.id);
  // The number is the form's React key. Opening a second form over the first goes from 1 to 2, so
  // React discards the old fields and hook state instead of reusing them. After closing, counting
  // restarts at 1, which is harmless because the earlier form is already unmounted.
  const open = (mode: FormMode, provider?: AiProvider) =>
    setForm((former) => ({ number: (former?.number ?? 0) + 1, mode, provider }));

  // Until the first load succeeds, `saveHint` can only hold a reading error, so it decides between
  // the retry view and the loading text. Nothing can be edited before that, because a save would
  // replace the stored providers with an incomplete list.
  return (
    <Card title="模型">
      <p className="hint">填入各提供方的 API 密钥，并添加至少一个模型，即可使用。</p>
      {isReady ? (
        <>
          <CurrentModel config={config} onChoose={providers.choose} />
          <FormRow label="参考书注入" note={MODE_NOTES[materialMode]}>
            <Seg label="参考书注入" options={MODES} value={materialMode} onPick={onMaterialMode} />
          </FormRow>
          <IncompleteWarning config={config} />
          <ProviderList
            providers={config.providers}
            keySet={keySet}
            onEdit={(provider) => open('edit', provider)}
            onRemove={providers.remove}
          />
          <div className="ai-buttons">
            <button
              type="button"
              className="btn"
              disabled={presets.length === 0}
              onClick={() => open('preset')}
            >
              ＋ 添加提供方
            </button>
            <button type="button" className="btn" onClick={() => open('custom')}>
              ＋ 添加自定义提供方
            </button>
            <span className="hint" role="status">
              {saveHint}
            </span>
          </div>
          {form && !isGone && (
            <ProviderForm
              key={form.number}
              mode={form.mode}
              edited={form.provider}
              providers={providers}
              presets={presets}
              protocols={protocols}
              onClose={() => setForm(undefined)}
            />
          )}
          <p className="ai-notice">
            <WarningIcon /> BYOK 提问 + 素材 +
            历史直发厂商：参考书/技能用本地副本注入，知识原文会明文发送给模型厂商。
          </p>
        </>
      ) : saveHint ? (
        <FailedState text={saveHint} onRetry={() => void providers.load()} />
      ) : (
        <p className="hint">配置加载中…</p>
      )}
    </Card>
  );
}
