import type { ReactNode } from 'react';
import { useLeaving } from './leaving';
import './tabBoard.css';

interface TabBoardProps {
  tabId: string;
  children: ReactNode;
}

/**
 * The board of a tab. While the tab moves to another window, the user can do nothing here: the other
 * window has its copy already, so a board saved here would be saved there again.
 */
export function TabBoard({ tabId, children }: TabBoardProps) {
  return (
    <div className="tab-board" inert={useLeaving().includes(tabId)}>
      {children}
    </div>
  );
}
