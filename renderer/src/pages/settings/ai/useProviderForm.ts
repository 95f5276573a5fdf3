import { errMsg } from '@vondrel/bridge';
import type { AiProvider } from '@vondrel/bridge';
import { useEffect, useRef, useState } from 'react';
import { askAddress } from '../../../study/ai/askAddress';
import { useDialog } from '../../../ui/DialogProvider';
import { mergeModels, refusalOf, resolveDraft, uniqueId } from './draft';
import type { Providers } from './providers';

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
  const { ask } = useDialog();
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

  const editedId = edited?.id;
  useEffect(() => {
    if (!editedId) return;
    const show = (stored: string | null) => {
      if (stored && !isKeyTouched.current) setFormKey(stored);
    };
    desk.byok.loadKey(editedId).then(show, () => {});
  }, [editedId]);

  /** The provider as entered, with the id that it has or will get. */
  function resolved(): AiProvider {
    const provider = resolveDraft({ ...draft, preset: isCustom ? undefined : true }, preset);
    if (editedId) return { ...provider, id: editedId };
    const others = providers.read().config.providers;
    return { ...provider, id: provider.id && uniqueId(provider.id, others) };
  }

  /** An empty field stands for the stored key. */
  const keyFor = async ({ id }: AiProvider) => formKey || (await desk.byok.loadKey(id));

  /**
   * An address that the user has just typed needs no question. One that was in the archive may not
   * even have been noticed.
   */
  const hasSeen = useRef(false);
  async function mayUse(provider: AiProvider): Promise<boolean> {
    const { baseUrl } = provider;
    if (hasSeen.current || baseUrl !== edited?.baseUrl || baseUrl === preset?.baseUrl) return true;
    hasSeen.current =
      (await desk.byok.isAgreed(provider)) || (await askAddress(ask, provider)) === 'agree';
    return hasSeen.current;
  }

  async function run(kind: NonNullable<typeof busy>, work: () => Promise<string>): Promise<void> {
    setBusy(kind);
    setFormHint('');
    setFormHint(await work());
    setBusy(undefined);
  }

  const fetchModelsForDraft = () =>
    run('models', async () => {
      const provider = resolved();
      try {
        if (!(await mayUse(provider))) return '';
        const { baseUrl, protocol } = provider;
        const answer = await desk.aiConfig.fetchModels(baseUrl, await keyFor(provider), protocol);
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
      if (provider.models.length === 0) return '先在「模型目录」里加一个模型 ID';
      try {
        if (!(await mayUse(provider))) return '';
        const answer = await desk.byok.testConnection(provider, await keyFor(provider));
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
        if (!(await mayUse(provider))) return '';
        // First the key: if it can't be stored safely, nothing else changes.
        if (formKey) await desk.byok.saveKey(provider.id, formKey);
        await desk.byok.agree(provider.id, provider.baseUrl);
        await providers.put(provider);
        await providers.refreshKeys();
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
    /** The address is not that of the preset, so the user has to see it. */
    hasOwnAddress: draft.baseUrl !== preset?.baseUrl,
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
