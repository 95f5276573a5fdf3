/*
 * Assembles the system message for a direct call to the user's own provider. Role, materials,
 * answer format, document, background and notes are added in that order, each only if present, and
 * the closing note ends the message. The conversation follows unchanged. `sentBooks` names the
 * books whose text was really included.
 */
import type { ChatMessage, RelayRequest } from '@vondrel/bridge';
import { buildByokMaterialBlocks } from './materialBlocks';
import { buildLocalNoteRefBlock } from './noteRefs';
import { systemProfile } from './systemProfile';

const CLOSING_NOTE =
  '注意：本次为「自带模型（BYOK）」直连通道——上文资料由客户端本地注入（未经服务端检索排序），知识原文已明文发送给模型厂商；回答请只依据上文资料与命盘事实，不要引入未提供的内容。';

/** For the user's own provider: one system message with all materials, then the conversation. */
export function buildByokMessages(
  request: RelayRequest,
  maxCtx: number,
): { messages: ChatMessage[]; sentBooks: string[] } {
  const context = request.context ?? {};
  const { systemType, docText, personalContext, noteRefs } = context;
  const parts: string[] = [];

  if (systemType) {
    const { name, rule } = systemProfile(systemType);
    parts.push(`你是${name}AI研习助手。\n${rule}`);
  }
  const { blocks, mode, titles, hasSkill } = buildByokMaterialBlocks(request, maxCtx);
  if (blocks.length > 0) {
    const text = blocks.join('\n\n');
    parts.push(`\n\n${text}`);
    console.info(`[ai] 本地资料注入：参考书=${mode} · ${blocks.length} 块 · ${text.length} 字`);
  }
  // `blocks` may hold nothing but notices that a material is missing, so its length can't decide
  // this.
  if (titles.length > 0 || hasSkill) parts.push(`\n\n${formatDemand(titles.join(''))}`);
  if (docText) parts.push(`\n\n参考文档：\n${docText}`);
  if (personalContext) parts.push(`\n\n用户背景：\n${personalContext}`);
  const notes = buildLocalNoteRefBlock(noteRefs);
  if (notes) {
    parts.push(`\n\n${notes}`);
    console.info(`[ai] 批注引用注入（BYOK）：${noteRefs?.length} 张档案 · ${notes.length} 字`);
  }
  // Without any part the closing note would refer to materials that don't exist, so no system
  // message is added.
  if (parts.length === 0) return { messages: [...request.messages], sentBooks: titles };
  parts.push(`\n\n${CLOSING_NOTE}`);
  const system: ChatMessage = { role: 'system', content: parts.join('\n') };
  return { messages: [system, ...request.messages], sentBooks: titles };
}

function formatDemand(titles: string): string {
  // The numbers 1 and 2 appear together or not at all; without books the declaration stands alone.
  const quoting = titles ? `1. 引用书中原文时标注来源（如「${titles}云：…」）；\n2. ` : '';
  const sources = titles || '本次注入的技能资料';
  return `【回答格式要求】\n${quoting}回答最后**必须单独给出声明**：声明：以上分析基于${sources}相关文献与星曜结构，结合您提供的命盘数据作出。命理研习仅供传统文化参考，不构成任何人生决策建议。`;
}
