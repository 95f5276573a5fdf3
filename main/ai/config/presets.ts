import type { AiProtocol, AiProvider } from '@vondrel/bridge';

export const DEFAULT_PROTOCOL: AiProtocol = 'openai-completions';

const preset = (id: string, name: string, baseUrl: string, requiresKey = true): AiProvider => ({
  id,
  name,
  protocol: DEFAULT_PROTOCOL,
  baseUrl,
  requiresKey,
  preset: true,
  models: [],
});

/** Providers that many people have a key for, and a model server on the user's own computer. */
export const PROVIDER_TEMPLATES: readonly AiProvider[] = [
  preset('deepseek', 'DeepSeek', 'https://api.deepseek.com/v1'),
  preset('dashscope', '通义千问', 'https://dashscope.aliyuncs.com/compatible-mode/v1'),
  preset('moonshot', 'Kimi', 'https://api.moonshot.cn/v1'),
  preset('zhipu', '智谱清言', 'https://open.bigmodel.cn/api/paas/v4'),
  preset('doubao', '豆包（方舟）', 'https://ark.cn-beijing.volces.com/api/v3'),
  preset('openai', 'OpenAI', 'https://api.openai.com/v1'),
  preset('ollama', 'Ollama（本地）', 'http://127.0.0.1:11434/v1', false),
];

/** An example for error texts that ask the user to check the address. */
export const EXAMPLE_BASE_URL = 'https://api.deepseek.com/v1';
