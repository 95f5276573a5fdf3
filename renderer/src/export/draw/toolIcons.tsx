/*
 * Holds the icons of the drawing tools and of undo, drawn as vector paths.
 */
import { icon, PencilIcon } from '../../ui/icons';
import type { Tool } from './drawing';

/**
 * `Record` demands an entry for each `Tool`, so a new tool fails the type check until it has an
 * icon here.
 */
export const TOOL_ICONS: Readonly<Record<Tool, () => React.ReactNode>> = {
  arrow: icon(<path d="M3 13 13 3M7 3h6v6" />),
  line: icon(<path d="M3 13 13 3" />),
  freehand: PencilIcon,
  rect: icon(<rect x="2.5" y="4" width="11" height="8" rx=".5" />),
  ellipse: icon(<ellipse cx="8" cy="8" rx="5.75" ry="4.75" />),
  text: icon(<path d="M3.5 5V3.3h9V5M8 3.3v9.4M6.2 12.7h3.6" />),
  eraser: icon(
    <path d="M6.2 13.2h7M3 9.6l6.5-6.5 3.6 3.6-6.5 6.5H5.4L3 10.8V9.6ZM6.3 6.3l3.6 3.6" />,
  ),
  crop: icon(<path d="M4.5 1.8v9.7h9.7M1.8 4.5h9.7v9.7" />),
};

export const UndoIcon = icon(<path d="M5.5 3 2.8 5.7l2.7 2.7M3 5.7h6.4a3.6 3.6 0 0 1 0 7.2H6" />);
