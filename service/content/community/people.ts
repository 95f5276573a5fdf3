/*
 * Defines the sample users of the square and joins them into one list. Those who only ask and
 * those who hold a certificate are kept in separate arrays, but share one type and differ by the
 * optional `researcher` part. Each takes a different drawing from `AVATARS`.
 */
import { RESEARCHER } from '../../people';
import { AVATARS } from './avatars';
import type { SamplePerson } from './shape';

/**
 * None of these has a `researcher` part. Refer to them by `key`, not by nickname, because the two
 * can differ: the key 老周 belongs to the nickname 老周的茶.
 */
const ASKERS: readonly SamplePerson[] = [
  {
    key: '小满',
    phone: '13900000001',
    nickname: '小满',
    avatar: AVATARS.earOfWheat,
    joinedDaysAgo: 96,
  },
  {
    key: '渡口',
    phone: '13900000002',
    nickname: '渡口',
    avatar: AVATARS.boatUnderMoon,
    joinedDaysAgo: 143,
  },
  {
    key: '老周',
    phone: '13900000003',
    nickname: '老周的茶',
    avatar: AVATARS.bowlOfTea,
    joinedDaysAgo: 205,
  },
  {
    key: '阿宁',
    phone: '13900000004',
    nickname: '阿宁',
    avatar: AVATARS.ginger,
    joinedDaysAgo: 61,
  },
  {
    key: '一粒豆',
    phone: '13900000005',
    nickname: '一粒豆',
    avatar: AVATARS.sprout,
    joinedDaysAgo: 34,
  },
];

/**
 * Three things must agree in each entry: the digit after `VDL` in `certNo` is that of `level`,
 * `certifiedDaysAgo` is smaller than `joinedDaysAgo` because nobody is certified before joining,
 * and the phone is unique. 云山, for example, joined 420 days ago and was certified 20 days later.
 * That entry takes its phone from the shared `RESEARCHER` constant instead of a literal.
 */
const RESEARCHERS: readonly SamplePerson[] = [
  {
    key: '听雨',
    phone: '13900000006',
    nickname: '听雨',
    avatar: AVATARS.umbrellaInRain,
    joinedDaysAgo: 150,
    researcher: {
      level: 'L1',
      certNo: 'VDL1-000864',
      certifiedDaysAgo: 88,
      studyFields: ['BAZI', 'ZIWEI'],
      abilityTags: ['入门答疑', '五行十神'],
      earlier: { responses: 11, approvalRate: 82 },
    },
  },
  {
    key: '云山',
    phone: RESEARCHER,
    nickname: '云山',
    avatar: AVATARS.hillsInClouds,
    joinedDaysAgo: 420,
    researcher: {
      level: 'L2',
      certNo: 'VDL2-000217',
      certifiedDaysAgo: 400,
      studyFields: ['ZIWEI', 'BAZI', 'HEPAN'],
      abilityTags: ['飞星四化', '格局取用', '文字清楚'],
      earlier: { responses: 28, approvalRate: 96 },
    },
  },
  {
    key: '砚秋',
    phone: '13900000007',
    nickname: '砚秋',
    avatar: AVATARS.ginkgoLeaf,
    joinedDaysAgo: 310,
    researcher: {
      level: 'L2',
      certNo: 'VDL2-000305',
      certifiedDaysAgo: 236,
      studyFields: ['OTHER', 'BAZI'],
      abilityTags: ['奇门断事', '言简意明'],
      earlier: { responses: 23, approvalRate: 87 },
    },
  },
  {
    key: '石桥',
    phone: '13900000008',
    nickname: '石桥',
    avatar: AVATARS.stoneBridge,
    joinedDaysAgo: 610,
    researcher: {
      level: 'L3',
      certNo: 'VDL3-000031',
      certifiedDaysAgo: 530,
      studyFields: ['ZIWEI', 'OTHER', 'LIUNIAN'],
      abilityTags: ['飞宫', '六爻断事', '耐心'],
      earlier: { responses: 64, approvalRate: 93 },
    },
  },
  {
    key: '鹤亭',
    phone: '13900000009',
    nickname: '鹤亭',
    avatar: AVATARS.craneAndSun,
    joinedDaysAgo: 790,
    researcher: {
      level: 'L4',
      certNo: 'VDL4-000006',
      certifiedDaysAgo: 702,
      studyFields: ['BAZI', 'ZIWEI', 'OTHER'],
      abilityTags: ['子平格局', '引经据典', '直言'],
      earlier: { responses: 137, approvalRate: 97 },
    },
  },
];

/**
 * Keys must stay unique across both arrays, since a topic names its asker by key alone.
 */
export const PEOPLE: readonly SamplePerson[] = [...ASKERS, ...RESEARCHERS];
