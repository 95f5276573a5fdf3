import type { AiConfig } from '@vondrel/bridge';
import { isWebAddress } from '@vondrel/bridge';
import { WarningIcon } from '../../../ui/icons';
import { currentOf } from './draft';

/** Says what is missing before questions can be sent. Shows nothing if there is no provider yet. */
export function IncompleteWarning({ config }: { config: AiConfig }) {
  const { curProvider, curModel } = currentOf(config);
  const missing = [
    !curProvider && '还没有提供方；',
    curProvider && !isWebAddress(curProvider.baseUrl) && '「API 地址」无效；',
    !curModel && '当前提供方没有可用的模型 ID；',
  ].filter(Boolean);
  if (config.providers.length === 0 || missing.length === 0) return null;
  return (
    <div className="ai-warning" role="alert">
      <b>
        <WarningIcon /> BYOK 配置不完整，请求会被拒绝（不会发出，也不扣费）
      </b>
      <p>{missing.join('')}请在下方配置，或把通道切回「官方」。</p>
    </div>
  );
}
