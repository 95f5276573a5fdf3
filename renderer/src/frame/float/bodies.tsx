import type { ComponentType } from 'react';
import { ChartCenter } from '../../pages/chart/ChartCenter';
import type { FloatBody } from './payload';

/** What a floating window can show: each works on the tabs of its own app state. */
export const FLOAT_BODIES: Partial<Record<FloatBody, ComponentType>> = {
  chart: () => <ChartCenter compact />,
};
