import type { PersonRow, UploadIssue } from '@vondrel/bridge';
import { eightCharToSend } from './unknownHour';

/** What the service accepts, in characters. */
export const SERVER_LIMITS = { fateName: 200, remark: 200, eightChar: 8 };

export const isShortRemark = ({ remark }: Pick<PersonRow, 'remark'>): boolean =>
  (remark ?? '').length <= SERVER_LIMITS.remark;

export interface Review {
  skip: boolean;
  issues: UploadIssue[];
  eightChar?: string;
  remark?: string;
  /** True if blanks were removed from the eight characters. */
  cleaned: boolean;
}

/** Finds what the service would refuse about a person. */
export function reviewPersonForUpload(person: PersonRow, groupIds: ReadonlySet<number>): Review {
  const { uid, name, groupId, bazi, remark, longitude } = person;
  const issues: UploadIssue[] = [];
  const tell = (kind: UploadIssue['kind'], reason: string) =>
    void issues.push({ uid, name: name ?? '', kind, reason });
  const skip = (reason: string): Review => {
    tell('skip', reason);
    return { skip: true, issues, cleaned: false };
  };

  if (groupId && !groupIds.has(groupId)) return skip('所在分组已不存在');
  if (!name?.trim()) return skip('缺少姓名（云端按姓名匹配，空名会互相覆盖）');
  if (name.length > SERVER_LIMITS.fateName) return skip('姓名超过 200 字');

  const eightChar = normEightChar(bazi ?? '');
  const isWhole = eightChar.length === SERVER_LIMITS.eightChar;
  if (eightChar && !isWhole)
    tell('warn', `八字不是 8 字（去掉空白后 ${eightChar.length} 字），本次未同步八字`);
  const fits = isShortRemark(person);
  if (!fits) tell('warn', '备注超过 200 字，本次未同步备注');
  // The service has no field for the birth place, without which the 紫微 chart is a different one.
  if (typeof longitude === 'number')
    tell('warn', '出生地只在本机，在别处下拉后要重新选，紫微盘才相同');
  const sent = eightCharToSend(person, isWhole ? eightChar : '');
  return {
    skip: false,
    issues,
    eightChar: sent || undefined,
    remark: (fits && remark) || undefined,
    cleaned: sent !== '' && sent === eightChar && eightChar !== bazi,
  };
}

/** Removes blanks, because the four pillars are often written with spaces between them. */
const normEightChar = (text: string) => text.replace(/[\s\u200b]/g, '');
