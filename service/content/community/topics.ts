/*
 * Joins the sample topics of three fields into one list, 紫微 first, 八字 second.
 */
import { BAZI_TOPICS } from './baziTopics';
import { OTHER_TOPICS } from './otherTopics';
import type { SampleTopic } from './shape';
import { ZIWEI_TOPICS } from './ziweiTopics';

export const TOPICS: readonly SampleTopic[] = [...ZIWEI_TOPICS, ...BAZI_TOPICS, ...OTHER_TOPICS];
