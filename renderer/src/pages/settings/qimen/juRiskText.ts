/*
 * Chooses an explanatory text for a stored casting method. The raw value is made canonical first,
 * so the cases need to know one name per method, and whatever matches none of the three gets the
 * general advice.
 */
import { canonicalJuSettingValue } from '@vondrel/qimen';

/** What the user should know before casting by a method. */
export function juRiskText(raw: string | undefined): string {
  switch (canonicalJuSettingValue(raw)) {
    case 'zhirun':
      return '置闰法每 5 日一元依次顺推；芒种、大雪的上元比节气早满 9 天时，这三元重复一遍（置闰）。局数与阴阳遁随元，不随节气，所以交节前后常与拆补法不同局。';
    case 'maoshan':
      return '茅山法按「距交节的日历日数」每 5 日换一元（交节即上元，15 日以上取下元）。它与拆补法多数时候不同局，属另一流派。';
    case 'huanju':
      return '换局法：未达到置闰条件时与拆补法同局；达到置闰条件时不置闰、仍按符头定元。转盘的值符另落到时干的下一宫，所以同一局的盘面也与拆补法不同。';
    default:
      return '该取局法各家算法不一：用它排盘前请先确认口径。';
  }
}
