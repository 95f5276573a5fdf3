/*
 * Renders the button of one chart tool and, on a click, dispatches the window event that
 * `OPEN_EVENTS` assigns to it, so the button needs no reference to the dialog.
 */
import { type ChartTool, OPEN_EVENTS } from './tools';
import './ToolButton.css';

/**
 * The `Record` type demands an entry for each `ChartTool`: a tool added there does not compile
 * until its texts are here.
 */
const TOOLS: Readonly<Record<ChartTool, { label: string; icon: string; title: string }>> = {
  fantui: {
    label: '反推',
    icon: 'icons/fantui-icon.png',
    title: '反推：按命盘特征反推可能的出生时间',
  },
  zizhan: {
    label: '紫占',
    icon: 'icons/zhanbu-icon.png',
    title: '紫占：以当前时间或随机时间排盘，为当下问题提供命理参考',
  },
  ganzhiYear: {
    label: '干支反推',
    icon: 'icons/icon-clock.png',
    title: '干支反推年份：输入年干支，列出对应的全部公历年份与到今年的年龄',
  },
};

/** Opens a tool. The page must also contain `ChartEntryDialogs`. */
export function ToolButton({ tool }: { tool: ChartTool }) {
  const { label, icon, title } = TOOLS[tool];
  return (
    <button
      type="button"
      className="btn btn-bare tool-button"
      title={title}
      onClick={() => window.dispatchEvent(new Event(OPEN_EVENTS[tool]))}
    >
      <i style={{ maskImage: `url(${icon})` }} />
      {label}
    </button>
  );
}
