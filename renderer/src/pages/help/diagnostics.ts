/*
 * Collects the AI configuration, the local materials and the signed-in user in parallel, turns
 * each into labelled lines and hands them to the log export, which returns the report as text.
 */
import type { AiChannel, AiConfig, LocalUser, MaterialItem } from '@vondrel/bridge';

const KINDS = { entry: '词条', book: '书', skill: '技能' };

/**
 * The report that users send to the developers, with details that only pages know. It leaves out
 * what can't be read.
 */
export async function diagnosticsReport(channel: AiChannel): Promise<string> {
  // Each read has its own rejection handler that yields no lines, so one failure doesn't make
  // Promise.all reject and lose the rest.
  const [models, materials, user] = await Promise.all([
    desk.aiConfig.get().then(modelLines, nothing),
    desk.materials.list().then(materialLine, nothing),
    desk.auth.readLocal().then(userLine, nothing),
  ]);
  return desk.log.exportInfo({
    页面: '帮助',
    'AI 通道': channel === 'byok' ? '自带模型（BYOK）' : '官方',
    ...models,
    ...materials,
    ...user,
  });
}

const nothing = () => ({});

function modelLines({ providers, default: chosen }: AiConfig): Record<string, string> {
  const provider = providers.find(({ id }) => id === chosen?.providerId);
  // Looked up only within the chosen provider; without a provider there is no model either.
  const model = provider?.models.find(({ id }) => id === chosen?.modelId);
  return {
    当前提供方: provider ? `${provider.name}(${provider.id}) ${provider.baseUrl}` : '(未配置)',
    当前模型: model ? [model.name, model.id].filter(Boolean).join(' / ') : '(未配置)',
    已配提供方数: String(providers.length),
  };
}

function materialLine(items: readonly MaterialItem[]): Record<string, string> {
  // A book 甲 that isn't ready and gives no reason becomes 书:甲✗(未就绪); a ready one becomes 书:甲✓.
  const lines = items.map(
    ({ kind, name, ready, reason }) =>
      `${KINDS[kind]}:${name}${ready ? '✓' : `✗(${reason || '未就绪'})`}`,
  );
  return { 本地资料: lines.join('；') || '(未登录/无)' };
}

const userLine = (user: LocalUser | null): Record<string, string> => ({
  登录用户: user ? `${user.nickname}(${user.uid})` : '(未登录)',
});
