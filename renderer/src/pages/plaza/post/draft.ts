import type { ConsultDraft, FateInfo, PersonRow, ResearcherProfile } from '@vondrel/bridge';
import type { SeekHelpIntent } from '../../../app';
import { eightCharOf } from '../../../birth/eightChar';
import { birthOfRow } from '../../../birth/personInput';
import { sameBirth } from '../../../birth/sameBirth';
import { storedBirth } from '../../../birth/storedBirth';
import type { PersonInput } from '../../../birth/types';
import { asShown } from '../../../lib/chinese/display';
import type { Settings } from '../../../settings/types';

/** In coins. */
export const FEE_OPTIONS = [100, 300, 500, 1000, 3000, 5000] as const;
const FEE_MIN = 100;
const FEE_START = 500;

export const FIELD_OPTIONS = [
  { value: 'ZIWEI', label: '紫微斗数' },
  { value: 'BAZI', label: '八字命理' },
  { value: 'OTHER', label: '其他' },
] as const;

/** The contents of the dialog for a new topic. */
export interface PostForm {
  mode: ConsultDraft['consultMode'];
  title: string;
  field: string;
  body: string;
  fee: number;
  /** True if the custom amount is used. `customFee` is the text that the user typed. */
  isCustomFee: boolean;
  customFee: string;
  person: PersonRow | null;
  /** The birth on the board that the user came from, if its hour or day was stepped. */
  boardBirth?: PersonInput | undefined;
  researcher: ResearcherProfile | null;
}

interface Preset {
  researcher?: ResearcherProfile;
  /** The chart that the user came from. It is used only if the person is saved. */
  chart?: SeekHelpIntent;
}

/** Names nobody, because the list of topics is open to everybody. */
const seekTitle = () => asShown('命主求测');
const SEEK_BODY = '请老师帮我看看这张盘。\n\n我最想了解：';

export function newPost({ researcher, chart }: Preset = {}): PostForm {
  return {
    mode: 'PAID_CONSULT',
    title: chart?.personUid ? seekTitle() : '',
    field: chart?.personUid && chart.system === 'bazi' ? 'BAZI' : 'ZIWEI',
    body: chart?.personUid ? asShown(SEEK_BODY) : '',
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
  /** The row of the form that needs a change. */
  row?: 'title' | 'fee' | 'body';
}

/** The first reason why the topic can't be published; null if there is none. */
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

/** Builds before 1.0.0 proposed a title with the person's name. A draft may still have it. */
export const withoutName = (form: PostForm): PostForm =>
  form.person?.name && form.title === `${form.person.name}求测`
    ? { ...form, title: seekTitle() }
    : form;

type Chosen = Pick<PostForm, 'person' | 'boardBirth'>;

/** Updates the chosen person to the row `now`; null removes a person who is gone. */
export function chosenNow({ person, boardBirth }: Chosen, now: PersonRow | null): Chosen {
  const [before, birth] = [person, now].map((row) => row && birthOfRow(row));
  // A stepped board was made from the old birth, so it is dropped if that was corrected.
  const isCorrected = !before || !birth || !sameBirth(before, birth);
  return {
    person: now,
    boardBirth: isCorrected ? undefined : boardBirth,
  };
}

export function draftOf(
  form: PostForm,
  images: readonly string[],
  settings: Settings,
): ConsultDraft {
  const { mode, title, body, field, researcher } = form;
  const fateInfo = fateInfoOf(form, settings);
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
    ...(fateInfo && { fateInfo }),
    consultType: researcher ? 'DIRECT' : 'OPEN',
    ...(researcher && { targetUserId: researcher.userId }),
    visibility: 'PUBLIC',
  };
}

/** The birth whose chart readers see; undefined without a birth date. */
export const birthOf = ({ person, boardBirth }: Chosen): PersonInput | undefined =>
  person ? (boardBirth ?? birthOfRow(person)) : undefined;

/** The archive's remark is private and is not sent. */
function fateInfoOf(form: PostForm, settings: Settings): FateInfo | undefined {
  const { person, boardBirth } = form;
  const birth = birthOf(form);
  if (!person || !birth) return undefined;
  const { bornDate, dateType, monthType } = storedBirth(birth);
  return {
    fateName: person.name ?? '',
    gender: birth.gender === 'male' ? 1 : 0,
    dateType: dateType === 'CN' ? 1 : 0,
    leapMonth: monthType === 'RUN' ? 1 : 0,
    solarDate: '',
    lunarDate: '',
    eightChar: boardBirth
      ? eightCharOf(boardBirth, settings).getPillars().join('')
      : (person.bazi ?? ''),
    remark: '',
    _bornDate: bornDate,
    _dateType: dateType,
    _monthType: monthType,
  };
}
