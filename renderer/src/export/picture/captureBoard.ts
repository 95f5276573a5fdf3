import type { PlateFigure } from '@vondrel/bridge';
import { reportError } from '../../lib/reportError';
import { QIMEN_PLATE_KIND } from '../plates/composeTitle';
import { captureElement, NOT_READY } from './captureElement';

/** The boards of the pages; a page shows one of them. */
const ZIWEI = '.chart-plate-area';
const BAZI = '.bazi-canvas';
const QIMEN = '.qm-board-box';
const LIUYAO = '.ly-chart-body';

async function captureFirst(selector: string): Promise<string> {
  const board = document.querySelector(selector);
  if (!board) throw new Error(NOT_READY);
  return captureElement(board);
}

/** The board that the page shows. */
export const captureChartArea = () => captureFirst([ZIWEI, BAZI, QIMEN, LIUYAO].join());

/** For a document: without a picture it shows the board as text, so that a failure is only noted. */
async function figuresOf(selector: string, caption: string): Promise<PlateFigure[]> {
  try {
    return [{ dataUrl: await captureFirst(selector), caption }];
  } catch (error) {
    reportError('盘面截图失败', error);
    return [];
  }
}

export const captureQimenBoard = () => figuresOf(QIMEN, QIMEN_PLATE_KIND);
export const captureLiuyaoBoard = () => figuresOf(LIUYAO, '六爻卦盘');
