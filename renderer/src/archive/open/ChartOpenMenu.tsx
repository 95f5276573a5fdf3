import type { Shushu } from '../../app';
import type { Settings } from '../../settings/types';
import { Menu } from '../../ui/Menu';
import {
  type ChartOpenChoice,
  choiceOptions,
  defaultOpenChoice,
  OPEN_CHOICE_LABELS,
  shushuListOf,
} from './openChoice';
import './ChartOpenMenu.css';

interface ChartOpenMenuProps {
  /** Position of the pointer. */
  x: number;
  y: number;
  settings: Settings;
  /** The default that the caller sets. Otherwise the stored setting is used. */
  defaultChoice?: ChartOpenChoice;
  /** The systems in which a chart of the person is open. */
  alreadyOpen: readonly Shushu[];
  onPick: (choice: ChartOpenChoice) => void;
  onClose: () => void;
}

/** A menu to choose which charts to open for a person this time. */
export function ChartOpenMenu(props: ChartOpenMenuProps) {
  const { x, y, settings, defaultChoice, alreadyOpen, onPick, onClose } = props;
  const standard = defaultChoice ?? defaultOpenChoice(settings);
  const isOpen = (choice: ChartOpenChoice) =>
    shushuListOf(choice).every((shushu) => alreadyOpen.includes(shushu));
  return (
    <Menu
      x={x}
      y={y}
      label="打开方式"
      head="打开方式（仅本次）"
      items={choiceOptions(settings).map((choice) => ({
        label: OPEN_CHOICE_LABELS[choice],
        checked: choice === standard,
        tags: (
          <>
            {choice === standard && <small className="open-default">默认</small>}
            {isOpen(choice) && <small>已打开</small>}
          </>
        ),
        onPick: () => onPick(choice),
      }))}
      foot={
        <div className="open-foot">
          <p>
            默认：{OPEN_CHOICE_LABELS[standard]}
            {defaultChoice ? '（当前菜单入口固定）' : '（设置 → 通用 → 命理档案打开默认）'}
          </p>
          <p>↑↓ 选择 · Enter 确认 · Esc 关闭</p>
        </div>
      }
      onClose={onClose}
    />
  );
}
