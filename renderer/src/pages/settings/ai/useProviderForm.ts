import { errMsg } from '@vondrel/bridge';
import type { AiProvider } from '@vondrel/bridge';
import { useEffect, useRef, useState } from 'react';
import { mergeModels, refusalOf, resolveDraft, uniqueId } from './draft';
import type { Providers } from './providers';
import { createTrial } from './trial';

/** A new provider from a preset, a new one by hand, or one of the list. */
export type FormMode = 'preset' | 'custom' | 'edit';

export interface ProviderFormOptions {
  mode: FormMode;
  /** Set only in the mode `edit`. */
  edited: AiProvider | undefined;
  providers: Providers;
  presets: readonly AiProvider[];
  onClose: () => void;
}

const NEW: AiProvider = {
  id: '',
  name: '',
  protocol: 'openai-completions',
  baseUrl: '',
  requiresKey: true,
  models: [],
};

/** The contents of an open form, and the actions of its buttons. */
export function useProviderForm(options: ProviderFormOptions) {
  const { mode, edited, providers, presets, onClose } = options;
  const [trial] = useState(() => createTrial(providers));
  const [draft, setDraft] = useState<AiProvider>(() => {
    if (edited) return edited;
    const { config } = providers.read();
    const isFree = ({ id }: AiProvider) => config.providers.every((one) => one.id !== id);
    return (mode === 'preset' && (presets.find(isFree) ?? presets[0])) || NEW;
  });
  const [formKey, setFormKey] = useState('');
  const isKeyTouched = useRef(false);
  const [busy, setBusy] = useState<'models' | 'test' | 'save'>();
  const [formHint, setFormHint] = useState('');

  const isCustom = mode === 'custom' || (mode === 'edit' && !edited?.preset);
  const preset = isCustom
    ? undefined
    : presets.find(({ id }) => draft.id === id || draft.id.startsWith(`${id}-`));
  const set = (change: Partial<AiProvider>) => setDraft((former) => ({ ...former, ...change }));

  // If the user leaves the form without saving, the old state is restored.
  useEffect(() => () => void trial.takeBack().catch(() => {}), [trial]);
  const editedId = edited?.id;
  useEffect(() => {
    if (!editedId) return;
    const show = (stored: string | null) => {
      if (stored && !isKeyTouched.current) setFormKey(stored);
    };
    trial.loadKey(editedId).then(show, () => {});
  }, [trial, editedId]);

  /** The provider as entered, with the id that it has or will get. */
  function resolved(): AiProvider {
    const provider = resolveDraft({ ...draft, preset: isCustom ? undefined : true }, preset);
    if (editedId) return { ...provider, id: editedId };
    const others = providers.read().config.providers.filter(({ id }) => id !== trial.id());
    return { ...provider, id: provider.id && uniqueId(provider.id, others) };
  }

  async function run(kind: NonNullable<typeof busy>, work: () => Promise<string>): Promise<void> {
    setBusy(kind);
    setFormHint('');
    setFormHint(await work());
    setBusy(undefined);
  }

  const fetchModelsForDraft = () =>
    run('models', async () => {
      const { baseUrl, protocol: chosen } = resolved();
      try {
        const sent = formKey || (editedId && (await trial.loadKey(editedId))) || null;
        const answer = await desk.aiConfig.fetchModels(baseUrl, sent, chosen);
        if (!answer.ok) return `获取可用模型失败：${answer.error || '未知错误'}`;
        const added = mergeModels(draft.models, answer.models).length - draft.models.length;
        // The user may have typed something meanwhile.
        setDraft((now) => ({ ...now, models: mergeModels(now.models, answer.models) }));
        const found = `已获取 ${answer.models.length} 个模型`;
        return added > 0 ? `${found}，新增 ${added} 个` : `${found}（均已在目录中）`;
      } catch (error) {
        return `获取可用模型失败：${errMsg(error)}`;
      }
    });

  const testDraft = () =>
    run('test', async () => {
      const provider = resolved();
      const refusal = refusalOf(provider, isCustom);
      if (refusal) return refusal;
      const [model] = provider.models;
      if (!model) return '先在「模型目录」里加一个模型 ID';
      try {
        await trial.store(provider, formKey);
      } catch (error) {
        return `× 保存失败：${errMsg(error)}`;
      }
      try {
        const answer = await desk.byok.testConnection(provider.id, model.id);
        return answer.ok ? '✓ 连通成功' : `× ${answer.error || '失败'}`;
      } catch (error) {
        return `× ${errMsg(error)}`;
      }
    });

  const saveForm = () =>
    run('save', async () => {
      const provider = resolved();
      const refusal = refusalOf(provider, isCustom);
      if (refusal) return refusal;
      try {
        await trial.store(provider, formKey, true);
      } catch (error) {
        return `保存失败：${errMsg(error)}`;
      }
      providers.say(mode === 'edit' ? '提供方已保存' : '提供方已创建');
      onClose();
      return '';
    });

  return {
    draft,
    set,
    isCustom,
    formKey,
    setFormKey: (text: string) => {
      isKeyTouched.current = true;
      setFormKey(text);
    },
    busy,
    formHint,
    fetchModelsForDraft,
    testDraft,
    saveForm,
  };
}
