/*
 * Holds the fixed choices and texts of the community dialogs. The values are what goes to the
 * service, while the labels, hints and icons are only shown, so a label can be reworded without
 * changing a request.
 */
import type { ConsultReview, Recognition } from '@vondrel/bridge';

/** In coins. */
export const TIP_AMOUNTS = [10, 50, 100, 200, 500] as const;
export const TIP_MIN = 10;

/**
 * The report form sends the value as reasonType.
 */
export const REPORT_REASONS = [
  { value: 'CONTENT_VIOLATION', label: '内容违规' },
  { value: 'PLAGIARISM', label: '抄袭' },
  { value: 'FALSE_INFO', label: '虚假信息' },
  { value: 'INDUCE_TRADE', label: '诱导交易' },
  { value: 'PERSONAL_ATTACK', label: '人身攻击' },
  { value: 'OTHER', label: '其他' },
] as const;
/**
 * Limits the input field and also appears in its placeholder, so the two agree.
 */
export const REPORT_DETAIL_MAX = 200;
export const REPORT_OK_TEXT = '举报已提交，我们会在48小时内处理';
export const REPORT_TIP_TEXT =
  '请选择举报原因，我们会在 48 小时内人工核实处理。你的身份不会向对方公开。';

export const RECOGNITION_OPTIONS: readonly {
  value: Recognition;
  label: string;
  description: string;
  icon: string;
}[] = [
  { value: 'APPROVED', label: '认可', description: '回应内容准确有价值', icon: '✓' },
  { value: 'PARTIAL', label: '部分认可', description: '部分内容有参考价值', icon: '−' },
  { value: 'NOT_APPROVED', label: '不认可', description: '回应内容不符合预期', icon: '×' },
];

/**
 * Derived from the review type, so a key in DIMS that isn't a field of a review fails to compile.
 */
export type Dimension = Exclude<keyof ConsultReview, 'tags' | 'comment'>;

/** The criteria of a review. */
export const DIMS: readonly { key: Dimension; label: string; hint: string }[] = [
  { key: 'dimAcademic', label: '学术价值', hint: '内容是否有实质学术依据' },
  { key: 'dimDepth', label: '解析深度', hint: '是否多角度深入解读' },
  { key: 'dimClarity', label: '表述清晰度', hint: '是否通俗易懂、逻辑清楚' },
  { key: 'dimCitation', label: '经典引用准确性', hint: '是否合理引用古籍/理论' },
];
/**
 * A tag must not contain a comma, because the review form joins the chosen ones with commas and
 * partsOf splits them there again.
 */
export const TAGS = ['学术严谨', '解析深入', '通俗易懂', '引经据典'] as const;
