/** The message for persons without a full birth date, which older archives may have. */
export const noBirthText = (name: string | null): string =>
  `「${name?.trim() || '未命名'}」的档案没有完整的出生日期，排不出命盘。请先在档案库点「编辑」补上。`;
