import type { PlateFigure } from '@vondrel/bridge';
import { reportError } from '../../lib/reportError';
import { QIMEN_PLATE_KIND } from '../plates/composeTitle';
import { captureElement, NOT_READY } from './captureElement';

/** The boards of the pages; a page shows one of them. */
const ZIWEI_BOARD_SELECTOR = '.chart-plate-area';
const BAZI_BOARD_SELECTOR = '.bazi-canvas';
const QIMEN_BOARD_SELECTOR = '.qm-board-box';
const LIUYAO_BOARD_SELECTOR = '.ly-chart-body';

async function captureFirst(selector: string): Promise<string> {
  const board = document.querySelector(selector);
  if (!board) throw new Error(NOT_READY);
  return captureElement(board);
}

/** The board that the page shows. */
export const captureChartArea = () =>
  captureFirst(
    [ZIWEI_BOARD_SELECTOR, BAZI_BOARD_SELECTOR, QIMEN_BOARD_SELECTOR, LIUYAO_BOARD_SELECTOR].join(),
  );

/** For a document: without a picture it shows the board as text, so that a failure is only noted. */
async function figuresOf(selector: string, caption: string): Promise<PlateFigure[]> {
  try {
    return [{ dataUrl: await captureFirst(selector), caption }];
  } catch (error) {
    reportError('盘面截图失败', error);
    return [];
  }
}

export const captureQimenBoard = () => figuresOf(QIMEN_BOARD_SELECTOR, QIMEN_PLATE_KIND);
export const captureLiuyaoBoard = () => figuresOf(LIUYAO_BOARD_SELECTOR, '六爻卦盘');
