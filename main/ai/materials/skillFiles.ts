import { existsSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, isAbsolute, join, relative, resolve, sep } from 'node:path';
import type { SkillBundle } from '@vondrel/bridge';
import { storeHost } from '../../lib/host';
import { renameNewSync } from '../../lib/renameNew';
import { writeWhole } from '../../lib/writeWhole';

const SKILLS_INDEX = 'installed.json';
/** Prefixes of the folders that an update works with. No skill id begins with a dot. */
const NEXT = '.next-';
const FORMER = '.former-';

/** An entry of `installed.json`. */
export interface InstalledSkill {
  skillId: string;
  version: string;
  /** Paths inside the skill's folder, in the order of its bundle. */
  files: string[];
  syncedAt: string;
}

type SkillsIndex = Record<string, InstalledSkill>;

const skillsDir = () => join(storeHost().app.paths.userData, 'skills');

/** Resolves a path inside the folder; throws if it leads elsewhere. */
function within(folder: string, path: string): string {
  const full = resolve(folder, path);
  const inside = relative(folder, full);
  const isOutside = inside === '..' || inside.startsWith(`..${sep}`) || isAbsolute(inside);
  if (inside === '' || isOutside) throw new Error(`技能包路径越界：${path}`);
  return full;
}

/** The folder of a skill, which lies directly in the folder of all skills; throws for other ids. */
function skillFolder(skillId: string): string {
  const folder = within(skillsDir(), skillId);
  const isPlain = dirname(folder) === skillsDir() && !skillId.startsWith('.');
  if (!isPlain || skillId === SKILLS_INDEX) throw new Error(`技能包路径越界：${skillId}`);
  return folder;
}

function readSkillsIndex(): SkillsIndex {
  try {
    const index: unknown = JSON.parse(readFileSync(join(skillsDir(), SKILLS_INDEX), 'utf8'));
    return Object(index) as SkillsIndex;
  } catch {
    return {};
  }
}

export function installedSkill(skillId: string): InstalledSkill | undefined {
  const index = readSkillsIndex();
  return Object.hasOwn(index, skillId) ? index[skillId] : undefined;
}

function remember(skill: InstalledSkill): void {
  const index = { ...readSkillsIndex(), [skill.skillId]: skill };
  writeWhole(join(skillsDir(), SKILLS_INDEX), JSON.stringify(index, null, 2));
}

/**
 * The skill's folder. If an interrupted update has left it under its `.former-` name, it is renamed
 * back first.
 */
function openFolder(skillId: string): string {
  const folder = skillFolder(skillId);
  const former = join(skillsDir(), FORMER + skillId);
  if (!existsSync(folder) && existsSync(former)) renameSync(former, folder);
  return folder;
}

/** Null when it cannot be read. */
export function readSkillFile(skillId: string, path: string): string | null {
  const file = within(openFolder(skillId), path);
  try {
    return readFileSync(file, 'utf8');
  } catch {
    return null;
  }
}

export function skillFilesReady(skillId: string, files: readonly string[]): boolean {
  try {
    const folder = openFolder(skillId);
    return files.every((path) => existsSync(within(folder, path)));
  } catch {
    return false;
  }
}

/**
 * Installs a bundle. Checks all its paths first, then writes it beside the installed copy, which
 * stays in use until the new one is complete.
 */
export function storeSkill(skillId: string, { version, files }: SkillBundle): void {
  const folder = openFolder(skillId);
  for (const { path } of files) within(folder, path);
  const next = join(skillsDir(), NEXT + skillId);
  const former = join(skillsDir(), FORMER + skillId);
  removeFolder(next);
  for (const { path, content } of files) {
    const file = within(next, path);
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, String(content), { flush: true });
  }
  removeFolder(former);
  if (existsSync(folder)) renameSync(folder, former);
  try {
    renameNewSync(next, folder);
  } catch (error) {
    if (existsSync(former)) renameSync(former, folder);
    throw error;
  }
  const paths = files.map(({ path }) => path);
  remember({ skillId, version, files: paths, syncedAt: new Date().toISOString() });
  removeFolder(former);
}

const removeFolder = (folder: string) => rmSync(folder, { recursive: true, force: true });
