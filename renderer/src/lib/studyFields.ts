/** The fields of study on 研习广场, by the service's codes. */
export const STUDY_FIELD_LABEL: Readonly<Record<string, string>> = {
  ZIWEI: '紫微',
  BAZI: '八字',
  HEPAN: '合盘',
  LIUNIAN: '流年',
  OTHER: '其他',
};
