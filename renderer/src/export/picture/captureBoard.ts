import type { PlateFigure } from '@vondrel/bridge';
import { reportError } from '../../lib/reportError';
import { QIMEN_PLATE_KIND } from '../plates/composeTitle';
import { captureElement, NOT_READY } from './captureElement';
import type { PaperPart } from './captureForPaper';

/** The boards of the pages. Each page shows only one. */
const ZIWEI_BOARD_SELECTOR = '.chart-plate-area';
const BAZI_BOARD_SELECTOR = '.bazi-canvas';
const QIMEN_BOARD_SELECTOR = '.qm-board-box';
const LIUYAO_BOARD_SELECTOR = '.ly-chart-body';
const ANY_BOARD = [
  ZIWEI_BOARD_SELECTOR,
  BAZI_BOARD_SELECTOR,
  QIMEN_BOARD_SELECTOR,
  LIUYAO_BOARD_SELECTOR,
].join();

const captureFirst = (selector: string, part?: PaperPart): Promise<string> =>
  ofOneBoard((board) => captureElement(board, part), selector);

/** Rejects if the page shows another board when `take` has ended. */
export async function ofOneBoard<Taken>(
  take: (board: HTMLElement) => Promise<Taken>,
  selector = ANY_BOARD,
): Promise<Taken> {
  const board = document.querySelector<HTMLElement>(selector);
  if (!board) throw new Error(NOT_READY);
  const wanted = textOf(board);
  const taken = await take(board);
  if (textOf(board) !== wanted) throw new OtherBoardError();
  return taken;
}

/** The picture may show another tab or hour, which was chosen while it was being taken. */
export class OtherBoardError extends Error {
  override message = '截图时盘面换成了另一张，请回到原来的盘面再试';
}

/** The board's text without floating elements. */
function textOf(board: Element): string {
  const copy = board.cloneNode(true) as Element;
  for (const floating of copy.querySelectorAll('.pop')) floating.remove();
  return copy.textContent;
}

/** The board that the page shows. */
export const captureChartArea = () => captureFirst(ANY_BOARD);

/** The same board for a document. */
export const figureOnScreen = (): Promise<PlateFigure> =>
  ofOneBoard(async (board) => ({
    dataUrl: await captureElement(board, 'board'),
    isBazi: board.matches(BAZI_BOARD_SELECTOR),
  }));

/** For documents. A failure is only logged, because the document then shows the board as text. */
async function figuresOf(
  selector: string,
  caption?: string,
  part: PaperPart = 'board',
): Promise<PlateFigure[]> {
  try {
    return [{ dataUrl: await captureFirst(selector, part), ...(caption && { caption }) }];
  } catch (error) {
    reportError('盘面截图失败', error);
    return [];
  }
}

/** With 宫位详情, if a palace is selected. */
export async function captureQimenBoard(): Promise<PlateFigure[]> {
  const board = await figuresOf(QIMEN_BOARD_SELECTOR, QIMEN_PLATE_KIND);
  const hasDetail = board.length > 0 && document.querySelector('.qm-detail');
  return hasDetail ? [...board, ...(await figuresOf(QIMEN_BOARD_SELECTOR, '', 'detail'))] : board;
}

export const captureLiuyaoBoard = () => figuresOf(LIUYAO_BOARD_SELECTOR, '六爻卦盘');
