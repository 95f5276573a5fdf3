export * from './casting';
export * from './chart';
export * from './facts';
export * from './relations';
export * from './rules';
export * from './shenSha';
export * from './tables';
export * from './types';
