/** The birth data of a topic, as the service gets them. */
export interface FateInfo {
  fateName: string;
  gender: number;
  /** 1 lunar, 0 solar. */
  dateType: number;
  leapMonth: number;
  solarDate: string;
  lunarDate: string;
  eightChar: string;
  remark: string;
  /**
   * The stored birth of the person, from which the main process makes both dates; these three go no
   * further.
   */
  _bornDate?: string;
  _dateType?: string;
  _monthType?: string;
}

export interface ConsultDraft {
  title: string;
  description: string;
  consultMode: 'PAID_CONSULT' | 'FREE_DISCUSSION';
  studyField: string;
  /** JSON of a list of addresses. */
  images?: string;
  consultFee?: number;
  consultType?: 'DIRECT' | 'OPEN';
  targetUserId?: number | string;
  visibility?: string;
  fateInfo?: FateInfo;
}

export interface ReviewRequest {
  consultNo: string;
  responseId: number | string;
  dimAcademic: number;
  dimDepth: number;
  dimClarity: number;
  dimCitation: number;
  /** Joined by commas. */
  tags?: string;
  comment?: string;
}

export interface ReportRequest {
  targetType: 'CONSULTATION' | 'RESPONSE' | 'USER';
  targetId: string;
  reasonType: string;
  reasonDetail?: string;
  involveMinor: boolean;
}
