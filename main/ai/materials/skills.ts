/*
 * Keeps downloaded skills available: a skill that is complete on disk is used as it is, otherwise
 * its bundle is requested, stored and announced to the listener. Failures come back as a reason
 * instead of being thrown.
 */
import { errMsg, service } from '@vondrel/bridge';
import { messageOf } from '../../lib/failures';
import { request } from '../../online/request';
import type { Ensured } from './books';
import { installedSkill, skillFilesReady, storeSkill } from './skillFiles';

const TIMEOUT_MS = 30_000;

/**
 * Does nothing until a listener is set; a later listener replaces the earlier one.
 */
let tellStored = () => {};

export function whenSkillIsStored(listener: () => void): void {
  tellStored = listener;
}

export function skillLocalReady(skillId: string): boolean {
  const installed = installedSkill(skillId);
  // Only checks that the listed files exist, not what they contain.
  return installed !== undefined && skillFilesReady(skillId, installed.files);
}

/** Downloads a skill unless it is complete on this computer; with `force` always. */
export async function ensureSkillBundle(skillId: string, force: boolean): Promise<Ensured> {
  try {
    if (!force && skillLocalReady(skillId))
      return { ok: true, version: installedSkill(skillId)?.version };
    const bundle = await request(service.ai.skillBundle, { skillId }, { timeoutMs: TIMEOUT_MS });
    // Returns before `storeSkill`, so an empty bundle can't replace an installed copy.
    if (!bundle?.files?.length) return { ok: false, reason: '技能内容为空' };
    const { version, files, totalBytes } = bundle;
    storeSkill(skillId, bundle);
    // Comes after storing, so that a listener that looks again finds the new files.
    tellStored();
    const size = `${files.length} 个文件，${totalBytes} 字节`;
    console.info(`[materials] 技能已更新 ${skillId}：${size}，版本 ${version.slice(0, 8)}`);
    return { ok: true, version };
  } catch (error) {
    console.error(`[materials] 技能内容不可用 ${skillId}`, error);
    return { ok: false, reason: errMsg(messageOf(error)) };
  }
}
