import {
  errMsg,
  type DialogResult,
  type ExportedDocument,
  type ExportRequest,
  type NoteRow,
  type OkResult,
} from '@vondrel/bridge';
import { chatToHtml, notesToHtml, type Turn } from '../answers/html/documents';
import { asShown, htmlAsShown, isShownTraditional } from '../lib/chinese/display';
import { reportError } from '../lib/reportError';
import { figureOnScreen, OtherBoardError } from './picture/captureBoard';
import type { ExportHeading } from './plates/headings';
import { captionInDocument } from './plates/personCaption';
import type { NamedFigure } from './picture/shotTarget';
import type { BoardCaption } from './share/caption';

/** `copy` copies the same picture that `png` saves. */
export type ExportAction = 'pdf' | 'html' | 'png' | 'copy';

export interface ExportContent {
  title: string;
  subtitle?: string;
  /** Names of persons in the titles. They are not converted to traditional characters. */
  names?: readonly string[];
  /** Replaces `title` and `subtitle`. */
  heading?: ExportHeading;
  /** The file name; by default the title. */
  defaultName?: string;
  scene: 'note' | 'study';
  /** Either a conversation or notes. */
  chat?: readonly Turn[];
  notes?: readonly NoteRow[];
  /**
   * Takes pictures of the boards that the text is about. By default, the board on screen is
   * captured, if there is one.
   */
  captureCharts?: () => Promise<NamedFigure[]>;
  /** What belongs below the picture of the board on screen. */
  boardCaption?: () => BoardCaption;
  /** The board as text, used if there is no picture of it. */
  plateHtml?: () => string;
}

interface Exported extends ExportedDocument {
  /** True if the document shows a board, as a picture or as text. */
  hasPlate: boolean;
}

/** `chartHtml` has the charts of the answers, as returned by `collectChartHtml`. */
export async function runExport(
  action: ExportAction,
  content: ExportContent,
  chartHtml?: readonly (string | null)[],
): Promise<DialogResult<OkResult<Exported>>> {
  const { heading = content, names, defaultName, scene, chat, notes = [], plateHtml } = content;
  const caption = captionInDocument(content.boardCaption?.().lines ?? []);
  try {
    const charts = await (content.captureCharts?.() ?? captureBoardOnScreen(caption));
    const subtitle = heading.subtitle || (charts.length === 0 && caption);
    const plate = charts.length === 0 && plateHtml ? plateHtml() : '';
    const body = plate + (chat ? chatToHtml(chat, true, chartHtml) : notesToHtml(notes));
    const request: ExportRequest = {
      format: action === 'copy' ? 'png' : action,
      copyToClipboard: action === 'copy',
      title: asShown(heading.title, names),
      ...(subtitle && { subtitle: asShown(subtitle, names) }),
      charts: charts.map(({ caption: below, names: own = names, ...figure }) => ({
        ...figure,
        ...(below && { caption: asShown(below, own) }),
      })),
      bodyHtml: htmlAsShown(body),
      isTraditional: isShownTraditional(),
      defaultName: defaultName && asShown(defaultName, names),
      scene,
    };
    const answer = await desk.export.run(request);
    if (answer.canceled || !answer.ok) return answer;
    return { ...answer, hasPlate: charts.length > 0 || plate !== '' };
  } catch (error) {
    return { ok: false, error: errMsg(error) };
  }
}

async function captureBoardOnScreen(caption: string): Promise<NamedFigure[]> {
  try {
    return [{ ...(await figureOnScreen()), ...(caption && { caption }) }];
  } catch (error) {
    if (error instanceof OtherBoardError) throw error;
    reportError('盘面截图失败', error);
    return [];
  }
}
