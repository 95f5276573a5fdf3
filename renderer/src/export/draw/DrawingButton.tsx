/*
 * Shows the switch for drawing on a board; the parent holds its state in `isDrawing` and gets
 * clicks as `onDraw`, by way of `firstClick`.
 */
import { firstClick } from '../../lib/firstClick';
import { BrushIcon } from '../../ui/icons';

interface DrawingButtonProps {
  isDrawing: boolean;
  onDraw: () => void;
}

export function DrawingButton({ isDrawing, onDraw }: DrawingButtonProps) {
  return (
    <button
      type="button"
      className="btn btn-bare"
      title="在盘面区域上标注（关闭即清空笔迹）"
      aria-pressed={isDrawing}
      onClick={(event) => firstClick(event, onDraw)}
    >
      <BrushIcon />
      画板
    </button>
  );
}
