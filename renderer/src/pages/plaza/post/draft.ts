import type { SeekHelpIntent } from '../../../app';
import type { ConsultDraft, FateInfo, PersonRow, ResearcherProfile } from '@vondrel/bridge';

/** In coins. */
export const FEE_OPTIONS = [100, 300, 500, 1000, 3000, 5000] as const;
const FEE_MIN = 100;
const FEE_START = 500;

export const FIELD_OPTIONS = [
  { value: 'ZIWEI', label: '紫微斗数' },
  { value: 'BAZI', label: '八字命理' },
  { value: 'OTHER', label: '其他' },
] as const;

/** A topic as it stands in the dialog. */
export interface PostForm {
  mode: ConsultDraft['consultMode'];
  title: string;
  field: string;
  body: string;
  fee: number;
  /** The amount of one's own holds, as it was typed. */
  isCustomFee: boolean;
  customFee: string;
  person: PersonRow | null;
  researcher: ResearcherProfile | null;
}

interface Preset {
  researcher?: ResearcherProfile;
  /** The chart that the user came from; only one of a saved person goes along. */
  chart?: SeekHelpIntent;
}

const SEEK_BODY = '请老师帮我看看这张盘。\n\n我最想了解：';

export function newPost({ researcher, chart }: Preset = {}): PostForm {
  return {
    mode: 'PAID_CONSULT',
    title: chart?.personUid ? `${chart.name || '命主'}求测` : '',
    field: chart?.personUid && chart.system === 'bazi' ? 'BAZI' : 'ZIWEI',
    body: chart?.personUid ? SEEK_BODY : '',
    fee: FEE_START,
    isCustomFee: false,
    customFee: '',
    person: null,
    researcher: researcher ?? null,
  };
}

export const finalFee = ({ isCustomFee, customFee, fee }: PostForm): number =>
  isCustomFee ? parseInt(customFee, 10) || 0 : fee;

export interface Refusal {
  error: string;
  /** The row that it is about. */
  row?: 'title' | 'fee' | 'body';
}

/** The first thing that keeps a topic from being published. */
export function refusalOf(
  form: PostForm,
  { balance, isUploading }: { balance: number | null; isUploading: boolean },
): Refusal | null {
  const fee = finalFee(form);
  if (!form.title.trim()) return { error: '请填写标题', row: 'title' };
  if (form.mode === 'PAID_CONSULT') {
    if (fee < FEE_MIN) return { error: `话题费不能低于 ${FEE_MIN} Vond币`, row: 'fee' };
    if (balance !== null && fee > balance) return { error: 'Vond币余额不足', row: 'fee' };
  }
  if (!form.body.trim()) return { error: '请填写正文', row: 'body' };
  return isUploading ? { error: '图片还在上传，请稍候再发布' } : null;
}

export function draftOf(form: PostForm, images: readonly string[]): ConsultDraft {
  const { mode, title, body, field, person, researcher } = form;
  const draft: ConsultDraft = {
    title: title.trim(),
    description: body.trim(),
    consultMode: mode,
    studyField: field,
    ...(images.length > 0 && { images: JSON.stringify(images) }),
  };
  if (mode === 'FREE_DISCUSSION') return draft;
  return {
    ...draft,
    consultFee: finalFee(form),
    ...(person && { fateInfo: fateInfoOf(person) }),
    consultType: researcher ? 'DIRECT' : 'OPEN',
    ...(researcher && { targetUserId: researcher.userId }),
    visibility: 'PUBLIC',
  };
}

/** The birth of a person. The archive's remark is private and stays at home. */
function fateInfoOf({ name, gender, dateType, monthType, bazi, bornDate }: PersonRow): FateInfo {
  return {
    fateName: name ?? '',
    gender: Number(gender ?? 0),
    dateType: dateType === 'CN' ? 1 : 0,
    leapMonth: monthType === 'RUN' ? 1 : 0,
    solarDate: '',
    lunarDate: '',
    eightChar: bazi ?? '',
    remark: '',
    _bornDate: bornDate ?? '',
    _dateType: dateType ?? 'EN',
    _monthType: monthType ?? 'NORMAL',
  };
}
