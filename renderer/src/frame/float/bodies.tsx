import type { ComponentType } from 'react';
import type { FloatBody } from './payload';

/** The contents that a floating window can have. They use the tabs of its own app state. */
export const FLOAT_BODIES: Partial<Record<FloatBody, () => Promise<ComponentType>>> = {
  async chart() {
    const { ChartCenter } = await import('../../pages/chart/ChartCenter');
    return function FloatApp() {
      return <ChartCenter compact />;
    };
  },
  async liuyao() {
    const { LiuYao } = await import('../../pages/liuyao/LiuYao');
    return function LiuYaoFloatApp() {
      return <LiuYao compact />;
    };
  },
  study: async () => (await import('../../study/pane/StudyFloatApp')).StudyFloatApp,
  qimen: async () => (await import('../../pages/qimen/Qimen')).QimenFloatApp,
};
