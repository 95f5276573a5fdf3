/*
 * Lists the configured providers, with a mark for those that have a key, and offers editing and
 * deleting. Deleting runs through a confirmation and then `onRemove`; the row disappears when the
 * parent passes a shorter list, as nothing is stored here.
 */
import { errMsg } from '@vondrel/bridge';
import type { AiProvider } from '@vondrel/bridge';
import { useDialog } from '../../../ui/DialogProvider';

interface ProviderListProps {
  providers: readonly AiProvider[];
  keySet: ReadonlySet<string>;
  onEdit: (provider: AiProvider) => void;
  onRemove: (id: string) => Promise<void>;
}

export function ProviderList({ providers, keySet, onEdit, onRemove }: ProviderListProps) {
  const { alert, confirm } = useDialog();
  async function deleteProvider({ id, name }: AiProvider): Promise<void> {
    // Just the configuration entry is removed. The key belongs to the id, so a provider added
    // later under the same id finds it again.
    const question = `删除提供方「${name}」？其 API 密钥仍加密保留在本机（重新添加同 ID 即可复用）。`;
    if (!(await confirm(question))) return;
    // A failed save rejects, and the store puts the old list back unless something else changed
    // meanwhile. The message tells the user why the provider is still there.
    await onRemove(id).catch((error: unknown) => alert(`删除失败：${errMsg(error)}`));
  }

  if (providers.length === 0) return null;
  return (
    <ul className="ai-providers">
      {providers.map((provider) => {
        // `preset` is what tells the built-in kinds from custom ones, which get a badge.
        const { id, name, baseUrl, preset } = provider;
        const keyText = keySet.has(id) ? '已配置 API 密钥' : '未配置 API 密钥';
        return (
          <li key={id}>
            <span
              className="ai-dot"
              role="img"
              data-lit={keySet.has(id) || undefined}
              title={keyText}
              aria-label={keyText}
            />
            <b>{name}</b>
            {!preset && <span className="badge">自定义</span>}
            <span className="hint ai-address" title={baseUrl}>
              {baseUrl || '（未填 API 地址）'}
            </span>
            <button type="button" className="link" onClick={() => onEdit(provider)}>
              编辑
            </button>
            <button
              type="button"
              className="link link-danger"
              onClick={() => void deleteProvider(provider)}
            >
              删除
            </button>
          </li>
        );
      })}
    </ul>
  );
}
