import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import type { Shushu } from '../../app';
import type { Settings } from '../../chart/types';
import {
  type ChartOpenChoice,
  choiceOptions,
  defaultOpenChoice,
  OPEN_CHOICE_LABELS,
  shushuListOf,
} from './openChoice';
import './ChartOpenMenu.css';

interface ChartOpenMenuProps {
  /** Of the pointer. */
  x: number;
  y: number;
  settings: Settings;
  /** What the place of opening fixes; else the stored default counts. */
  defaultChoice?: ChartOpenChoice;
  /** The systems in which the person's charts are open. */
  alreadyOpen: readonly Shushu[];
  onPick: (choice: ChartOpenChoice) => void;
  onClose: () => void;
}

const EDGE = 8;

/** The ways to open a person, once. */
export function ChartOpenMenu(props: ChartOpenMenuProps) {
  const { x, y, settings, alreadyOpen, onPick, onClose } = props;
  const options = choiceOptions(settings);
  const standard = props.defaultChoice ?? defaultOpenChoice(settings);
  const [marked, setMarked] = useState(() => Math.max(options.indexOf(standard), 0));
  const mask = useRef<HTMLDivElement>(null);
  const menu = useRef<HTMLDivElement>(null);

  useLayoutEffect(() => {
    const opener = document.activeElement;
    // The web view's top layer lies above every page and its sidebar.
    mask.current?.showPopover();
    menu.current?.focus();
    return () => {
      if (opener instanceof HTMLElement && opener.isConnected) opener.focus();
    };
  }, []);
  useLayoutEffect(() => {
    const element = menu.current;
    if (!element) return;
    const { offsetWidth: width, offsetHeight: height } = element;
    const fitsRight = x + width <= window.innerWidth - EDGE;
    const fitsBelow = y + height <= window.innerHeight - EDGE;
    const left = fitsRight ? x : Math.max(EDGE, window.innerWidth - width - EDGE);
    const top = fitsBelow ? y : Math.max(EDGE, Math.min(y, window.innerHeight - EDGE) - height);
    Object.assign(element.style, { left: `${left}px`, top: `${top}px` });
  }, [x, y]);

  const onKey = useEffectEvent((event: KeyboardEvent) => {
    const { length } = options;
    if (event.key === 'Escape') onClose();
    else if (event.key === 'Enter') onPick(options[marked] ?? standard);
    else if (event.key === 'ArrowDown') setMarked((marked + 1) % length);
    else if (event.key === 'ArrowUp') setMarked((marked - 1 + length) % length);
    else return;
    event.preventDefault();
    event.stopPropagation();
  });
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKey(event);
    window.addEventListener('keydown', listener, true);
    return () => window.removeEventListener('keydown', listener, true);
  }, []);

  return (
    <div
      ref={mask}
      className="open-mask"
      popover="manual"
      onMouseDown={(event) => event.target === mask.current && onClose()}
      onContextMenu={(event) => {
        event.preventDefault();
        if (event.target === mask.current) onClose();
      }}
    >
      <div ref={menu} className="open-menu" role="menu" aria-label="打开方式" tabIndex={-1}>
        <div className="open-head">打开方式（仅本次）</div>
        {options.map((choice, index) => (
          <div
            key={choice}
            role="menuitemradio"
            aria-checked={choice === standard}
            className="open-item"
            data-marked={index === marked || undefined}
            onPointerMove={() => setMarked(index)}
            onClick={() => onPick(choice)}
          >
            <span className="open-label">{OPEN_CHOICE_LABELS[choice]}</span>
            {choice === standard && <span className="open-tag open-tag-default">默认</span>}
            {shushuListOf(choice).every((shushu) => alreadyOpen.includes(shushu)) && (
              <span className="open-tag">已打开</span>
            )}
          </div>
        ))}
        <div className="open-foot">
          <p>
            默认：{OPEN_CHOICE_LABELS[standard]}
            {props.defaultChoice ? '（当前菜单入口固定）' : '（设置 → 通用 → 命理档案打开默认）'}
          </p>
          <p>↑↓ 选择 · Enter 确认 · Esc 关闭</p>
        </div>
      </div>
    </div>
  );
}
