/*
 * Shows the targets of one group in a panel at the height of the pressed entry. It takes the focus
 * when it mounts and gives it back when it unmounts, so the parent opens and closes it just by
 * rendering it or not.
 */
import { useEffect, useRef } from 'react';
import { useOwnClicks } from '../../ui/useOwnClicks';
import { Targets, type TargetsProps } from './Targets';

interface FlyoutProps extends TargetsProps {
  title: string;
  /** The top of the pressed entry, in pixels. */
  top: number;
  onClose: () => void;
}

/** The entries of a group beside the narrow sidebar. */
export function Flyout({ title, top, onClose, ...entries }: FlyoutProps) {
  const list = useRef<HTMLDivElement>(null);
  const ownClicks = useOwnClicks();
  useEffect(() => {
    // Must be read before the focus moves, or the cleanup would return to an element of the
    // closing panel.
    const opener = document.activeElement;
    // With the focus inside, the Escape key bubbles up to the handler on the wrapper.
    list.current?.querySelector<HTMLElement>('.sidebar-child')?.focus();
    return () => {
      if (opener instanceof HTMLElement) opener.focus();
    };
  }, []);
  return (
    <div
      {...ownClicks}
      onKeyDown={(event) => {
        if (event.key === 'Escape') onClose();
      }}
    >
      <div className="flyout-back" onMouseDown={onClose} />
      <div ref={list} className="pop flyout" style={{ top }} role="dialog" aria-label={title}>
        <div className="flyout-head">
          <span>{title}</span>
          <button type="button" className="btn-icon" onClick={onClose}>
            关闭
          </button>
        </div>
        <Targets {...entries} />
      </div>
    </div>
  );
}
