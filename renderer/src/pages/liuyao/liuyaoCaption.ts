import { buildLiuYaoFacts, type LiuYaoChart } from '@vondrel/liuyao';
import { liuyaoHeadingFromFacts } from '../../export/plates/headings';
import { type BoardCaption, questionCaption } from '../../export/share/caption';

/** The text below a picture of the hexagram. */
export const liuyaoCaption = (chart: LiuYaoChart): BoardCaption =>
  questionCaption('六爻', liuyaoHeadingFromFacts(buildLiuYaoFacts(chart)));
