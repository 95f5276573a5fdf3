import type { AiConfig } from '@vondrel/bridge';
import { errMsg, isWebAddress } from '@vondrel/bridge';
import { useEffect, useState } from 'react';
import { useApp } from '../../app';
import { useArchiveChange } from '../../lib/useArchiveChange';
import { readSetting } from '../../settings/table';
import { useDialog } from '../../ui/DialogProvider';

export type AiModelChoice = ReturnType<typeof useAiModel>;

/**
 * The model that answers the next question, and a function to choose another one of the user's own
 * providers.
 */
export function useAiModel() {
  const isByok = useApp((app) => readSetting(app.settings, 'ai.channel') === 'byok');
  const { alert } = useDialog();
  const [config, setConfig] = useState<AiConfig | null>(null);
  const load = () => void desk.aiConfig.get().then(setConfig, () => {});
  useEffect(() => {
    if (isByok) load();
  }, [isByok]);
  useArchiveChange(['settings'], () => {
    if (isByok) load();
  });

  const chosen = config?.default;
  const provider = config?.providers.find(({ id }) => id === chosen?.providerId);
  const model = provider?.models.find(({ id }) => id === chosen?.modelId);
  const isComplete = Boolean(model && isWebAddress(provider?.baseUrl));
  const modelId = model?.id ?? chosen?.modelId ?? '';

  async function choose(providerId: string, id: string): Promise<void> {
    if (!config || (providerId === provider?.id && id === model?.id)) return;
    const next = { ...config, default: { providerId, modelId: id } };
    setConfig(next);
    try {
      await desk.aiConfig.save(next);
    } catch (error) {
      setConfig(config);
      await alert(`切换模型失败：${errMsg(error)}`);
    }
  }

  return {
    isByok,
    /** Undefined until they are loaded. */
    providers: config?.providers,
    isChosen: (providerId: string, id: string) => providerId === provider?.id && id === model?.id,
    /** True if no usable model is chosen, so a question would fail. */
    isIncomplete: isByok && config !== null && !isComplete,
    /** The names of the provider and the model. */
    label: [provider?.name, modelId].filter(Boolean).join(' · '),
    choose,
  };
}
